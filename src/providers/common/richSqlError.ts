import { extractErrorMessage } from '@/shared/errorMessage'
import { isRecord } from '@/shared/isRecord'
import { lineAt } from '@/shared/sql/editorText/lineAt'

type ErrorRecord = Record<string, unknown>

/** The item as text, from the first record that has it. */
const readItem = (key: string, ...records: ErrorRecord[]): string | undefined => {
  for (const record of records) {
    const value = record[key]
    if (typeof value === 'string' || typeof value === 'number') return String(value)
  }
}

const readRecord = (record: ErrorRecord, key: string): ErrorRecord => {
  const value = record[key]
  return isRecord(value) ? value : {}
}

/** SQL Server's client wraps an error that holds the server's own record. */
const readServerRecord = (error: ErrorRecord): ErrorRecord =>
  readRecord(readRecord(error, 'originalError'), 'info')

const formatPrefix = (parts: [label: string, value: string | undefined][]): string => {
  const given = parts.flatMap(([label, value]) => (value ? [`${label} ${value}`] : []))
  return given.length ? `[${given.join(', ')}] ` : ''
}

/** What is needed to tell a line of the whole text. */
interface ErrorSource {
  /** PostgreSQL tells a place in the text. */
  sql?: string
  /** SQL Server counts the lines of each batch, which begins on this line of the text. */
  firstLine?: number
}

/** The place in the text that PostgreSQL or Oracle tells. PostgreSQL counts whole characters, from 1. */
export const readPosition = (error: unknown, sql: string): number | undefined => {
  if (!isRecord(error)) return undefined
  if (typeof error.offset === 'number') return error.offset > 0 ? error.offset : undefined
  const position = Number(error.position)
  return position > 0
    ? Array.from(sql)
        .slice(0, position - 1)
        .join('').length
    : undefined
}

/** The line of the text in which SQL Server found an error. The lines of a stored program are its own. */
export const readErrorLine = (error: unknown, firstLine = 1): number | undefined => {
  if (!isRecord(error)) return undefined
  const records = [readServerRecord(error), error]
  const line = Number(readItem('lineNumber', ...records))
  return line > 0 && !readItem('procName', ...records) ? line + firstLine - 1 : undefined
}

const findLine = (error: ErrorRecord, { sql, firstLine }: ErrorSource): string | undefined => {
  const position = sql === undefined ? undefined : readPosition(error, sql)
  const line =
    position === undefined || sql === undefined ? readErrorLine(error, firstLine) : lineAt(sql, position)
  return line === undefined ? readItem('lineNumber', readServerRecord(error), error) : String(line)
}

const formatEarlierError = (error: unknown, source: ErrorSource): string[] => {
  if (!isRecord(error)) return []
  const records = [readServerRecord(error), error]
  const message = readItem('message', ...records)
  if (!message) return []
  const prefix = formatPrefix([
    ['Msg', readItem('number', ...records)],
    ['Line', findLine(error, source)],
    ['Proc', readItem('procName', ...records)],
  ])
  return [prefix + message]
}

const readMessage = (error: ErrorRecord): string => {
  const serverMessage = readItem('message', readServerRecord(error))
  if (serverMessage !== undefined) return serverMessage
  if (error instanceof Error) return extractErrorMessage(error)
  return readItem('message', error, readRecord(error, 'originalError')) ?? extractErrorMessage(error)
}

/** The text for a failed statement, with all that the server said about the place and the cause. */
export const extractRichSqlError = (error: unknown, source: ErrorSource = {}): string => {
  if (!isRecord(error)) return extractErrorMessage(error)
  const records = [readServerRecord(error), error]
  const number = readItem('number', ...records)
  const prefix = formatPrefix([
    ['Msg', number],
    ['Code', number ? undefined : readItem('code', error)],
    ['Line', findLine(error, source)],
    ['Proc', readItem('procName', ...records)],
  ])
  const earlier = Array.isArray(error.precedingErrors) ? error.precedingErrors : []
  const detail = readItem('detail', error)
  const hint = readItem('hint', error)
  return [
    ...earlier.flatMap((each) => formatEarlierError(each, source)),
    prefix + readMessage(error),
    ...(detail ? [`Detail: ${detail}`] : []),
    ...(hint ? [`Hint: ${hint}`] : []),
  ].join('\n')
}

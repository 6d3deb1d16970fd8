import { extractErrorMessage } from '@/shared/errorMessage'
import { isRecord } from '@/shared/isRecord'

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

const formatEarlierError = (error: unknown): string[] => {
  if (!isRecord(error)) return []
  const records = [readServerRecord(error), error]
  const message = readItem('message', ...records)
  if (!message) return []
  const prefix = formatPrefix([
    ['Msg', readItem('number', ...records)],
    ['Line', readItem('lineNumber', ...records)],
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
export const extractRichSqlError = (error: unknown): string => {
  if (!isRecord(error)) return extractErrorMessage(error)
  const records = [readServerRecord(error), error]
  const number = readItem('number', ...records)
  const prefix = formatPrefix([
    ['Msg', number],
    ['Code', number ? undefined : readItem('code', error)],
    ['Line', readItem('lineNumber', ...records)],
    ['Proc', readItem('procName', ...records)],
    ['Position', readItem('position', error)],
  ])
  const earlier = Array.isArray(error.precedingErrors) ? error.precedingErrors : []
  const detail = readItem('detail', error)
  const hint = readItem('hint', error)
  return [
    ...earlier.flatMap(formatEarlierError),
    prefix + readMessage(error),
    ...(detail ? [`Detail: ${detail}`] : []),
    ...(hint ? [`Hint: ${hint}`] : []),
  ].join('\n')
}

import { describeCopiedBinary } from '@/shared/data/placeholders'
import { isRecord } from '@/shared/isRecord'

/** As a spreadsheet shows it where a formula has no value, such as #DIV/0! */
const isErrorCell = (value: Record<string, unknown>): boolean =>
  typeof value.error === 'string' && value.error.startsWith('#') && Object.keys(value).length === 1

const readRun = (run: unknown): string => (isRecord(run) && typeof run.text === 'string' ? run.text : '')

/** A document of a database may have such members, too, beside others that must not be lost. */
const SPREADSHEET_MEMBERS = ['formula', 'sharedFormula', 'result', 'text', 'hyperlink', 'tooltip', 'richText']

/** What a spreadsheet cell shows: the result of a formula, the text of a link or of formatted runs. */
const unwrapExcelCell = (value: unknown): unknown => {
  if (value === null || value === undefined) return null
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? null : value.toISOString()
  if (!isRecord(value)) return value
  if (isErrorCell(value)) return null
  if (Object.keys(value).some((member) => !SPREADSHEET_MEMBERS.includes(member))) return value
  if (value.result !== undefined && value.result !== null) return unwrapExcelCell(value.result)
  if (typeof value.text === 'string') return value.text
  if (Array.isArray(value.richText)) return value.richText.map(readRun).join('')
  return value
}

export type NormalizedCell = null | number | bigint | string | boolean

const writeJson = (value: object): string => {
  try {
    const text: string | undefined = JSON.stringify(value, (_key, member: unknown) =>
      typeof member === 'bigint' ? String(member) : member,
    )
    return text ?? String(value)
  } catch {
    return String(value)
  }
}

export const normalizeCellForDuckDb = (raw: unknown): NormalizedCell => {
  const value = unwrapExcelCell(raw)
  switch (typeof value) {
    case 'string':
    case 'boolean':
    case 'bigint':
      return value
    case 'number':
      return Number.isFinite(value) ? value : null
    case 'object':
      if (value === null) return null
      return value instanceof Uint8Array ? describeCopiedBinary(value.byteLength) : writeJson(value)
    default:
      return String(value)
  }
}

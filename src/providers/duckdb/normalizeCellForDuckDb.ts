import { unwrapExcelCell } from './unwrapExcelCell'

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
      return value instanceof Uint8Array ? `<binary ${value.byteLength} bytes>` : writeJson(value)
    default:
      return String(value)
  }
}

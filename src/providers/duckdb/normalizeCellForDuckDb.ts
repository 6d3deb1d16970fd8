import { describeCopiedBinary } from '@/shared/data/placeholders'

export type NormalizedCell = null | number | bigint | string | boolean

/** A value as a database or a file gives it. */
export type SourceValue = NormalizedCell | undefined | object

export const normalizeCellForDuckDb = (value: SourceValue): NormalizedCell => {
  if (value === undefined || value === null) return null
  if (typeof value === 'number') return Number.isFinite(value) ? value : null
  if (typeof value !== 'object') return value
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? null : value.toISOString()
  return value instanceof Uint8Array ? describeCopiedBinary(value.byteLength) : JSON.stringify(value)
}

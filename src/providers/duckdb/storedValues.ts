import { formatSqlStringLiteral } from '@/shared/sql/literals'
import type { DuckDbColumnType } from './columnTypes'
import { type NormalizedCell, normalizeCellForDuckDb } from './normalizeCellForDuckDb'
import { parseBigIntString, parseDoubleString } from './numberTexts'

/** The value as its column keeps it. What doesn't fit becomes null. */
export const toStoredValue = (raw: unknown, type: DuckDbColumnType): NormalizedCell => {
  const value = normalizeCellForDuckDb(raw)
  if (value === null) return null
  switch (type) {
    case 'VARCHAR':
      return String(value)
    case 'BOOLEAN':
      return typeof value === 'boolean' ? value : null
    case 'BIGINT':
      if (typeof value === 'number') return BigInt(Math.trunc(value))
      if (typeof value === 'string') return parseBigIntString(value)
      return typeof value === 'bigint' ? value : null
    case 'DOUBLE':
      if (typeof value === 'string') return parseDoubleString(value)
      return typeof value === 'boolean' ? null : value
  }
}

export const toSqlLiteral = (raw: unknown, type: DuckDbColumnType): string => {
  const value = toStoredValue(raw, type)
  if (typeof value === 'string') return formatSqlStringLiteral(value, 'duckdb')
  return value === null || typeof value === 'boolean' ? String(value).toUpperCase() : String(value)
}

/*
 * Writes a value as an SQL literal, with the dialect deciding how booleans and texts look.
 * Whatever is no null, boolean, number or string goes through JSON and is then quoted like a text.
 */
import type { CellValue } from '@/shared/data/cellValue'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatSqlBooleanLiteral, formatSqlStringLiteral } from '@/shared/sql/literals'

/** For SQL that is shown; what runs binds its values. */
export const formatSqlLiteralForPreview = (value: CellValue | undefined, dialect: SqlDialect): string => {
  if (value === null || value === undefined) return 'NULL'
  if (typeof value === 'boolean') return formatSqlBooleanLiteral(value, dialect)
  // NaN and the infinities would come out as bare words.
  if (typeof value === 'number') return Number.isFinite(value) ? String(value) : 'NULL'
  return formatSqlStringLiteral(typeof value === 'string' ? value : JSON.stringify(value), dialect)
}

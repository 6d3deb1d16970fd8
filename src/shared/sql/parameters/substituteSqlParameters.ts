/*
 * Rebuilds the SQL from left to right, copying the text between occurrences and writing a literal
 * for each bound one. The occurrences must come in text order without overlap, since each copy
 * starts where the last replaced token ended. Inserted values are not searched again.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isDecimalText } from '@/shared/isDecimalText'
import { formatSqlMoment, formatSqlStringLiteral } from '@/shared/sql/literals'
import { extractSqlParameters } from './extractSqlParameters'
import type { SqlParameterBinding, SqlParameterOccurrence } from './sqlParameter'

export const formatSqlParameterValue = (
  { type, value }: SqlParameterBinding,
  dialect: SqlDialect = 'sqlite',
  place?: SqlParameterOccurrence['place'],
): string => {
  if (type === 'null') return 'NULL'
  if (type === 'raw') return value
  // Anything else typed as a number falls through and is quoted: " 42 " becomes 42, but 1,5
  // becomes '1,5'.
  if (type === 'number' && isDecimalText(value.trim())) return value.trim()
  return place === 'sum'
    ? formatSqlStringLiteral(value, dialect)
    : formatSqlMoment(value, dialect, place === 'constant')
}

/** The text with its parameters replaced; one without a binding stays as written. */
export const substituteSqlParameters = (
  sql: string,
  bindings: Record<string, SqlParameterBinding>,
  dialect: SqlDialect = 'sqlite',
): string => {
  const bindingOf = new Map(Object.entries(bindings).map(([key, binding]) => [key.toLowerCase(), binding]))
  let resolved = ''
  let copied = 0
  for (const { token, start, end, place } of extractSqlParameters(sql, dialect).occurrences) {
    const binding = bindingOf.get(token.toLowerCase())
    // As copied does not move, the unbound token goes out with the next slice.
    if (!binding) continue
    const value = formatSqlParameterValue(binding, dialect, place)
    resolved += sql.slice(copied, start)
    // "total-@x" with -5 would otherwise make a comment of the rest of the line.
    if (value.startsWith('-') && resolved.endsWith('-')) resolved += ' '
    resolved += value
    copied = end
  }
  return resolved + sql.slice(copied)
}

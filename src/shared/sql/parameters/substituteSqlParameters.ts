import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatSqlMoment } from '@/shared/sql/literals'
import { extractSqlParameters } from './extractSqlParameters'
import { readNumericParameterInput, readTextParameterInput } from './parameterInput'
import type { SqlParameterBinding } from './sqlParameter'

export const formatSqlParameterValue = (
  { type, value }: SqlParameterBinding,
  dialect: SqlDialect = 'sqlite',
): string => {
  if (type === 'null') return 'NULL'
  if (type === 'raw') return value
  const number = type === 'number' ? readNumericParameterInput(value) : undefined
  return number ?? formatSqlMoment(readTextParameterInput(value), dialect)
}

/** The text with its parameters replaced; one without a binding stays as written. */
export const substituteSqlParameters = (
  sql: string,
  bindings: Record<string, SqlParameterBinding>,
  dialect: SqlDialect = 'sqlite',
): string => {
  const values = new Map(
    Object.entries(bindings).map(([key, binding]) => [
      key.toLowerCase(),
      formatSqlParameterValue(binding, dialect),
    ]),
  )
  let resolved = ''
  let copied = 0
  for (const { token, start, end } of extractSqlParameters(sql, dialect).occurrences) {
    const value = values.get(token.toLowerCase())
    if (value === undefined) continue
    resolved += sql.slice(copied, start)
    // "total-@x" with -5 would otherwise make a comment of the rest of the line.
    if (value.startsWith('-') && resolved.endsWith('-')) resolved += ' '
    resolved += value
    copied = end
  }
  return resolved + sql.slice(copied)
}

import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatSqlStringLiteral } from './literals'

/**
 * The pattern that finds a text anywhere; its own % and _ stay wildcards. On PostgreSQL a backslash escapes the next
 * sign of a pattern, so it is doubled. On MySQL that depends on the session's mode, unless another sign does it. SQL
 * Server takes a bracket for the beginning of a set of letters.
 */
export const formatContainsPattern = (text: string, dialect: SqlDialect): string => {
  if (dialect === 'mysql' && text.includes('\\')) {
    return `${formatSqlStringLiteral(`%${text.replaceAll('|', '||')}%`, dialect)} ESCAPE '|'`
  }
  if (dialect === 'tsql') return formatSqlStringLiteral(`%${text.replaceAll('[', '[[]')}%`, dialect)
  const escaped = dialect === 'postgres' ? text.replaceAll('\\', '\\\\') : text
  return formatSqlStringLiteral(`%${escaped}%`, dialect)
}

import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatSqlStringLiteral } from './literals'

/**
 * The pattern that finds a text anywhere; its own % and _ stay wildcards. On MySQL and PostgreSQL a
 * backslash escapes the next sign of a pattern, so it is doubled before the literal is written.
 */
export const formatContainsPattern = (text: string, dialect: SqlDialect): string => {
  const escapes = dialect === 'mysql' || dialect === 'postgres'
  return formatSqlStringLiteral(`%${escapes ? text.replaceAll('\\', '\\\\') : text}%`, dialect)
}

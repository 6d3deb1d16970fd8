import type { SqlDialect } from '@/shared/data/sqlDialect'

const quote = (text: string): string => `'${text.replaceAll("'", "''")}'`

/**
 * A text literal. SQL Server would turn other letters into its own code page without the N. MySQL reads two backslashes
 * as one or as two, as the session's mode has it: there they become one in either case.
 */
export const formatSqlStringLiteral = (value: string, dialect: SqlDialect): string => {
  if (dialect === 'mysql' && value.includes('\\')) {
    return String.raw`REPLACE(${quote(value.replaceAll('\\', '\\\\'))}, '\\', LEFT('\\', 1))`
  }
  return (dialect === 'tsql' && /[^\0-\x7f]/.test(value) ? 'N' : '') + quote(value)
}

export const formatSqlBooleanLiteral = (value: boolean, dialect: SqlDialect): string => {
  if (dialect === 'tsql' || dialect === 'oracle' || dialect === 'sqlite') return value ? '1' : '0'
  return value ? 'TRUE' : 'FALSE'
}

import type { SqlDialect } from '@/shared/data/sqlDialect'

/** The inside of a text literal. MySQL reads backslashes in it, so they are doubled there. */
export const escapeSqlLiteral = (value: string, dialect: SqlDialect): string => {
  const quoted = value.replaceAll("'", "''")
  return dialect === 'mysql' ? quoted.replaceAll('\\', '\\\\') : quoted
}

/** A text literal. SQL Server would turn other letters into its own code page without the N. */
export const formatSqlStringLiteral = (value: string, dialect: SqlDialect): string => {
  const prefix = dialect === 'tsql' && /[^\0-\x7f]/.test(value) ? 'N' : ''
  return `${prefix}'${escapeSqlLiteral(value, dialect)}'`
}

export const formatSqlBooleanLiteral = (value: boolean, dialect: SqlDialect): string => {
  if (dialect === 'tsql' || dialect === 'oracle' || dialect === 'sqlite') return value ? '1' : '0'
  return value ? 'TRUE' : 'FALSE'
}

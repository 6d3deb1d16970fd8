import { readDateText } from '@/shared/data/dateText'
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

/**
 * A text that may be a day, for a column of any type. What SQL Server makes of hyphens depends on the login's language:
 * it may read '2024-04-01' as 4 January. A date is always 1 April, and equals a text such as 2024-04-01, too.
 */
export const formatSqlMoment = (text: string, dialect: SqlDialect, isConstant = false): string => {
  const date = dialect === 'tsql' ? readDateText(text) : undefined
  if (!date) return formatSqlStringLiteral(text, dialect)
  return text.trim() === date.day && !isConstant
    ? `CAST('${date.day}' AS date)`
    : `'${date.day}T${date.time}'`
}

export const formatSqlBooleanLiteral = (value: boolean, dialect: SqlDialect): string => {
  if (dialect === 'tsql' || dialect === 'oracle' || dialect === 'sqlite') return value ? '1' : '0'
  return value ? 'TRUE' : 'FALSE'
}

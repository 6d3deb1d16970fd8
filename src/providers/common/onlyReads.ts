import type { SqlDialect } from '@/shared/data/sqlDialect'
import { writePlainStatements } from './plainStatements'

const READS = /^(?:\(|(?:SELECT|WITH|VALUES|DECLARE|SET|USE|SHOW|EXPLAIN)\b|$)/

/** SQL Server needs no semicolon before these. */
const CHANGES =
  /\b(?:INSERT|UPDATE|DELETE|MERGE|INTO|CREATE|ALTER|DROP|TRUNCATE|EXEC|EXECUTE|BACKUP|RESTORE|DBCC)\b/

/**
 * Whether nobody needs to ask what became of a text that broke off. Made for any length, and so leaves aside what a
 * function in a query might write.
 */
export const onlyReads = (sql: string, dialect: SqlDialect): boolean => {
  const plain = writePlainStatements(sql, dialect)
  return !CHANGES.test(plain) && plain.split(/; | GO(?: |$)/).every((statement) => READS.test(statement))
}

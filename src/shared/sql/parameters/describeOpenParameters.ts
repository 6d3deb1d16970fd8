import { NOT_RUN } from '@/shared/data/queryResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractSqlParameters } from './extractSqlParameters'

/**
 * Says which parameters have no value yet; null when none is open. An engine would often run the statement
 * all the same: SQLite reads "@id" as NULL, and DuckDB as the absolute value of a column.
 */
export const describeOpenParameters = (sql: string, dialect: SqlDialect): string | null => {
  const tokens = extractSqlParameters(sql, dialect).parameters.map(({ token }) => token)
  return tokens.length > 0 ? `${NOT_RUN} the query needs a value for ${tokens.join(', ')}.` : null
}

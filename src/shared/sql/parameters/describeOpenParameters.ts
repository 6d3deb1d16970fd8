import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractSqlParameters } from './extractSqlParameters'

/**
 * Why a statement can't run as it stands; null when it leaves nothing open. An engine would often run it all the
 * same: SQLite reads "@id" as NULL, and DuckDB as the absolute value of a column.
 */
export const describeOpenParameters = (sql: string, dialect: SqlDialect): string | null => {
  const tokens = extractSqlParameters(sql, dialect).parameters.map(({ token }) => token)
  return tokens.length > 0 ? `Not run: the query needs a value for ${tokens.join(', ')}.` : null
}

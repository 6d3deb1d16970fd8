import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { InsightSource } from '@/shared/insights/insightSource'
import { formatQualifiedTable } from '@/shared/sql/quoting'
import { followRowLimit } from '@/shared/sql/rowLimits/followRowLimit'
import { lowerSqlRowLimit } from '@/shared/sql/rowLimits/lowerSqlRowLimit'
import { selectFirstRows } from '@/shared/sql/rowLimits/selectFirstRows'
import { getSourceRowLimit } from './getSourceRowLimit'

/**
 * The statement that reads a source. The user's own SQL never gains a limit, and keeps the one that it has unless
 * the source's is smaller; only a drawn query follows the source. A saved query keeps its own.
 */
export const resolveSourceSql = (
  source: InsightSource,
  dialect: SqlDialect,
  preferredLimit: number,
): string => {
  const rowLimit = getSourceRowLimit(source, preferredLimit)
  if (source.kind === 'table') {
    const from = `FROM ${formatQualifiedTable(source.schema, source.tableName, dialect)}`
    return rowLimit === 0 ? `SELECT * ${from}` : selectFirstRows(from, rowLimit, dialect)
  }
  if (source.kind === 'saved_query') return source.sqlSnapshot
  if (source.maxRows === undefined) return source.sql
  return source.kind === 'wizard' && source.queryGraphIr
    ? followRowLimit(source.sql, rowLimit, dialect)
    : lowerSqlRowLimit(source.sql, rowLimit, dialect)
}

import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { InsightSource, TableSource } from '@/shared/insights/insightSource'
import { formatQualifiedTable } from '@/shared/sql/quoting'
import { followRowLimit } from '@/shared/sql/rowLimits/followRowLimit'
import { lowerSqlRowLimit } from '@/shared/sql/rowLimits/lowerSqlRowLimit'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import { getSourceRowLimit } from './getSourceRowLimit'

/** The statement that reads a table, up to so many rows; 0 means all of them. */
export const buildDialectSelectTableSql = (
  { schema, tableName }: Pick<TableSource, 'schema' | 'tableName'>,
  dialect: SqlDialect,
  rowLimit = DEFAULT_ROW_LIMIT,
): string => {
  const table = formatQualifiedTable(schema, tableName, dialect)
  if (rowLimit === 0) return `SELECT * FROM ${table}`
  const count = Math.max(1, Math.floor(rowLimit))
  if (dialect === 'tsql') return `SELECT TOP ${count} * FROM ${table}`
  return dialect === 'oracle'
    ? `SELECT * FROM ${table} FETCH FIRST ${count} ROWS ONLY`
    : `SELECT * FROM ${table} LIMIT ${count}`
}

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
  if (source.kind === 'table') return buildDialectSelectTableSql(source, dialect, rowLimit)
  if (source.kind === 'saved_query') return source.sqlSnapshot
  if (source.maxRows === undefined) return source.sql
  return source.kind === 'wizard' && source.queryGraphIr
    ? followRowLimit(source.sql, rowLimit, dialect)
    : lowerSqlRowLimit(source.sql, rowLimit, dialect)
}

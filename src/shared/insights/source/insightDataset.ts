import { type ColumnFacts, findSign, takeValues } from '@/shared/columns/describeColumn'
import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import { readTexts } from '@/shared/insights/engine/rows/readTexts'
import type { InsightSource } from '@/shared/insights/insightSource'
import { detectSqlRowLimit } from '@/shared/sql/rowLimits/findTopLevelLimitClause'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'

/** The rows of one source. */
export interface InsightDataset {
  columns: (ColumnFacts & Pick<ResultColumn, 'dataType'>)[]
  rows: RowValues[]
  totalRowCountEstimate?: number
  /** A row limit cut the rows, or may have: nobody counts those beyond it. */
  truncated: boolean
  executionTimeMs: number
  loadedAt: string
  /** The statement that gave the rows. */
  resolvedSql?: string
  /** The values of its parameters, such as "area = West". */
  given?: string
  /** Rows that its source lacks, in words. */
  leftOut?: string
}

export interface SourceRun {
  /** Absent: only the result itself can tell whether it is complete. */
  rowLimit?: number
  executionTimeMs: number
  resolvedSql?: string
  given?: string
}

const isTruncated = ({ rows, truncated = false }: ResultSet, rowLimit?: number): boolean =>
  rowLimit === undefined ? truncated : rowLimit > 0 && (truncated || rows.length >= rowLimit)

/** A limit in the SQL counts as a cut only if it is as high as the program's own. A "top ten" is intended. */
const isCutByStatement = (rows: RowValues[], sql = ''): boolean =>
  rows.length >= DEFAULT_ROW_LIMIT && detectSqlRowLimit(sql) === rows.length

/** Once the rows are read, "$5.00" is a 5. */
const keepSigns = ({ columns, rows }: ResultSet): InsightDataset['columns'] =>
  columns.map((column) => {
    const sign = findSign(takeValues(rows, column.name))
    return sign ? { ...column, sign } : column
  })

/** A statement that returned no result has an empty dataset. */
export const buildInsightDataset = (
  resultSet: ResultSet | undefined,
  { rowLimit, executionTimeMs, resolvedSql, given }: SourceRun,
): InsightDataset => ({
  columns: resultSet ? keepSigns(resultSet) : [],
  rows: resultSet ? readTexts(resultSet) : [],
  totalRowCountEstimate: resultSet?.totalRowCountEstimate,
  truncated:
    resultSet !== undefined &&
    (isTruncated(resultSet, rowLimit) || isCutByStatement(resultSet.rows, resolvedSql)),
  executionTimeMs,
  loadedAt: new Date().toISOString(),
  resolvedSql,
  given,
  leftOut: resultSet?.leftOut,
})

/** The user's own statement behind a source that isn't a table. */
const writtenSql = (source: InsightSource): string | undefined => {
  if (source.kind === 'table') return undefined
  return source.kind === 'saved_query' ? source.sqlSnapshot : source.sql
}

/** For rows that were fetched before the insight was opened. */
export const datasetFromResultSet = (
  source: InsightSource,
  resultSet: ResultSet,
  executionTimeMs = 0,
): InsightDataset =>
  buildInsightDataset(resultSet, {
    rowLimit: source.maxRows,
    executionTimeMs,
    resolvedSql: writtenSql(source),
    given: 'given' in source ? source.given : undefined,
  })

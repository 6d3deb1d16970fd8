import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import { readDollars } from '@/shared/data/readDollars'
import type { InsightSource } from '@/shared/insights/insightSource'

/** The rows of one source. */
export interface InsightDataset {
  columns: Pick<ResultColumn, 'name' | 'dataType'>[]
  rows: RowValues[]
  totalRowCountEstimate?: number
  /** A row limit cut the rows, or may have: nobody counts those beyond it. */
  truncated: boolean
  executionTimeMs: number
  loadedAt: string
  /** The statement that gave the rows. */
  resolvedSql?: string
}

interface Run {
  /** Absent: only the result itself can tell whether it is complete. */
  rowLimit?: number
  executionTimeMs: number
  resolvedSql?: string
}

const isTruncated = ({ rows, truncated = false }: ResultSet, rowLimit?: number): boolean =>
  rowLimit === undefined ? truncated : rowLimit > 0 && (truncated || rows.length >= rowLimit)

/** PostgreSQL's money comes as a text, which can't be added up. */
const withAmounts = ({ columns, rows }: ResultSet): RowValues[] => {
  const names = columns.filter(({ dataType }) => dataType === 'money').map(({ name }) => name)
  if (names.length === 0) return rows
  return rows.map((row) => {
    const amounts = names.flatMap((name) => {
      const cell = row[name]
      const amount = typeof cell === 'string' ? readDollars(cell) : null
      return amount === null ? [] : [[name, amount] as const]
    })
    return amounts.length === 0 ? row : { ...row, ...Object.fromEntries(amounts) }
  })
}

/** A statement that returned no result has an empty dataset. */
export const buildInsightDataset = (
  resultSet: ResultSet | undefined,
  { rowLimit, executionTimeMs, resolvedSql }: Run,
): InsightDataset => ({
  columns: resultSet?.columns ?? [],
  rows: resultSet ? withAmounts(resultSet) : [],
  totalRowCountEstimate: resultSet?.totalRowCountEstimate,
  truncated: resultSet !== undefined && isTruncated(resultSet, rowLimit),
  executionTimeMs,
  loadedAt: new Date().toISOString(),
  resolvedSql,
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
  })

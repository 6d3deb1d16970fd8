import type { RowValues } from '@/shared/data/cellValue'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'

const DEFAULT_PAGE_SIZE = 500

export type PageOptions = Pick<QueryRequest, 'maxRows' | 'page' | 'pageSize'>

/** The first row of the page, and the first one after it. */
export const findPageRange = ({
  maxRows,
  page = 1,
  pageSize = maxRows ?? DEFAULT_PAGE_SIZE,
}: PageOptions): { start: number; end: number } => {
  if (pageSize === 0) return { start: 0, end: Number.POSITIVE_INFINITY }
  const start = (Math.max(page, 1) - 1) * pageSize
  return { start, end: start + pageSize }
}

/** One page of the rows that a statement returned. */
export const applyRowPagination = (
  rows: RowValues[],
  columns: ResultColumn[],
  options: PageOptions,
): ResultSet => {
  const { start, end } = findPageRange(options)
  const pageRows = start === 0 && end >= rows.length ? rows : rows.slice(start, end)
  return {
    columns,
    rows: pageRows,
    rowCount: pageRows.length,
    totalRowCountEstimate: rows.length,
    truncated: end < rows.length,
  }
}

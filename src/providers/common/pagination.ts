import type { RowValues } from '@/shared/data/cellValue'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'

const DEFAULT_PAGE_SIZE = 500

/** One page of the rows that a statement returned. */
export const applyRowPagination = (
  rows: RowValues[],
  columns: ResultColumn[],
  {
    maxRows,
    page = 1,
    pageSize = maxRows ?? DEFAULT_PAGE_SIZE,
  }: Pick<QueryRequest, 'maxRows' | 'page' | 'pageSize'>,
): ResultSet => {
  const start = pageSize === 0 ? 0 : (Math.max(page, 1) - 1) * pageSize
  const end = pageSize === 0 ? rows.length : start + pageSize
  const pageRows = start === 0 && end >= rows.length ? rows : rows.slice(start, end)
  return {
    columns,
    rows: pageRows,
    rowCount: pageRows.length,
    totalRowCountEstimate: rows.length,
    truncated: end < rows.length,
  }
}

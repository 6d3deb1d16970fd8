import { findCatalogTable } from '@/providers/common/findCatalogTable'
import { buildTablePreviewSql } from '@/providers/common/tablePreviewSql'
import type { QueryResult, ResultSet } from '@/shared/data/queryResult'
import type { TablePreviewRequest } from '@/shared/data/tablePreviewRequest'
import type { TableSortSpec } from '@/shared/data/tableSort'
import type { ActiveConnectionEntry } from './liveConnections'

const DEFAULT_LIMIT = 500
const DEFAULT_TIMEOUT_MS = 30_000

/** One page of a table or view; the database skips what lies before it. */
export const previewTable = async (
  entry: ActiveConnectionEntry,
  request: TablePreviewRequest,
): Promise<QueryResult> => {
  const { connectionId, schema, tableName, sortBy, limit = DEFAULT_LIMIT, page = 1, queryId } = request
  const pageSize = limit === 0 ? 0 : Math.max(limit, 1)
  const offset = (Math.max(page, 1) - 1) * pageSize
  const { dialect } = entry.provider.capabilities
  const order = sortBy?.length ? sortBy : keepPlaces(entry, request)

  const result = await entry.provider.readQuery({
    connectionId,
    sql: buildTablePreviewSql(schema, tableName, dialect, order, { limit: pageSize, offset }),
    queryId,
    page: 1,
    pageSize,
    maxRows: pageSize,
    timeoutMs: request.timeoutMs ?? DEFAULT_TIMEOUT_MS,
  })

  const [rows] = result.resultSets
  if (pageSize > 0 && rows && result.error === undefined) {
    rows.totalRowCountEstimate = estimateTotal(rows, offset, entry, request)
  }
  return result
}

/** PostgreSQL moves a row that changes behind all others, away from what a worksheet holds beside it. */
const keepPlaces = (
  { catalog, provider }: ActiveConnectionEntry,
  { schema, tableName }: TablePreviewRequest,
): TableSortSpec[] => {
  if (provider.type !== 'postgres') return []
  const key = findCatalogTable(catalog.tables, schema, tableName)?.indexes.find(({ isPrimary }) => isPrimary)
  return (key?.columns ?? []).map((column) => ({ column, direction: 'ASC' }))
}

/** Exact on the last page; before it the catalog's estimate, unless that is known to be too small. */
const estimateTotal = (
  { rowCount, truncated }: ResultSet,
  offset: number,
  { catalog }: ActiveConnectionEntry,
  { schema, tableName }: TablePreviewRequest,
): number => {
  if (!truncated) return offset + rowCount
  const table = findCatalogTable([...catalog.tables, ...catalog.views], schema, tableName)
  return Math.max(offset + rowCount + 1, table?.rowCountEstimate ?? 0)
}

import { findCatalogTable } from '@/providers/common/findCatalogTable'
import { buildTablePreviewSql } from '@/providers/common/tablePreviewSql'
import type { QueryResult, ResultSet } from '@/shared/data/queryResult'
import type { TablePreviewRequest } from '@/shared/data/tablePreviewRequest'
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

  const result = await entry.provider.executeQuery({
    connectionId,
    sql: buildTablePreviewSql(schema, tableName, dialect, sortBy, { limit: pageSize, offset }),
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

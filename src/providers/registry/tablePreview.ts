import { findCatalogTable } from '@/providers/common/findCatalogTable'
import { refuseTooMany } from '@/providers/common/resultPage'
import { buildTablePreviewSql } from '@/providers/common/tablePreviewSql'
import type { QueryResult, ResultSet } from '@/shared/data/queryResult'
import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { TablePreviewRequest } from '@/shared/data/tablePreviewRequest'
import type { TableSortSpec } from '@/shared/data/tableSort'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { sameName } from '@/shared/sql/sameName'
import type { ActiveConnectionEntry } from './liveConnections'

const DEFAULT_LIMIT = 500
const DEFAULT_TIMEOUT_MS = 30_000

/** One page of a table or view; the database skips what lies before it. */
export const previewTable = async (
  entry: ActiveConnectionEntry,
  request: TablePreviewRequest,
): Promise<QueryResult> => {
  const { connectionId, schema, tableName, sortBy = [], limit = DEFAULT_LIMIT, page = 1, queryId } = request
  const pageSize = limit === 0 ? 0 : Math.max(limit, 1)
  const offset = (Math.max(page, 1) - 1) * pageSize
  const { dialect } = entry.provider.capabilities
  const { tables, views } = entry.catalog
  const table = findCatalogTable([...tables, ...views], schema, tableName)
  if (pageSize === 0 && table) refuseTooMany(table.rowCountEstimate ?? 0, table.columns)
  const withType = (key: TableSortSpec) => ({
    ...key,
    dataType: table?.columns.find(({ name }) => sameName(name, key.column))?.dataType,
  })
  const read = (order: TableSortSpec[]) =>
    entry.provider.readQuery({
      connectionId,
      sql: buildTablePreviewSql(schema, tableName, dialect, order.map(withType), { limit: pageSize, offset }),
      queryId,
      page: 1,
      pageSize,
      maxRows: pageSize,
      expectedRows: table?.rowCountEstimate,
      timeoutMs: request.timeoutMs ?? DEFAULT_TIMEOUT_MS,
    })

  const order = settleOrder(sortBy, dialect, table)
  const settled = await read(order)
  // The key, by which the user didn't ask to sort, may have been renamed since the catalog was read.
  const isKeyAtFault = order.slice(sortBy.length).some(({ column }) => settled.error?.includes(column))
  const result = isKeyAtFault ? await read(sortBy) : settled

  const [rows] = result.resultSets
  if (pageSize > 0 && rows && result.error === undefined) {
    rows.totalRowCountEstimate = estimateTotal(rows, offset, table)
  }
  return result
}

/** The position of a row without a key. In PostgreSQL, a table may consist of several parts. */
const ROW_PLACES: Partial<Record<SqlDialect, string[]>> = {
  postgres: ['tableoid', 'ctid'],
  duckdb: ['rowid'],
}

/** Long texts, documents and shapes are slow to compare, or refused. */
const isComparable = ({ dataType, maxLength }: CatalogColumn): boolean =>
  isNumericSqlType(dataType) ||
  /^(?:smalldate|date|time|uuid|uniqueidentifier)/i.test(dataType) ||
  (/char|^text/i.test(dataType) && maxLength !== -1 && (maxLength ?? 0) <= 400)

const findTieBreakers = (
  { kind, columns, indexes }: CatalogTable,
  dialect: SqlDialect,
  isSorted: boolean,
): string[] => {
  const namesOf = (chosen: CatalogColumn[]) => chosen.map(({ name }) => name)
  const key =
    indexes.find(({ isPrimary }) => isPrimary)?.columns ??
    namesOf(columns.filter(({ isPrimaryKey }) => isPrimaryKey))
  if (key.length > 0 || !isSorted) return key
  return (kind === 'table' && ROW_PLACES[dialect]) || namesOf(columns.filter(isComparable))
}

/**
 * Servers return rows that the user's sort leaves tied in any order, and in another one for each page. So
 * some rows would come twice and others never.
 */
const settleOrder = (
  sortBy: TableSortSpec[],
  dialect: SqlDialect,
  table: CatalogTable | undefined,
): TableSortSpec[] => {
  // SQLite keeps tied rows in their order.
  if (!table || dialect === 'sqlite') return sortBy
  // With a single direction, the server's index for the user's sort also serves for the added columns.
  const direction = sortBy.at(-1)?.direction ?? 'ASC'
  const more = findTieBreakers(table, dialect, sortBy.length > 0)
    .filter((name) => !sortBy.some(({ column }) => sameName(column, name)))
    .map((column) => ({ column, direction }))
  return [...sortBy, ...more]
}

/** Exact on the last page; before it the catalog's estimate, unless that is known to be too small. */
const estimateTotal = (
  { rowCount, truncated }: ResultSet,
  offset: number,
  table: CatalogTable | undefined,
): number => {
  if (!truncated) return offset + rowCount
  return Math.max(offset + rowCount + 1, table?.rowCountEstimate ?? 0)
}

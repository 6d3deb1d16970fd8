/*
 * Fetches the rows behind a sheet from a table, a query or a staged table of a sandbox.
 * `fetchWorksheetSource` settles the row limit, lets `read` choose the way to the data, then
 * applies the sheet's own filters and sorting to what came back. Sandbox ids take a separate path
 * at several steps, as their tables are reached by SQL alone and have no catalog here. Every
 * failure, thrown or reported in a result, ends as a reply with ok false.
 */
import type { ReadableSource, RouteConnection } from '@/backend/data/routeConnection'
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import type { ProviderRegistry } from '@/providers/registry/providerRegistry'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'
import { clamp } from '@/shared/clamp'
import type { QueryResult } from '@/shared/data/queryResult'
import type { TableSortSpec } from '@/shared/data/tableSort'
import { extractErrorMessage } from '@/shared/errorMessage'
import { isFederationConnectionId, isSandboxClosed } from '@/shared/federation/federationConnectionId'
import { shownRowIndexes } from '@/shared/grid/rows/shownRowIndexes'
import { pickAt } from '@/shared/grid/rows/sortRowIndexes'
import { quoteIdent } from '@/shared/sql/quoting'
import { trimmed } from '@/shared/storedValues'
import { WORKSHEET_HARD_CELL_CAP, WORKSHEET_HARD_ROW_CAP } from '@/shared/worksheets/limits'
import type { WorksheetSourceRequest, WorksheetSourceResult } from '@/shared/worksheets/worksheetSource'

const DEFAULT_MAX_ROWS = 10_000
const SANDBOX_CLOSED =
  'This Cross-Source Federation session has been closed. Reopen the Cross-Source Sandbox and re-stage your sources to refresh.'

interface Sources {
  routeConnection: RouteConnection<ReadableSource>
  providerRegistry: Pick<ProviderRegistry, 'previewTable' | 'getCachedCatalog' | 'requireFile'>
}

/**
 * For the name t sorted by x downwards this gives SELECT * FROM "t" ORDER BY "x" DESC. Names are
 * quoted, and a direction other than DESC becomes ASC, so no text of the request enters the
 * statement raw.
 */
const selectStagedTable = (tableName: string, sortBy: readonly TableSortSpec[] = []): string => {
  const keys = sortBy.map(
    ({ column, direction }) => `${quoteIdent(column, 'duckdb')} ${direction === 'DESC' ? 'DESC' : 'ASC'}`,
  )
  const orderBy = keys.length > 0 ? ` ORDER BY ${keys.join(', ')}` : ''
  return `SELECT * FROM ${quoteIdent(tableName.trim(), 'duckdb')}${orderBy}`
}

const read = async (
  sources: Sources,
  request: WorksheetSourceRequest,
  limit: number,
): Promise<QueryResult> => {
  const { connectionId, sourceKind } = request
  const source = sources.routeConnection(connectionId)
  const isFederated = isFederationConnectionId(connectionId)
  // The page is as large as the limit, so the first page already holds all the rows that may be
  // returned.
  const run = (sql: string) =>
    source.readQuery({ connectionId, sql, page: 1, pageSize: limit, maxRows: limit })
  switch (request.sourceKind) {
    case 'table': {
      const { schema = '', tableName, sortBy = [] } = request
      if (!trimmed(tableName)) throw new Error('Table name is required for table source refresh.')
      if (isFederated) return run(selectStagedTable(tableName, sortBy))
      // Calls itself with fewer sort keys while the error names one of them. With keys gone, lost
      // and id, an error about gone leads to a second try with lost and id, and so on. Each retry
      // has a shorter list, so this ends; an error that names no key is returned as it is.
      const preview = async (order: TableSortSpec[]): Promise<QueryResult> => {
        const result = await sources.providerRegistry.previewTable({
          connectionId,
          schema,
          tableName,
          limit,
          page: 1,
          sortBy: order,
        })
        // A column that the rows were sorted by may be gone since.
        const known = order.filter(({ column }) => !result.error?.includes(column))
        return known.length < order.length ? preview(known) : result
      }
      return preview(sortBy)
    }
    case 'sql':
    case 'brackwell': {
      const { sql = '' } = request
      if (!trimmed(sql)) throw new Error('SQL query is required for SQL source refresh.')
      // A sandbox checks its statements itself.
      if (isFederated) return run(sql)
      // The text may come from someone else's workbook, and what is a comment or a name depends on the dialect.
      const check = isReadOnlySelectSql(sql, await source.getDialect(connectionId))
      if (check.ok) return run(sql)
      throw new Error(
        check.reason || 'Only read-only SELECT queries are permitted for Worksheet data sources.',
      )
    }
    // The request arrives as JSON, so a kind that the type rules out can still turn up.
    default:
      throw new Error(`Unsupported worksheet source kind: ${sourceKind}`)
  }
}

/**
 * Names the primary key columns of a plain table, all of them if the key is composite. The result
 * is undefined for queries, staged tables, a catalog that isn't cached and a table without a key.
 */
const findKey = async (
  { providerRegistry }: Sources,
  request: WorksheetSourceRequest,
): Promise<string[] | undefined> => {
  const { connectionId, sourceKind } = request
  if (sourceKind !== 'table' || isFederationConnectionId(connectionId)) return undefined
  const { tables = [] } = (await providerRegistry.getCachedCatalog(connectionId)) ?? {}
  const table = findCatalogTable(tables, request.schema ?? '', request.tableName)
  const key = table?.columns.filter(({ isPrimaryKey }) => isPrimaryKey).map(({ name }) => name)
  return key?.length ? key : undefined
}

/** The rows that fill or refresh a sheet, no more than one sheet holds. */
export const fetchWorksheetSource = async (
  sources: Sources,
  request: WorksheetSourceRequest,
  maxRows = request?.maxRows,
): Promise<WorksheetSourceResult> => {
  try {
    // The request itself can be missing, hence the optional chaining. Thrown inside the try, this
    // becomes a normal failed reply.
    if (!trimmed(request?.connectionId)) throw new Error('Connection ID is required to fetch worksheet data.')
    // NaN and Infinity fall back to the default of 10,000. Other values are rounded down and held
    // between 1 and the cap, so 2.9 gives 2 and 0 gives 1.
    const wanted = maxRows !== undefined && Number.isFinite(maxRows) ? maxRows : DEFAULT_MAX_ROWS
    const limit = clamp(Math.floor(wanted), 1, WORKSHEET_HARD_ROW_CAP)
    const { resultSets, error } = await read(sources, request, limit)
    // A source may report its error in the result instead of throwing; from here on both are
    // handled alike.
    if (error) throw new Error(error)
    if (!isFederationConnectionId(request.connectionId)) {
      await sources.providerRegistry.requireFile(request.connectionId)
    }
    const [first] = resultSets
    // No result set at all counts as an empty success.
    if (!first) return { ok: true, columns: [], rows: [], truncated: false, totalAvailableRows: 0 }

    const { columns, totalRowCountEstimate: totalAvailableRows } = first
    const { shown, hiddenColumns = [] } = request
    // A lost sort key only changes the order, but a lost filter would let in rows that were meant
    // to stay out, so this one fails.
    const lost = shown?.columnFilters.find(({ id }) => !columns.some(({ name }) => name === id))
    if (lost) throw new Error(`The rows are filtered by "${lost.id}", a column that is gone at the source.`)
    // The cap on cells can allow fewer rows than the limit: 1,000 cells over 30 columns would
    // leave 33 rows. At least one row is kept however wide the result is.
    const fetched = first.rows.slice(0, clamp(Math.floor(WORKSHEET_HARD_CELL_CAP / columns.length), 1, limit))
    // Filters and sorting see the fetched rows only, not the rest of the source.
    const rows = shown ? pickAt(fetched, shownRowIndexes(fetched, shown)) : fetched
    // Hidden columns leave the column list, but their values stay in the row objects. The reply is
    // truncated when the source stopped early, when it is known to have more rows, or when the
    // cell cap or a filter removed some.
    return {
      ok: true,
      columns: columns.flatMap(({ name, dataType }) =>
        hiddenColumns.includes(name) ? [] : { name, dataType },
      ),
      rows,
      key: await findKey(sources, request),
      truncated: first.truncated || Math.max(first.rows.length, totalAvailableRows ?? 0) > rows.length,
      totalAvailableRows,
    }
  } catch (thrown) {
    const message = extractErrorMessage(thrown)
    // The raw message of a closed sandbox is swapped for one that tells the user how to go on;
    // other messages pass unchanged.
    const error = isSandboxClosed(request?.connectionId, message) ? SANDBOX_CLOSED : message
    return { ok: false, columns: [], rows: [], truncated: false, error }
  }
}

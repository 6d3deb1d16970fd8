/*
 * Exports a table, opens it as a worksheet or copies its DDL. The first two share one loader,
 * which reports its own problems and returns null, so they simply stop on null. Since loading
 * takes time, each guards against a late answer: the export drops all but the latest request, and
 * the worksheet goes through an opening announced before the loading began.
 */
import { copyLabelled } from '@/frontend/common/copyLabelled'
import { reportFailure, showProgress, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { watchConnection } from '@/frontend/state/workbench/connections/watchConnection'
import { recordTableLibraryAccess } from '@/frontend/state/workbench/recordTableLibraryAccess'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { isModalOpen } from '@/frontend/ui/overlay/layers'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { createLatestRequest } from '@/shared/latestRequest'
import { buildSelectSql } from '@/shared/sql/objectSql'

const FIRST_ROWS = 5000

/** Null when there are none, which a message tells, or when another connection is open by then. */
const loadFirstRows = async (table: CatalogTable, whenEmpty: string, whenFailed: string) => {
  const { activeConnectionId: connectionId } = useWorkbenchStore.getState()
  if (!connectionId) return null
  // Bound to the connection at the time of the request; the checks after the wait compare with it.
  const isSameConnection = watchConnection(useWorkbenchStore.getState)
  recordTableLibraryAccess(connectionId, table)
  const closeMessage = showProgress(`Loading ${table.fullName}…`)
  try {
    const { error, dialect, resultSets } = await workbench.schema.previewTable({
      connectionId,
      schema: table.schema,
      tableName: table.name,
      limit: FIRST_ROWS,
      page: 1,
    })
    // Comes before any look at the result, so that neither rows nor an error from the former
    // connection reach the user.
    if (!isSameConnection()) return null
    const [rows] = resultSets
    // The error goes first: a failed preview may have no result sets either and would otherwise be
    // reported as empty.
    if (error) showToast(error, 'error')
    else if (!rows) showToast(whenEmpty)
    else {
      // Takes the result's own estimate, then the catalog's, then the number of rows loaded. With
      // no estimate in the result, 7000 in the catalog and 2 rows loaded, the total is 7000. An
      // estimate of 0 counts as known, since `??` skips only null and undefined.
      const totalRowCount = rows.totalRowCountEstimate ?? table.rowCountEstimate ?? rows.rowCount
      return { connectionId, dialect, totalRowCount, ...rows }
    }
  } catch (error) {
    // A failure after a change of connection is dropped, as its table is no longer in front.
    if (isSameConnection()) reportFailure(error, whenFailed)
  } finally {
    // In `finally`, so the progress message also goes away on the early returns above.
    closeMessage()
  }
  return null
}

/**
 * One sequence for the whole module, so exports of different tables replace each other too.
 */
const exportRequests = createLatestRequest()

export const handleExportTable = async (table: CatalogTable): Promise<void> => {
  // Has to begin before the loading; begun afterwards, the slowest reply would count as the
  // latest.
  const isLatest = exportRequests.begin()
  const loaded = await loadFirstRows(table, 'No rows returned to export', 'Failed to load table for export')
  if (!loaded || !isLatest()) return
  // What is being typed there belongs to something else.
  if (isModalOpen())
    return showToast(`${table.fullName} is loaded. Close this dialog and choose "Export Data…" again.`)
  const { connectionId, dialect, columns, rows, truncated = false, totalRowCount } = loaded
  // `hasUncountedRows` needs a truncated result and a total above the catalog's estimate. If 5000
  // rows come back truncated and no estimate exists, 5000 > 0 makes it true; if the total is the
  // catalog's own 7000, 7000 > 7000 makes it false.
  useWorkbenchStore.getState().openExportModal({
    connectionId,
    tableName: table.fullName,
    table,
    // The statement that loaded the first rows would give no more than those.
    sql: buildSelectSql(table, dialect),
    columns,
    rows,
    totalRowCount,
    hasUncountedRows: truncated && totalRowCount > (table.rowCountEstimate ?? 0),
  })
}

export const handleOpenTableInWorksheet = async (table: CatalogTable): Promise<void> => {
  // Announced before the loading, so that the opening at the end can be judged against what
  // happened in the meantime.
  const openLate = expectOpening()
  const whenEmpty = 'No rows returned to open in Worksheet'
  const loaded = await loadFirstRows(table, whenEmpty, 'Failed to open table in Worksheet')
  if (!loaded) return
  const { openGridInWorksheet } = useWorkbenchStore.getState()
  const { connectionId, columns, rows, truncated, totalRowCount } = loaded
  // The loader only makes sure that there is a result set; one without columns gets this far and
  // has nothing to put in a sheet.
  if (columns.length === 0) return showToast(whenEmpty)
  const { schema, name, fullName } = table
  const snapshot = {
    connectionId,
    sourceKind: 'table',
    sourceLabel: fullName,
    name: `${name} Worksheet`,
    schema,
    tableName: name,
    columns: columns.map((column) => ({ name: column.name, dataType: column.dataType })),
    rows,
    truncated: truncated ?? false,
    totalAvailableRows: totalRowCount,
    sheetName: name,
  } as const
  openLate(() => openGridInWorksheet(snapshot))
}

export const handleCopyTableDdl = async (table: CatalogTable): Promise<void> => {
  const { activeConnectionId } = useWorkbenchStore.getState()
  recordTableLibraryAccess(activeConnectionId, table)
  try {
    const { schema, name } = table
    // The catalog's text saves a request. An empty one counts as missing, and without a connection
    // there is nothing to ask, so the result stays falsy.
    const ddl =
      table.ddl ||
      (activeConnectionId && (await workbench.schema.getTableDdl(activeConnectionId, schema, name)))
    if (ddl) await copyLabelled(ddl, 'CREATE DDL')
  } catch (error) {
    reportFailure(error, 'Failed to fetch DDL')
  }
}

import { askForParameters } from '@/frontend/common/askForParameters'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { currentSource } from '@/frontend/state/items/currentSource'
import { watchConnection } from '@/frontend/state/workbench/connections/watchConnection'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'

const MAX_ROWS = 5000

export const handleOpenSavedQueryInWorksheet = async (query: SavedQuery): Promise<void> => {
  const { id, name, kind } = query
  const { connectionId, dialect } = currentSource()
  if (!connectionId) return
  const openLate = expectOpening()
  const isSameConnection = watchConnection(useWorkbenchStore.getState)
  useLibraryStore.getState().recordItemAccess(connectionId, 'savedQueries', id)
  const sourceKind = kind === 'wizard' ? 'brackwell' : 'sql'
  try {
    // The sheet keeps the values, and is refreshed with them.
    const filled = await askForParameters({ sql: query.sql, connectionId, dialect })
    if (!filled || !isSameConnection()) return
    const { sql } = filled
    const source = await workbench.worksheets.fetchSource(
      { connectionId, sourceKind, sql, maxRows: MAX_ROWS },
      MAX_ROWS,
    )
    if (!isSameConnection()) return
    if (!source.ok) return showToast(source.error || 'Could not run saved query for Worksheet', 'error')
    const { columns, rows, truncated, totalAvailableRows } = source
    const sheetName = withoutSqlSuffix(name)
    openLate(() =>
      useWorkbenchStore.getState().openGridInWorksheet({
        connectionId,
        sourceKind,
        sourceLabel: name,
        name: `${sheetName} Worksheet`,
        sql,
        savedQueryId: id,
        columns,
        rows,
        truncated,
        totalAvailableRows,
        sheetName,
      }),
    )
  } catch (error) {
    if (isSameConnection()) reportFailure(error, 'Failed to open saved query in Worksheet')
  }
}

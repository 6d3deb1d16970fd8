/*
 * Runs a saved query and opens its rows as a worksheet. It records the access, asks for
 * parameters, pulls the rows and then opens the sheet; no answer, no rows or a changed connection
 * along the way ends it without one.
 */
import { askForParameters } from '@/frontend/common/askForParameters'
import { pullRows } from '@/frontend/grids/pullRows'
import { useLibraryStore } from '@/frontend/library/libraryStore'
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
  // Taken before the first wait, like the connection watch below, so that both refer to the moment
  // of the request and not to the arrival of the rows.
  const openLate = expectOpening()
  const isSameConnection = watchConnection(useWorkbenchStore.getState)
  useLibraryStore.getState().recordItemAccess(connectionId, 'savedQueries', id)
  const sourceKind = kind === 'wizard' ? 'brackwell' : 'sql'
  const filled = await askForParameters({ sql: query.sql, connectionId, dialect })
  // The question may stay open for long, so the connection is checked before anything runs.
  if (!filled || !isSameConnection()) return
  // The sheet keeps the values, and is refreshed with them.
  const source = { connectionId, sourceKind, sql: filled.sql } as const
  const pulled = await pullRows(source, MAX_ROWS, 'Could not run saved query for Worksheet')
  if (!pulled) return
  const sheetName = withoutSqlSuffix(name)
  // Later spreads win: fields of `pulled` replace equal ones of `source`, and the names written
  // out below replace both.
  openLate(() =>
    useWorkbenchStore.getState().openGridInWorksheet({
      ...source,
      ...pulled,
      sourceLabel: name,
      name: `${sheetName} Worksheet`,
      savedQueryId: id,
      sheetName,
    }),
  )
}

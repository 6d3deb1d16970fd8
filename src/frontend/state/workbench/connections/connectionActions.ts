/*
 * Carries out what the user asks of connections: listing, opening, leaving, copying and deleting
 * them, and refreshing the catalog of the open one. Actions that leave the workspace first ask
 * about unsaved work, then, where a session may be cut off, about its open transaction, and only
 * then reset the state. Because the user can go on during each wait, they compare the active
 * connection again afterwards or take a new turn, which makes earlier openings outdated. Refreshed
 * catalogs pass through `applyCatalogUpdate`, which also reloads grids whose columns changed.
 */
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { attempt, reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { forgetRecentQueries } from '@/frontend/state/recentQueries'
import type { ActionGroup, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { recordTableLibraryAccess } from '@/frontend/state/workbench/recordTableLibraryAccess'
import { findSession } from '@/frontend/state/workbench/tableGrid/gridSessions'
import { reloadTables } from '@/frontend/state/workbench/tableGrid/reloadTables'
import type { ConnectionActions } from '@/frontend/state/workbench/workbenchActions'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import { type CatalogTable, getRoutineKey, type SchemaCatalog } from '@/shared/data/schemaCatalog'
import { asksToGoLive } from './asksToGoLive'
import { mayLeaveWorkspace, takeTurn } from './connectionChange'
import { connectToProfile } from './connectToProfile'
import { findRoutine, findTable } from './findInCatalog'
import { loadConnectionItems } from './loadConnectionItems'
import { resetWorkspace } from './resetWorkspace'
import { mayEndTransaction, readSessions } from './userSessions'
import { watchConnection } from './watchConnection'

/** Selections and grids follow a new catalog by name. A grid whose table is gone keeps what it holds. */
const applyCatalog = (
  catalog: SchemaCatalog,
  { selectedTable, selectedRoutine, gridTable, tableGridSessions }: WorkbenchState,
): Partial<WorkbenchState> => ({
  catalog,
  catalogLoading: false,
  selectedTable: findTable(catalog, selectedTable) ?? null,
  selectedRoutine:
    (selectedRoutine && findRoutine(catalog, selectedRoutine.kind, getRoutineKey(selectedRoutine))) ?? null,
  gridTable: findTable(catalog, gridTable) ?? gridTable,
  tableGridSessions: Object.fromEntries(
    Object.entries(tableGridSessions).map(([name, session]) => [
      name,
      { ...session, table: findTable(catalog, session.table) ?? session.table },
    ]),
  ),
})

/**
 * Turns the columns into text so they compare by value, for example [["Id","INTEGER"]]. A rename,
 * a new type or another order changes the text; other column properties do not.
 */
const describeColumns = ({ columns }: CatalogTable) =>
  JSON.stringify(columns.map(({ name, dataType }) => [name, dataType]))

const stopConnecting = (set: SetWorkbench) => {
  // The returned check is not needed: taking a turn is enough to make the opening under way
  // outdated, so its reply changes nothing after the flags are cleared.
  takeTurn()
  set({ connectingId: null, catalogLoading: false })
}

const GO_LIVE = {
  signIn: 'Sign in to load live schema and tables.',
  locateFile: 'Locate the local data file to load live tables.',
}

export const createConnectionActions: ActionGroup<ConnectionActions> = (set, get) => ({
  refreshConnections: () =>
    attempt('Failed to load connections', async () =>
      set({ connections: await workbench.connections.list() }),
    ),

  connectToProfile: (connectionId, options) => connectToProfile(connectionId, set, get, options),

  openOfflineProjectConnection: async (profile, mode) => {
    if (!(await mayLeaveWorkspace(`Opening ${profile.name}`, set, get))) return
    takeTurn()
    const { connections } = get()
    // A profile not yet listed is put in front at once, because the refresh below replaces the
    // list only when the back end has answered.
    const isListed = connections.some(({ id }) => id === profile.id)
    const reason = mode ?? (isFileBasedDataSource(profile.type) ? 'missing_file' : 'needs_auth')
    resetWorkspace({ kind: 'offline', connectionId: profile.id, mode: reason }, set, get, {
      connections: isListed ? connections : [profile, ...connections],
    })
    await Promise.all([get().refreshConnections(), loadConnectionItems(profile.id, get)])
  },

  disconnectActive: async () => {
    const { activeConnectionId } = get()
    if (!(await mayLeaveWorkspace('Disconnecting', set, get))) return
    if (activeConnectionId && !(await mayEndTransaction(activeConnectionId, set, get))) return
    // The user may have switched while the questions were open. The answers were about the earlier
    // connection, so the one open now must not be closed.
    if (get().activeConnectionId !== activeConnectionId) return
    // Without waiting: by the time the back end answers, the next connection may be open.
    resetWorkspace({ kind: 'none' }, set, get)
    if (!activeConnectionId) return
    // A failure is ignored, as the workspace has already been cleared; the sessions are read again
    // either way.
    await workbench.connections.disconnect(activeConnectionId).catch(() => {})
    await readSessions(set)
  },

  stayOnConnection: () => {
    const { connectingId, activeConnectionId } = get()
    // When the ids are equal, either nothing is being opened (both null) or the active connection
    // itself is being reopened, and that may go on.
    if (connectingId !== activeConnectionId) stopConnecting(set)
  },

  duplicateConnection: (connectionId) =>
    attempt('Failed to duplicate connection', async () => {
      const copy = await workbench.connections.duplicate(connectionId)
      if (!copy) return showToast('Could not find connection to duplicate', 'error')
      await get().refreshConnections()
      get().openEditConnectionModal(copy)
      showToast(`Duplicated as "${copy.name}"`, 'success')
    }),

  deleteConnection: async (connectionId) => {
    // A function, not a value, because the active connection can change during the waits below; it
    // is asked again before the workspace is reset.
    const isActive = () => get().activeConnectionId === connectionId
    if (isActive() && !(await mayLeaveWorkspace('Deleting the connection', set, get))) return
    if (!(await mayEndTransaction(connectionId, set, get))) return
    if (get().connectingId === connectionId) stopConnecting(set)
    const { ok } = await attempt('Failed to delete connection', async () => {
      await workbench.connections.delete(connectionId)
      void readSessions(set)
    })
    // Library entries and recent queries are removed only after the back end has deleted the
    // connection, so a failure leaves them in place.
    if (!ok) return
    useLibraryStore.getState().clearConnectionLibrary(connectionId)
    forgetRecentQueries(connectionId)
    if (isActive()) resetWorkspace({ kind: 'none' }, set, get)
    await get().refreshConnections()
    showToast('Connection removed')
  },

  refreshCatalog: async (forceRefresh = true) => {
    const { activeConnectionId } = get()
    if (!activeConnectionId || asksToGoLive(activeConnectionId, GO_LIVE, get)) return
    // Must be taken before the request, so that the reply, the error and the loading flag are all
    // ignored once another connection has taken over.
    const isSameConnection = watchConnection(get)
    set({ catalogLoading: true })
    try {
      const refreshed = await workbench.schema.getCatalog(activeConnectionId, forceRefresh)
      if (isSameConnection()) get().applyCatalogUpdate(refreshed)
    } catch (error) {
      if (isSameConnection()) reportFailure(error, 'Failed to refresh schema')
    } finally {
      if (isSameConnection()) set({ catalogLoading: false })
    }
  },

  applyCatalogUpdate: (catalog) => {
    // Keeps the state from before `set`, which swaps the new tables into the grid sessions. Read
    // afterwards, old and new columns would be the same and no grid would reload.
    const before = get()
    const { activeConnectionId, selectedTable } = before
    if (catalog.connectionId !== activeConnectionId) return
    set(applyCatalog(catalog, before))
    void reloadTables(set, get, (table) => {
      const known = findSession(before, table.fullName)?.table
      // A table without a grid session has nothing to reload. For one with a session, a column
      // going from INTEGER to TEXT makes the two texts differ, so its rows are fetched again.
      return known !== undefined && describeColumns(known) !== describeColumns(table)
    })
    if (selectedTable) recordTableLibraryAccess(activeConnectionId, selectedTable)
  },
})

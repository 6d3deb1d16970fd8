/*
 * Supplies the saved query actions of the workbench store; saving and opening come from their own
 * modules, listing, renaming and deleting are written out here. Renaming and deleting go through
 * `inQueryTurn` and change storage first, then bring the open copies into line. Those copies are
 * found by `savedQueryId` on SQL tabs and by `wizardSavedQueryId` for the wizard.
 */
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { attempt, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import { listForConnection } from '@/frontend/state/workbench/connections/listForConnection'
import { type SqlTab, showsSqlTab, unlinked } from '@/frontend/state/workbench/sql/sqlTab'
import { labelTabs } from '@/frontend/state/workbench/tabs/labelTabs'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { SavedQueryActions } from '@/frontend/state/workbench/workbenchActions'
import { createOpenSavedQuery } from './openSavedQuery'
import { inQueryTurn } from './queryTurns'
import { createSaveActions } from './saveActions'

export const createSavedQueryActions: ActionGroup<SavedQueryActions> = (set, get) => ({
  ...createSaveActions(set, get),
  openSavedQuery: createOpenSavedQuery(set, get),

  refreshSavedQueries: async (requestedId) => {
    const savedQueries = await listForConnection(
      'saved queries',
      requestedId,
      (id) => workbench.savedQueries.list(id),
      get,
    )
    // Without a result the present list stays. An empty array is a result and does replace it.
    if (savedQueries) set({ savedQueries })
  },

  renameSavedQuery: inQueryTurn((queryId, newName) =>
    attempt('Failed to rename query', async () => {
      // A name of blanks ends here, before storage is touched.
      if (!newName.trim()) return
      const renamed = await workbench.savedQueries.rename(queryId, newName.trim())
      if (!renamed) return
      const title = renamed.name
      // Read after the await, so that edits made while storage was busy are not overwritten.
      const { sqlTabs, workspaceTabs, wizardSavedQueryId, wizardUntouched } = get()
      const linkedIds = sqlTabs.filter((tab) => tab.savedQueryId === queryId).map(({ id }) => id)
      set({
        sqlTabs: sqlTabs.map((tab) => (linkedIds.includes(tab.id) ? { ...tab, title } : tab)),
        workspaceTabs: labelTabs(
          workspaceTabs,
          (tab) => tab.kind === 'sql' && linkedIds.includes(tab.sqlTabId),
          { title },
        ),
        // Taking the other edits back leads to the query as it is stored now.
        ...(wizardSavedQueryId === queryId && {
          wizardTitle: title,
          wizardUntouched: wizardUntouched && { ...wizardUntouched, wizardTitle: title },
        }),
      })
      await get().refreshSavedQueries()
      showToast(`Renamed to "${title}"`, 'success')
    }),
  ),

  deleteSavedQueries: inQueryTurn((queryIds) =>
    attempt(queryIds.length > 1 ? 'Failed to delete queries' : 'Failed to delete query', async () => {
      // Noted before the await: the library entries belong to the connection on which the deletion
      // began, even if another is active by the time it ends.
      const { activeConnectionId } = get()
      await workbench.savedQueries.delete(queryIds)
      const { removeMruItem, removeFavorite } = useLibraryStore.getState()
      for (const id of queryIds) {
        removeMruItem(activeConnectionId, 'savedQueries', id)
        removeFavorite(activeConnectionId, { kind: 'savedQuery', id })
      }
      // Ids are strings, so a tab or wizard without a link, null or undefined, never matches.
      const isDeleted = (id: string | null | undefined) => queryIds.some((deleted) => deleted === id)
      set(({ savedQueries, sqlTabs, workspaceTabs, wizardSavedQueryId }) => {
        const linkedIds = sqlTabs.filter((tab) => isDeleted(tab.savedQueryId)).map(({ id }) => id)
        const showsCopy = (tab: WorkspaceTab) => tab.kind === 'sql' && linkedIds.includes(tab.sqlTabId)
        // A linked text that no workspace tab shows keeps its dirty flag as it was, so a forgotten
        // copy does not turn into unsaved work.
        const unlink = (tab: SqlTab): SqlTab => ({
          ...unlinked(tab),
          // What is still open is the only copy now.
          dirty: tab.dirty || workspaceTabs.some((shown) => showsSqlTab(shown, tab.id)),
        })
        return {
          savedQueries: savedQueries.filter(({ id }) => !isDeleted(id)),
          sqlTabs: sqlTabs.map((tab) => (linkedIds.includes(tab.id) ? unlink(tab) : tab)),
          workspaceTabs: labelTabs(workspaceTabs, showsCopy, { dirty: true }),
          ...(isDeleted(wizardSavedQueryId) && {
            wizardSavedQueryId: null,
            wizardDirty: true,
            wizardUntouched: null,
          }),
        }
      })
      showToast('Saved query deleted')
    }),
  ),
})

/*
 * Opens, lists, renames, copies and deletes worksheets while keeping the back end, the open
 * workbooks in the worksheet store and the workbench's tabs and lists in step. A new workbook is
 * created first and then gets its tab; a saved one gets its tab first and loads into it. Renaming,
 * copying and deleting at the back end go through inWorksheetTurn under the worksheet's id, and
 * the tabs and lists follow once that has succeeded.
 */
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { attempt, reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import { listForConnection } from '@/frontend/state/workbench/connections/listForConnection'
import { watchConnection } from '@/frontend/state/workbench/connections/watchConnection'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { closeTabs } from '@/frontend/state/workbench/tabs/closeTabs'
import { labelTabs } from '@/frontend/state/workbench/tabs/labelTabs'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import { openOrFocusWorkspaceTab } from '@/frontend/state/workbench/tabs/tabList'
import { nextWorkspaceTabId, type WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { HandOffActions } from '@/frontend/state/workbench/workbenchActions'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import { inWorksheetTurn } from '@/frontend/worksheets/worksheetTurns'
import type { OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import { askForUnsavedEdits } from './askForUnsavedEdits'

const showsWorksheet = (tab: WorkspaceTab, worksheetId: string): boolean =>
  tab.kind === 'worksheet' && tab.worksheetId === worksheetId

export const createWorksheetHandOffs: ActionGroup<
  Omit<HandOffActions, 'openSavedInsightInTab' | 'openInInsights'>
> = (set, get) => {
  // Reads the tabs at each call, so a search after a wait sees what was opened or closed
  // meanwhile.
  const findTab = (worksheetId: string) => get().workspaceTabs.find((tab) => showsWorksheet(tab, worksheetId))

  const openTab = (
    { id: worksheetId, name: title, isDraft }: Pick<WorksheetSummary, 'id' | 'name' | 'isDraft'>,
    insertAfterTabId?: string,
  ) => {
    const { workspaceTabs, tabMru } = get()
    // Asked of the worksheet store, because the workbook may already be open there with edits.
    const dirty = useWorksheetStore.getState().isWorkbookDirty(worksheetId)
    const id = nextWorkspaceTabId('ws')
    const tab: WorkspaceTab = { id, kind: 'worksheet', title, worksheetId, isDraft, dirty }
    // Tab, active worksheet and view change in one step, so no subscriber sees the worksheet view
    // with the former worksheet.
    set({
      ...openOrFocusWorkspaceTab(workspaceTabs, tabMru, tab, { insertAfterTabId }),
      activeWorksheetId: worksheetId,
      activeView: 'worksheet',
    })
  }

  /** The new workbook first: without it there is nothing for a tab to show. */
  const openNew = (
    connectionId: string | null | undefined,
    create: (connectionId: string) => OpenWorkbook,
    insertAfterActive: boolean,
  ): string | null => {
    if (!connectionId) {
      showToast('Connect to a database first', 'error')
      return null
    }
    try {
      // Creation has no wait, so the active tab on the next line is still the one the user asked
      // from. If it throws, no tab has been opened.
      const workbook = create(connectionId)
      openTab(workbook, insertAfterActive ? get().activeTabId : undefined)
      return workbook.id
    } catch (error) {
      reportFailure(error, 'Failed to open worksheet')
      return null
    }
  }

  return {
    loadSavedWorksheets: async (requestedId) => {
      const { list, listDrafts } = workbench.worksheets
      // Both lists load together; if one fails, neither is replaced.
      const listBoth = (id: string) => Promise.all([list(id), listDrafts(id)])
      const lists = await listForConnection('worksheets', requestedId, listBoth, get)
      // Without a result the lists in the store stay as they are.
      if (!lists) return
      const [savedWorksheets = [], worksheetDrafts = []] = lists
      set({ savedWorksheets, worksheetDrafts })
    },

    openSavedWorksheet: async (worksheet) => {
      const { id, name, isDraft, connectionId } = worksheet
      useLibraryStore.getState().recordItemAccess(connectionId, 'worksheets', id)
      // Taken before the question about unsaved edits, during which the user can change tab or
      // connection.
      const isSameConnection = watchConnection(get)
      const openLate = expectOpening()
      try {
        // True loads the draft, false the saved version, and undefined means that the user chose
        // neither. The question is skipped for a draft and for a worksheet that already has a tab.
        const takesDraft = isDraft || (!findTab(id) && (await askForUnsavedEdits({ id, name })))
        if (!isSameConnection() || takesDraft === undefined) return
        // Searched again, since a tab for this worksheet may have opened while the question was
        // waiting.
        const open = findTab(id)
        if (open) return openLate(() => get().activateWorkspaceTab(open.id))
        openLate(() => openTab(worksheet))
        const workbook = await useWorksheetStore.getState().loadWorkbookById(id, takesDraft)
        // Nothing is reported if the user has closed the tab during loading.
        if (!workbook && findTab(id)) showToast(`Could not open worksheet "${name}"`, 'error')
      } catch (error) {
        // A load that throws leaves nothing to show, so its tab goes as well.
        const tab = findTab(id)
        if (tab) get().closeWorkspaceTab(tab.id)
        reportFailure(error, 'Failed to open worksheet')
      }
    },

    openGridInWorksheet: (payload) => {
      const { activeConnectionId, connections } = get()
      return openNew(
        payload.connectionId ?? activeConnectionId,
        (connectionId) => {
          const profile = connections.find(({ id }) => id === connectionId)
          const { catalog } = findSqlScope({ connectionId }, get())
          // The first name that is not null or undefined wins: the payload's, the profile's, the
          // catalog's database, then 'Database'.
          const name = payload.connectionName ?? profile?.name ?? catalog?.databaseName ?? 'Database'
          return useWorksheetStore.getState().createAndOpenFromGrid(payload, connectionId, name)
        },
        true,
      )
    },

    openBlankWorksheet: (name) => {
      const worksheetId = openNew(
        get().activeConnectionId,
        (connectionId) => useWorksheetStore.getState().createAndOpenBlank(connectionId, name),
        false,
      )
      // The checklist step counts only when a worksheet was really created; openNew returns null
      // otherwise.
      if (worksheetId) {
        useOnboardingStore.getState().completeChecklistStep('open_worksheet_or_insight')
      }
      return worksheetId
    },

    syncWorksheetWorkspaceTab: (worksheetId, patch) => {
      const workspaceTabs = labelTabs(get().workspaceTabs, (tab) => showsWorksheet(tab, worksheetId), patch)
      // Relies on labelTabs returning the same array when nothing changed, which spares
      // subscribers an update.
      if (workspaceTabs !== get().workspaceTabs) set({ workspaceTabs })
    },

    renameSavedWorksheet: (worksheetId, requested) =>
      attempt('Failed to rename worksheet', async () => {
        // A blank name is ignored without a message.
        if (!requested.trim()) return
        // First where it is open: a save meanwhile would bring the old name back.
        await useWorksheetStore.getState().renameWorkbook(worksheetId, requested)
        const renamed = await inWorksheetTurn(worksheetId, () =>
          workbench.worksheets.rename(worksheetId, requested.trim()),
        )
        if (!renamed) return
        // The tab and the toast take the name that the back end returned, which need not equal the
        // requested one.
        const { name } = renamed
        get().syncWorksheetWorkspaceTab(worksheetId, { title: name })
        await get().loadSavedWorksheets()
        showToast(`Renamed to "${name}"`, 'success')
      }),

    duplicateSavedWorksheet: (worksheetId) =>
      attempt('Failed to duplicate worksheet', async () => {
        const copy = await inWorksheetTurn(worksheetId, () => workbench.worksheets.duplicate(worksheetId))
        if (!copy) return
        await get().loadSavedWorksheets()
        showToast(`Duplicated "${copy.name}"`, 'success')
      }),

    deleteSavedWorksheet: (worksheetId, isDraft = false) =>
      attempt('Failed to delete worksheet', async () => {
        // Read before the wait, so the library entries are removed for the connection on which the
        // deletion was asked.
        const { activeConnectionId } = get()
        const library = useLibraryStore.getState()
        await inWorksheetTurn(worksheetId, () =>
          workbench.worksheets.delete(worksheetId, isDraft || undefined),
        )
        library.removeMruItem(activeConnectionId, 'worksheets', worksheetId)
        library.removeFavorite(activeConnectionId, { kind: 'worksheet', id: worksheetId })
        const tab = findTab(worksheetId)
        // Goes straight to closeTabs, so a pin does not keep the tab. A workbook that is open
        // without a tab is closed in the worksheet store instead.
        if (tab) closeTabs([tab], set, get)
        else await useWorksheetStore.getState().closeWorkbook(worksheetId)
        const isOther = ({ id }: WorksheetSummary) => id !== worksheetId
        // Filters the lists as they are now, after the waits, and touches only the one that the
        // worksheet belongs to.
        set(({ savedWorksheets, worksheetDrafts }) =>
          isDraft
            ? { worksheetDrafts: worksheetDrafts.filter(isOther) }
            : { savedWorksheets: savedWorksheets.filter(isOther) },
        )
        showToast('Worksheet deleted')
      }),
  }
}

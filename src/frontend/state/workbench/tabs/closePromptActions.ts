/*
 * Carries out the answer to the prompt about unsaved work: keep the tabs, discard the work, or
 * save it first. A prompt may come from closing tabs or from another change that waits for
 * onAnswer, and the answer goes to whichever raised it. Saving runs through the tabs one after
 * another and stops at the first failure. Tables aren't saved here; the user is led to one of them
 * to finish the work by hand.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import { holdsOnlyForms } from '@/frontend/state/workbench/tableGrid/gridSessions'
import type { TabActions } from '@/frontend/state/workbench/workbenchActions'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import { holdsUnsavedWork } from './collectDirtyTabs'
import type { DirtyTabEntry } from './tabClosePrompt'
import type { TableTab } from './workspaceTab'

type ClosePromptActions = Pick<
  TabActions,
  'dismissPendingTabClose' | 'confirmDiscardAndCloseTabs' | 'confirmSaveAndCloseTabs'
>

/** The three answers to the question about unsaved work. */
export const createClosePromptActions: ActionGroup<ClosePromptActions> = (set, get) => {
  // Clears the prompt before its answer is carried out, so that a new question raised by closing a
  // tab isn't wiped out.
  const takePrompt = () => {
    const { pendingTabClosePrompt } = get()
    set({ pendingTabClosePrompt: null })
    return pendingTabClosePrompt
  }

  /** Returns whether the work is saved. */
  const save = async (tab: Exclude<DirtyTabEntry, { kind: 'table' }>): Promise<boolean> => {
    switch (tab.kind) {
      case 'sql':
        return (await get().saveSqlTab(tab.sqlTabId)) !== null
      case 'wizard':
        return (await get().saveWizardQuery()) !== null
      case 'insight':
        // saveDraft takes no id, so the tab's insight has to be made the active one first.
        useInsightsStore.getState().activateSession(tab.insightTabId)
        return (await useInsightsStore.getState().saveDraft()) !== null
      case 'worksheet': {
        const saved = await useWorksheetStore.getState().saveWorkbook(tab.worksheetId)
        await get().loadSavedWorksheets()
        return saved !== null
      }
    }
  }

  // Turns both kinds of failure, a null result and a thrown error, into a message and false, so
  // the caller has one thing to check.
  const saveOrReport = async (tab: Exclude<DirtyTabEntry, { kind: 'table' }>): Promise<boolean> => {
    const failure = `Could not save "${tab.title}"`
    try {
      if (await save(tab)) return true
      showToast(failure, 'error')
    } catch (error) {
      reportFailure(error, failure)
    }
    return false
  }

  return {
    dismissPendingTabClose: () => takePrompt()?.change?.onAnswer(false),

    confirmDiscardAndCloseTabs: () => {
      const prompt = takePrompt()
      if (prompt?.change) prompt.change.onAnswer(true)
      else for (const tabId of prompt?.tabIds ?? []) get().closeWorkspaceTab(tabId, { force: true })
    },

    confirmSaveAndCloseTabs: async () => {
      // The prompt is read but left in place while saving runs, because the check in the loop
      // compares against it to notice that it was replaced.
      const prompt = get().pendingTabClosePrompt
      if (!prompt) return
      const toReview: TableTab[] = []
      for (const tabId of prompt.tabIds) {
        // As it is now: a first save has given an insight another key.
        const tab = get().workspaceTabs.find(({ id }) => id === tabId)
        // A tab that has since closed, or holds no unsaved work, needs no saving.
        if (!tab || !holdsUnsavedWork(tab, get())) continue
        if (tab.kind === 'table') toReview.push(tab)
        else if (!(await saveOrReport(tab))) return
        // Another question, or another connection, has called this one off.
        if (get().pendingTabClosePrompt !== prompt) return
      }
      // Reached when no save has failed. After a failure the prompt stays up, and the tabs saved
      // before it remain saved.
      takePrompt()
      // The waiting change goes ahead only if no table is left to review.
      if (prompt.change) prompt.change.onAnswer(toReview.length === 0)
      else {
        // What was changed while it was saved is asked about again.
        const closing = prompt.tabIds.filter((tabId) => !toReview.some(({ id }) => id === tabId))
        // Closed without force. If the prompt covers a query, a table with staged edits and a
        // worksheet, the query and the worksheet close and the table stays.
        for (const tabId of closing) get().closeWorkspaceTab(tabId)
      }
      // With several tables to review, the last one comes to the front and the others stay open.
      const last = toReview.at(-1)
      if (!last) return
      get().activateWorkspaceTab(last.id)
      // Unfinished forms are dealt with in the schema view, staged cell edits among the rows, so
      // the view and the advice depend on which the table holds.
      if (holdsOnlyForms(get(), last.tableFullName)) {
        get().setTableTabSubView(last.tableFullName, 'schema')
        showToast(
          useRoleStore.getState().capabilities.allowSchemaDdlTools
            ? 'Apply or cancel the change to the table, then close the tab.'
            : 'Switch to a role that can change tables to apply or cancel the change, then close the tab.',
        )
      } else showToast('Review and save your staged cell edits, then close the tab.')
    },
  }
}

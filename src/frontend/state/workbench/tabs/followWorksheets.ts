/*
 * Copies name, draft state and dirty mark of each open workbook to its tab whenever the worksheet
 * store changes. It then has the saved list read again if one of these worksheets was saved or
 * renamed.
 */
import type { StoreApi } from 'zustand'
import type { WorkbenchStore } from '@/frontend/state/workbench/actionGroup'
import { useWorksheetStore, type WorksheetState } from '@/frontend/worksheets/worksheetStore'

/** Whether the list of saved worksheets is out of date for this one. */
const wasSavedOrRenamed = (id: string, now: WorksheetState, previous: WorksheetState) => {
  const workbook = now.workbooks[id]
  const earlier = previous.workbooks[id]
  // A workbook that has only just been opened has no earlier state to compare, and a draft isn't
  // in the list yet.
  if (!workbook || !earlier || workbook.isDraft) return false
  const wasCleaned = previous.dirtyIds[id] === true && !now.dirtyIds[id]
  return earlier.isDraft || wasCleaned || earlier.name !== workbook.name
}

/** Worksheet tabs are named and marked like their workbooks. */
export const followWorksheets = (store: Pick<StoreApi<WorkbenchStore>, 'getState'>) =>
  useWorksheetStore.subscribe((worksheets, previous) => {
    const state = store.getState()
    const ids = state.workspaceTabs.flatMap((tab) => (tab.kind === 'worksheet' ? [tab.worksheetId] : []))
    for (const id of ids) {
      const workbook = worksheets.workbooks[id]
      // A tab whose workbook isn't loaded keeps its label.
      if (!workbook) continue
      const { name, isDraft } = workbook
      state.syncWorksheetWorkspaceTab(id, {
        title: name,
        isDraft,
        dirty: worksheets.dirtyIds[id] === true,
      })
    }
    // However many worksheets changed at once, the list is read a single time.
    if (ids.some((id) => wasSavedOrRenamed(id, worksheets, previous))) void state.loadSavedWorksheets()
  })

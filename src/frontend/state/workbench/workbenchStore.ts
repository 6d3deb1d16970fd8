import { create } from 'zustand'
import type { WorkbenchStore } from './actionGroup'
import { createConnectionActions } from './connectionActions'
import { createDialogActions } from './dialogActions'
import { followInsights } from './followInsights'
import { followWorksheets } from './followWorksheets'
import { createFrameActions } from './frameActions'
import { createHandOffActions } from './handOffActions'
import { INITIAL_STATE } from './initialState'
import { createPaneActions } from './paneActions'
import { createSampleActions } from './sampleActions'
import { createSavedQueryActions } from './savedQueryActions'
import { createSelectionActions } from './selectionActions'
import { createSqlActions } from './sqlActions'
import { createTabActions } from './tabActions'
import { createTableGridActions } from './tableGridActions'
import { createWizardActions } from './wizardActions'

/** What belongs to the window as a whole: the connection, the tabs, and what they show. */
export const useWorkbenchStore = create<WorkbenchStore>((set, get) => ({
  ...INITIAL_STATE,
  ...createFrameActions(set, get),
  ...createDialogActions(set, get),
  ...createPaneActions(set, get),
  ...createConnectionActions(set, get),
  ...createSampleActions(set, get),
  ...createSelectionActions(set, get),
  ...createTableGridActions(set, get),
  ...createTabActions(set, get),
  ...createSavedQueryActions(set, get),
  ...createSqlActions(set, get),
  ...createWizardActions(set, get),
  ...createHandOffActions(set, get),
}))

followInsights(useWorkbenchStore)
followWorksheets(useWorkbenchStore)

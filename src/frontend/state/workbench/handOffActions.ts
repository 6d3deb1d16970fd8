import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { HandOffActions } from './workbenchActions'

export const createHandOffActions: ActionGroup<HandOffActions> = () => ({
  openSavedInsightInTab: notBuilt('openSavedInsightInTab'),
  openInInsights: notBuilt('openInInsights'),
  loadSavedWorksheets: notBuilt('loadSavedWorksheets'),
  openWorksheetTab: notBuilt('openWorksheetTab'),
  openSavedWorksheet: notBuilt('openSavedWorksheet'),
  openGridInWorksheet: notBuilt('openGridInWorksheet'),
  openBlankWorksheet: notBuilt('openBlankWorksheet'),
  syncWorksheetWorkspaceTab: notBuilt('syncWorksheetWorkspaceTab'),
  renameSavedWorksheet: notBuilt('renameSavedWorksheet'),
  duplicateSavedWorksheet: notBuilt('duplicateSavedWorksheet'),
  deleteSavedWorksheet: notBuilt('deleteSavedWorksheet'),
})

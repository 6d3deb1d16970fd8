import type { ActionGroup } from './actionGroup'
import { createInsightHandOffs } from './insightHandOffs'
import type { HandOffActions } from './workbenchActions'
import { createWorksheetHandOffs } from './worksheetHandOffs'

/** From the rest of the workbench to insights and worksheets. */
export const createHandOffActions: ActionGroup<HandOffActions> = (set, get) => ({
  ...createInsightHandOffs(set, get),
  ...createWorksheetHandOffs(set, get),
})

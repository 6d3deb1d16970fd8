import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import type { HandOffActions } from '@/frontend/state/workbench/workbenchActions'
import { createInsightHandOffs } from './insightHandOffs'
import { createWorksheetHandOffs } from './worksheetHandOffs'

/** From the rest of the workbench to insights and worksheets. */
export const createHandOffActions: ActionGroup<HandOffActions> = (set, get) => ({
  ...createInsightHandOffs(set, get),
  ...createWorksheetHandOffs(set, get),
})

/*
 * Deletes a worksheet or an insight chosen in the explorer. Both ways wait for `mayDelete` first
 * and do nothing when it says no; the returned promise settles after the deletion, so a caller can
 * wait for it.
 */
import { deleteInsight } from '@/frontend/state/items/insightActions'
import { mayDelete } from '@/frontend/state/items/mayDelete'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

export const deleteExplorerWorksheet = async (worksheet: WorksheetSummary): Promise<void> => {
  if (await mayDelete({ kind: 'worksheet', worksheet })) {
    await useWorkbenchStore.getState().deleteSavedWorksheet(worksheet.id, worksheet.isDraft)
  }
}

export const deleteExplorerInsight = async (insight: InsightRecord): Promise<void> => {
  if (await mayDelete({ kind: 'insight', insight })) await deleteInsight(insight)
}

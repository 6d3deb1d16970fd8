import { workbench } from '@/frontend/shell/workbench'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'

/** Stops the load of a table's page in the back end; its reply is left out. */
export const cancelTablePreview = (set: SetWorkbench, get: GetWorkbench): void => {
  const { activeGridPreviewQueryId, activeGridPreviewConnectionId, activeConnectionId } = get()
  const connectionId = activeGridPreviewConnectionId ?? activeConnectionId
  if (activeGridPreviewQueryId && connectionId) {
    workbench.query.cancel(connectionId, activeGridPreviewQueryId).catch(() => {})
  }
  set({
    activeGridPreviewQueryId: null,
    activeGridPreviewConnectionId: null,
    gridPreviewRequestSeq: get().gridPreviewRequestSeq + 1,
  })
}

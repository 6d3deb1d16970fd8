import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'

/** Tells later whether the workspace still belongs to the connection that it belongs to now. */
export const watchConnection = (get: GetWorkbench): (() => boolean) => {
  const { connectionEpoch } = get()
  return () => get().connectionEpoch === connectionEpoch
}

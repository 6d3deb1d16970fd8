import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import type { PendingTabClosePrompt } from '@/frontend/state/workbench/sql/prompts'

/** Asks about unsaved work. What waited for the answer to an earlier question is called off. */
export const raiseTabClosePrompt = (
  prompt: PendingTabClosePrompt,
  set: SetWorkbench,
  get: GetWorkbench,
): void => {
  const earlier = get().pendingTabClosePrompt
  set({ pendingTabClosePrompt: prompt })
  earlier?.onAnswer?.(false)
}

import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import type { WorkspaceTab } from './workspaceTab'

/** A tab whose unsaved changes would be lost. */
export type DirtyTabEntry = Extract<
  WorkspaceTab,
  { kind: 'sql' | 'wizard' | 'insight' | 'table' | 'worksheet' }
>

/** A change of connection that waits for the answer. It closes the tabs itself, so the prompt must not. */
interface PendingChange {
  /** As "Opening Shop DB". */
  cause: string
  /** True once all is saved or given up, false when the user stays or goes to review a table. */
  onAnswer: (goesOn: boolean) => void
}

export interface PendingTabClosePrompt {
  /** All tabs about to close, unsaved or not, in the order of the strip. */
  tabIds: string[]
  dirtyTabs: DirtyTabEntry[]
  /** What closes them, if the user didn't ask for that. */
  change?: PendingChange
}

/** Asks about unsaved work. What waited for the answer to an earlier question is called off. */
export const raiseTabClosePrompt = (
  prompt: PendingTabClosePrompt,
  set: SetWorkbench,
  get: GetWorkbench,
): void => {
  const earlier = get().pendingTabClosePrompt
  set({ pendingTabClosePrompt: prompt })
  earlier?.change?.onAnswer(false)
}

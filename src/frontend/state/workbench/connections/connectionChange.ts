import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { type DirtyTabEntry, raiseTabClosePrompt } from '@/frontend/state/workbench/tabs/tabClosePrompt'
import { createLatestRequest } from '@/shared/latestRequest'
import { collectWorkLostWithConnection, workIn } from './workLostWithConnection'

/** Of several connections being opened, the one asked for last wins. Answers whether this still is the last. */
export const takeTurn = createLatestRequest().begin

/**
 * Answers whether the workspace may be left, and asks first where unsaved work would go with it. The `cause`, as
 * "Opening Shop DB", tells the user why tabs close that he didn't close. Opening a
 * connection takes a while, in which the user works on: asked again with the same `givenUp`, it speaks only of
 * what has come since.
 */
export const mayLeaveWorkspace = async (
  cause: string,
  set: SetWorkbench,
  get: GetWorkbench,
  givenUp = new Map<string, unknown>(),
): Promise<boolean> => {
  const isGivenUp = (tab: DirtyTabEntry) => givenUp.has(tab.id) && givenUp.get(tab.id) === workIn(tab, get())
  const dirtyTabs = collectWorkLostWithConnection(get()).filter((tab) => !isGivenUp(tab))
  if (dirtyTabs.length === 0) return true
  const tabIds = dirtyTabs.map(({ id }) => id)
  const goesOn = await new Promise<boolean>((onAnswer) =>
    raiseTabClosePrompt({ tabIds, dirtyTabs, change: { cause, onAnswer } }, set, get),
  )
  // What the user saved instead is clean by now.
  if (goesOn) for (const tab of collectWorkLostWithConnection(get())) givenUp.set(tab.id, workIn(tab, get()))
  return goesOn
}

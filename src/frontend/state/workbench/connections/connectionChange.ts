import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import { type DirtyTabEntry, raiseTabClosePrompt } from '@/frontend/state/workbench/tabs/tabClosePrompt'
import { createLatestRequest } from '@/shared/latestRequest'
import { collectWorkLostWithConnection, workIn } from './workLostWithConnection'

/** The last of several connections being opened wins. Returns a check whether this still is the last. */
export const takeTurn = createLatestRequest().begin

/**
 * Returns whether the workspace may be left, and asks first when unsaved work would be lost. The `cause`,
 * such as "Opening Shop DB", tells the user why tabs close.
 *
 * The user can go on working while a connection opens, so this is called again before the switch. With the
 * same `givenUp` it then asks only about newer work.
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
  // Work that the user chose to save is no longer in this list.
  if (goesOn) for (const tab of collectWorkLostWithConnection(get())) givenUp.set(tab.id, workIn(tab, get()))
  return goesOn
}

/**
 * Call this when the user asks for a connection, and use the returned function to show it. SQL texts outlive the one
 * before: if the user has turned to one by then, or types on, it stays in front.
 */
export const expectConnection = (get: GetWorkbench) => {
  const openLate = expectOpening()
  return (show: () => void) => (get().activeView === 'sql' ? openLate(show) : show())
}

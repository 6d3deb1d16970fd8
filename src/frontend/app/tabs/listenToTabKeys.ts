/*
 * Turns key presses into tab actions through one listener on the window. Each press is looked up
 * against the workbench store's state at that moment, and its default effect is stopped only if an
 * action is found. Whoever starts listening must keep the returned function and call it to stop.
 */
import { isEditableTarget } from '@/frontend/shell/isEditableTarget'
import { runDefaultNewTabAction } from '@/frontend/state/workbench/tabs/newTab'
import { OVERVIEW_TAB_ID } from '@/frontend/state/workbench/tabs/overviewTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { isModalOpen } from '@/frontend/ui/overlay/layers'

/** What the key does to the tabs, if it does anything. */
const actionOf = ({ key, ctrlKey, metaKey, altKey, shiftKey, target, repeat }: KeyboardEvent) => {
  if (altKey || !(ctrlKey || metaKey)) return
  const { catalog, activeView, activeTabId, closeWorkspaceTab, cycleWorkspaceTab } =
    useWorkbenchStore.getState()
  if (key === 'Tab' && !metaKey) return () => cycleWorkspaceTab(shiftKey ? -1 : 1)
  if (shiftKey || repeat) return
  const letter = key.toLowerCase()
  if (letter === 't' && !isEditableTarget(target)) return runDefaultNewTabAction
  // Closing needs a catalog, a view other than home and a tab other than the overview.
  if (letter === 'w' && catalog && activeView !== 'home' && activeTabId !== OVERVIEW_TAB_ID)
    return () => closeWorkspaceTab(activeTabId)
}

const onKeyDown = (event: KeyboardEvent) => {
  const act = isModalOpen() ? undefined : actionOf(event)
  if (!act) return
  event.preventDefault()
  act()
}

export const listenToTabKeys = () => {
  window.addEventListener('keydown', onKeyDown, { capture: true })
  return () => window.removeEventListener('keydown', onKeyDown, { capture: true })
}

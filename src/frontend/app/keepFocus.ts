import type { WorkbenchStore } from '@/frontend/state/workbench/actionGroup'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { GROUND_ID, isFocusFree, noteOpenedFrom } from '@/frontend/ui/freeFocus'
import { isModalOpen } from '@/frontend/ui/overlay/layers'

/** What closes when something is chosen in it. */
const LAYERS = 'dialog, [popover]'

const PRESSES = ['keydown', 'pointerdown']

const focusView = () => {
  const view = document.getElementById(GROUND_ID)
  if (!isModalOpen() && !view?.contains(document.activeElement)) view?.focus({ preventScroll: true })
}

/** Waits until closing layers have given the focus back and new views have taken it. */
const whenSettled = (act: () => void) => requestAnimationFrame(() => requestAnimationFrame(act))

/** Keys that choose something. An arrow only passes by, as in the strip of tabs. */
const isChoosing = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  key === 'Enter' || key === ' ' || ctrlKey || metaKey

/** Whether a tab or a view was chosen, be it the one in front: that makes the list of used tabs anew. */
const isChoice = (now: WorkbenchStore, before: WorkbenchStore) =>
  now.activeTabId !== before.activeTabId ||
  now.activeView !== before.activeView ||
  (now.tabMru !== before.tabMru && now.tabMru.length === before.tabMru.length)

/**
 * Keeps the focus where the user works. A view chosen by key, or from a menu or a dialog, gets the focus when it
 * opens. When a focused control disappears, its view takes the focus.
 */
export const keepFocus = () => {
  let isChosenByKey = false
  const onPress = (event: Event) => {
    isChosenByKey = event instanceof KeyboardEvent && isChoosing(event)
  }
  const stopFollowing = useWorkbenchStore.subscribe((now, before) => {
    if (!isChoice(now, before)) return
    const isChosen = isChosenByKey || Boolean(document.activeElement?.closest(LAYERS))
    noteOpenedFrom(null)
    whenSettled(() => {
      if (isChosen || isFocusFree()) focusView()
      noteOpenedFrom(document.activeElement)
    })
  })
  const onFocusOut = ({ target }: FocusEvent) =>
    whenSettled(() => {
      if (target instanceof Node && !target.isConnected && isFocusFree()) focusView()
    })
  document.addEventListener('focusout', onFocusOut)
  for (const type of PRESSES) window.addEventListener(type, onPress, true)
  return () => {
    stopFollowing()
    document.removeEventListener('focusout', onFocusOut)
    for (const type of PRESSES) window.removeEventListener(type, onPress, true)
  }
}

import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { GROUND_ID, isFocusFree } from '@/frontend/ui/freeFocus'
import { isModalOpen } from '@/frontend/ui/overlay/layers'

/** What closes when something is chosen in it. */
const LAYERS = 'dialog, [popover]'

const focusView = () => {
  const view = document.getElementById(GROUND_ID)
  if (!isModalOpen() && !view?.contains(document.activeElement)) view?.focus({ preventScroll: true })
}

/** Waits until closing layers have given the focus back and new views have taken it. */
const whenSettled = (act: () => void) => requestAnimationFrame(() => requestAnimationFrame(act))

/**
 * Keeps the focus where the user works. A view chosen from a menu, a list or a dialog gets the focus when it
 * opens. When a focused control disappears, its view takes the focus.
 */
export const keepFocus = () => {
  const stopFollowing = useWorkbenchStore.subscribe(({ activeTabId, activeView }, before) => {
    if (activeTabId === before.activeTabId && activeView === before.activeView) return
    const isChosenFromLayer = Boolean(document.activeElement?.closest(LAYERS))
    whenSettled(() => {
      if (isChosenFromLayer || isFocusFree()) focusView()
    })
  })
  const onFocusOut = ({ target }: FocusEvent) =>
    whenSettled(() => {
      if (target instanceof Node && !target.isConnected && isFocusFree()) focusView()
    })
  document.addEventListener('focusout', onFocusOut)
  return () => {
    stopFollowing()
    document.removeEventListener('focusout', onFocusOut)
  }
}

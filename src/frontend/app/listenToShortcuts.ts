import { useRoleStore } from '@/frontend/roles/roleStore'
import { isEditableTarget } from '@/frontend/shell/isEditableTarget'
import type { KeyPress } from '@/frontend/shell/menu/matchShortcut'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { isModalOpen } from '@/frontend/ui/overlay/layers'
import { toggleWallboard } from '@/frontend/wallboard/wallboardRun'
import { getVisibleModes } from '@/shared/roles/roleVisibility'

/** Shows the mode at this place of the role's order; "home" while there is nothing to explore. */
const modeAt = (digit: string) => {
  const { role, capabilities } = useRoleStore.getState()
  const mode = getVisibleModes(role, capabilities)['1234'.indexOf(digit)]
  if (!mode) return
  const { setActiveView, catalog, activeConnectionId } = useWorkbenchStore.getState()
  const isConnected = catalog !== null || activeConnectionId !== null
  return () => setActiveView(mode === 'explorer' && !isConnected ? 'home' : mode)
}

const toggleCommandPalette = () => {
  const { commandPaletteOpen, setCommandPaletteOpen } = useWorkbenchStore.getState()
  setCommandPaletteOpen(!commandPaletteOpen)
}

/** What a key press does in the whole window, if it does anything. Ctrl and Cmd are the same on every system. */
export const shortcutOf = (press: KeyPress, isTyping = false): (() => void) | undefined => {
  if (press.altKey || !(press.ctrlKey || press.metaKey)) return
  const { togglePresentMode, openSaveProjectModal, openOpenProjectModal } = useWorkbenchStore.getState()
  const letter = press.key.toLowerCase()
  const k = !isTyping && useRoleStore.getState().capabilities.showInsights ? toggleWallboard : undefined
  if (press.shiftKey) return { p: togglePresentMode, k, s: openSaveProjectModal }[letter]
  if (letter === 'k') return toggleCommandPalette
  return letter === 'o' ? () => openOpenProjectModal() : modeAt(letter)
}

const onKeyDown = (event: KeyboardEvent) => {
  // A key of the menu has been handled already.
  const act = event.defaultPrevented ? undefined : shortcutOf(event, isEditableTarget(event.target))
  if (!act) return
  event.preventDefault()
  const closesPalette = act === toggleCommandPalette && useWorkbenchStore.getState().commandPaletteOpen
  if (!event.repeat && (closesPalette || !isModalOpen())) act()
}

export const listenToShortcuts = () => {
  window.addEventListener('keydown', onKeyDown, { capture: true })
  return () => window.removeEventListener('keydown', onKeyDown, { capture: true })
}

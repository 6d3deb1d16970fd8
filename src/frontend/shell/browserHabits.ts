import { isMac } from '@/frontend/ui/shortcut'
import { isEditableTarget } from './isEditableTarget'
import { matchShortcut } from './menu/matchShortcut'
import { pressUndo } from './toasts'

/**
 * Open and close windows, go to another one, reload, save, search or print the page, move a cursor through it, show
 * the tools of developers or the browser's own tasks.
 */
const KEYS = [
  'CmdOrCtrl+N',
  'CmdOrCtrl+Shift+N',
  'CmdOrCtrl+T',
  'CmdOrCtrl+Shift+T',
  'CmdOrCtrl+O',
  'Ctrl+Tab',
  'Ctrl+Shift+Tab',
  ...Array.from('123456789', (digit) => `CmdOrCtrl+${digit}`),
  'CmdOrCtrl+W',
  'CmdOrCtrl+Shift+W',
  'Ctrl+F4',
  'F5',
  'Shift+F5',
  'CmdOrCtrl+F5',
  'CmdOrCtrl+R',
  'CmdOrCtrl+Shift+R',
  'CmdOrCtrl+S',
  'F3',
  'Shift+F3',
  'CmdOrCtrl+F',
  'CmdOrCtrl+G',
  'CmdOrCtrl+Shift+G',
  'CmdOrCtrl+P',
  'CmdOrCtrl+Shift+P',
  'F7',
  'CmdOrCtrl+Shift+I',
  'CmdOrCtrl+Shift+J',
  'CmdOrCtrl+Shift+C',
  'F12',
  'Shift+Escape',
]

/** In the capture phase, because dialogs keep their events to themselves. */
const refuseFile = (event: DragEvent) => {
  if (!event.dataTransfer?.types.includes('Files')) return
  event.preventDefault()
  event.dataTransfer.dropEffect = 'none'
}

const refuseKey = (event: KeyboardEvent) => {
  if (KEYS.some((key) => matchShortcut(event, key, isMac))) event.preventDefault()
}

/** What is typed in a field is taken back there. Elsewhere the key belongs to the message that offers to undo. */
const undoByKey = (event: KeyboardEvent) => {
  if (event.defaultPrevented || isEditableTarget(event.target)) return
  if (matchShortcut(event, 'CmdOrCtrl+Z', isMac) && pressUndo()) event.preventDefault()
}

/** The page has one history for all its fields. A step back in another one would change what nobody looks at. */
const refuseForeignHistory = (event: InputEvent) => {
  const isHistory = event.inputType === 'historyUndo' || event.inputType === 'historyRedo'
  if (isHistory && event.target !== document.activeElement) event.preventDefault()
}

/** The browser's own menu is of use where there is text to copy or to correct. */
const refuseMenu = (event: MouseEvent) => {
  if (!isEditableTarget(event.target) && getSelection()?.isCollapsed !== false) event.preventDefault()
}

/** Keeps the window from doing what browsers do and programs don't. What a view does with a key comes first. */
export const dropBrowserHabits = () => {
  // Dialogs and menus let no event out of the root; without a focus, keys are pressed outside it.
  for (const place of [document.getElementById('root'), document.body]) {
    place?.addEventListener('keydown', refuseKey)
    place?.addEventListener('keydown', undoByKey)
    place?.addEventListener('contextmenu', refuseMenu)
  }
  window.addEventListener('beforeinput', refuseForeignHistory, true)
  // A dropped file would take the place of the page. Views that take files say so in their own handlers.
  for (const type of ['dragover', 'drop'] as const) window.addEventListener(type, refuseFile, true)
}

import { isMac } from '@/frontend/ui/shortcut'
import { matchShortcut } from './menu/matchShortcut'

/** Close the window, reload, search or print the page, move a cursor through it, show the tools of developers. */
const KEYS = [
  'CmdOrCtrl+W',
  'CmdOrCtrl+Shift+W',
  'Ctrl+F4',
  'F5',
  'Shift+F5',
  'CmdOrCtrl+F5',
  'CmdOrCtrl+R',
  'CmdOrCtrl+Shift+R',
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
]

const isField = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'))

/** Keeps the window from doing what browsers do and programs don't. What a view does with a key comes first. */
export const dropBrowserHabits = () => {
  window.addEventListener('keydown', (event) => {
    if (KEYS.some((key) => matchShortcut(event, key, isMac))) event.preventDefault()
  })
  // The browser's own menu is of use where there is text to copy or to correct.
  window.addEventListener('contextmenu', (event) => {
    if (!isField(event.target) && getSelection()?.isCollapsed !== false) event.preventDefault()
  })
}

import { keysOf } from '@/frontend/ui/shortcut'

export type KeyPress = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey'>

/** What the keys of plus and minus type with Shift, or without. */
const SAME_KEYS: Record<string, string> = { '=': '+', _: '-' }

/** Whether a key press is the shortcut, written like "CmdOrCtrl+Shift+S". */
export const matchShortcut = (press: KeyPress, shortcut: string, isMac: boolean): boolean => {
  const keys = keysOf(shortcut).map((key) => (key === 'CmdOrCtrl' ? (isMac ? 'Cmd' : 'Ctrl') : key))
  const key = keys.at(-1) ?? ''
  const isPrinted = key.length === 1 && key.toLowerCase() === key.toUpperCase()
  return (
    (SAME_KEYS[press.key] ?? press.key).toLowerCase() === key.toLowerCase() &&
    press.ctrlKey === keys.includes('Ctrl') &&
    press.metaKey === keys.includes('Cmd') &&
    press.altKey === keys.includes('Alt') &&
    // Some keyboards need Shift to type a sign such as "+".
    (press.shiftKey === keys.includes('Shift') || isPrinted)
  )
}

/**
 * Splits a shortcut into keys and writes them in the platform's style: glyphs without separators
 * on a Mac, names joined by "+" elsewhere. Keys without an entry in the tables stay as they are.
 */
const macGlyphs: Record<string, string> = {
  Ctrl: '⌃',
  Alt: '⌥',
  Shift: '⇧',
  Cmd: '⌘',
  CmdOrCtrl: '⌘',
  Enter: '↵',
  Backspace: '⌫',
  Delete: '⌦',
  Escape: '⎋',
  Tab: '⇥',
}

const names: Record<string, string> = { CmdOrCtrl: 'Ctrl', Cmd: 'Win', Escape: 'Esc', Delete: 'Del' }

const arrows: Record<string, string> = { Up: '↑', Down: '↓', Left: '←', Right: '→' }

/** The plus key itself comes last: "CmdOrCtrl++". */
export const keysOf = (shortcut: string): string[] => shortcut.split(/\+(?!$)/)

/**
 * The `typeof` check lets the module load where there is no `navigator`.
 */
export const isMac = typeof navigator !== 'undefined' && navigator.platform.startsWith('Mac')

/** A shortcut such as "CmdOrCtrl+Shift+K" as the platform writes it: "⌘⇧K" or "Ctrl+Shift+K". */
export const shortcutText = (shortcut: string, onMac = isMac): string => {
  // Arrows are replaced first because both styles share them.
  const keys = keysOf(shortcut).map((key) => arrows[key] ?? key)
  if (!onMac) return keys.map((key) => names[key] ?? key).join('+')
  // Held keys follow this order however the shortcut lists them: "Shift+Alt+K" becomes "⌥⇧K".
  const order = ['Ctrl', 'Alt', 'Cmd', 'CmdOrCtrl', 'Shift']
  const held = keys.filter((key) => order.includes(key)).sort((a, b) => order.indexOf(a) - order.indexOf(b))
  const pressed = keys.filter((key) => !order.includes(key))
  return [...held, ...pressed].map((key) => macGlyphs[key] ?? key).join('')
}

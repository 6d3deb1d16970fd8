import type { KeyPress } from '@/frontend/shell/menu/matchShortcut'

/** "ctrl shift S": the keys that are held, then the one that is pressed. */
export const pressOf = (text: string): KeyPress => {
  const keys = text.split(' ')
  return {
    key: keys.at(-1) ?? '',
    ctrlKey: keys.includes('ctrl'),
    metaKey: keys.includes('cmd'),
    altKey: keys.includes('alt'),
    shiftKey: keys.includes('shift'),
  }
}

import type { MouseEvent } from 'react'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'

/** An open context menu. */
export interface ExplorerMenu {
  /** In CSS pixels of the window. */
  x: number
  y: number
  /** Opened from the keyboard: the first entry has the focus. */
  byKeyboard: boolean
  /** What the menu is about. */
  header: string
  items: MenuEntries
}

/** For `onContextMenu`: at the pointer, or below the row when the menu key was pressed. */
export const placeMenu = (event: MouseEvent<HTMLElement>): Pick<ExplorerMenu, 'x' | 'y' | 'byKeyboard'> => {
  event.preventDefault()
  event.stopPropagation()
  if (event.button !== -1) return { x: event.clientX, y: event.clientY, byKeyboard: false }
  const row = event.currentTarget.getBoundingClientRect()
  return { x: row.x + 24, y: row.bottom, byKeyboard: true }
}

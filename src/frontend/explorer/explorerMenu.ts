import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'

/** An open context menu. */
export interface ExplorerMenu {
  /** In CSS pixels of the window. */
  x: number
  y: number
  /** Opened with the menu key: the first entry has the focus. */
  byKeyboard: boolean
  /** What the menu is about. */
  header: string
  items: MenuEntries
}

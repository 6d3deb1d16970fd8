import type { MouseEvent } from 'react'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { useExplorerStore } from './explorerStore'

/** For `onContextMenu`: at the pointer, or below the row when the menu key was pressed. */
export const openExplorerMenu = (
  event: MouseEvent<HTMLElement>,
  header: string,
  items: MenuEntries,
): void => {
  event.preventDefault()
  event.stopPropagation()
  const byKeyboard = event.button === -1
  const row = event.currentTarget.getBoundingClientRect()
  const place = byKeyboard ? { x: row.x + 24, y: row.bottom } : { x: event.clientX, y: event.clientY }
  useExplorerStore.setState({ contextMenu: { ...place, byKeyboard, header, items } })
}

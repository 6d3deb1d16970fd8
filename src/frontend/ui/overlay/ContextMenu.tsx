import { type MouseEvent, useState } from 'react'
import { MenuList } from './MenuList'
import type { MenuEntries } from './menuEntry'
import type { Point } from './place'

interface ContextMenuProps {
  at: Point
  entries: MenuEntries
  /** The accessible name: what was clicked. */
  label?: string
  onClose: () => void
}

/** A menu at the pointer, open while it is mounted. `useContextMenu` keeps the state of one. */
export const ContextMenu = ({ at, entries, label = 'Context menu', onClose }: ContextMenuProps) => (
  <MenuList
    anchor={at}
    entries={entries}
    label={label}
    byKeyboard={false}
    // To the right, not below: where room is short it then moves up instead of over the pointer.
    side="right"
    gap={1}
    onClose={onClose}
    onDone={onClose}
  />
)

/**
 * One context menu for a whole list, tree or grid:
 * `onContextMenu={(event) => menu.open(event, entriesOf(row))}` on each row, `{menu.view}` once.
 */
export const useContextMenu = () => {
  const [menu, setMenu] = useState<{ at: Point; entries: MenuEntries } | null>(null)
  return {
    open: (event: MouseEvent, entries: MenuEntries) => {
      event.preventDefault()
      event.stopPropagation()
      setMenu({ at: { x: event.clientX, y: event.clientY }, entries })
    },
    view: menu && <ContextMenu {...menu} onClose={() => setMenu(null)} />,
  }
}

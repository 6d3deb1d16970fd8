/*
 * Draws the rows of a folder store as a listbox in which only the rows in view exist as elements.
 * The selection lives in the store: a press writes it there, and a layout effect then scrolls the
 * selected row into view. Row positions are computed from the fixed row height, so the list can
 * scroll to a row that isn't drawn yet.
 */
import { type RefObject, useLayoutEffect, useRef } from 'react'
import { useStore } from 'zustand'
import type { FolderEntry } from '@/bridge/shell'
import { useRowWindow } from '@/frontend/ui/useRowWindow'
import { FileRow, rowHeight } from './FileRow'
import type { FolderStore } from './folderStore'

interface FileListProps {
  ref: RefObject<HTMLDivElement | null>
  id: string
  folder: FolderStore
  autoFocus: boolean
  /** A press on a row. */
  onPick?: ((entry: FolderEntry) => void) | undefined
  /** A double click. */
  onOpen: (entry: FolderEntry) => void
}

/** Above the first row and below the last. */
const margin = 4

/**
 * The id of a row by its index in all rows, not among the drawn ones. The search field of
 * `FolderPane` builds the same id to point at the selected row.
 */
export const rowId = (listId: string, at: number) => `${listId}-${at}`

/** Thousands of rows, of which only those on the screen are drawn. `useFolderKeys` holds its keys. */
export const FileList = ({ ref, id, folder, autoFocus, onPick, onOpen }: FileListProps) => {
  const { rows, selected, select } = useStore(folder)
  const { shownRows } = useRowWindow(ref, { count: rows.length, rowHeight: () => rowHeight })
  const first = shownRows[0]?.index ?? 0
  const end = first + shownRows.length
  // -1 when nothing is selected or the selected entry isn't among the rows.
  const at = rows.findIndex((row) => row.path === selected)

  // The rows of the last run, compared by identity, tell a new set of rows from a mere move of the
  // selection.
  const lastRows = useRef(rows)
  // Runs before the browser paints, so the list isn't seen at the old position first.
  useLayoutEffect(() => {
    const list = ref.current
    const isOther = lastRows.current !== rows
    lastRows.current = rows
    // Without a selection there is nothing to follow, but new rows still start at the top, as -1
    // becomes 0 below.
    if (!list || (at < 0 && !isOther)) return
    const { scrollTop, clientHeight } = list
    // `top` is the furthest the list may be scrolled with the row still in view, `bottom` the
    // least. For row 20 in a list 300 high they are 560 and 560 + 28 + 8 - 300 = 296. From 0 a
    // moved selection scrolls to 296, just far enough; new rows scroll to 428, halfway.
    const top = Math.max(0, at) * rowHeight
    const bottom = top + rowHeight + 2 * margin - clientHeight
    if (top >= scrollTop && bottom <= scrollTop) return
    // In another folder or order the row is looked for, so it comes to the middle.
    list.scrollTop = isOther ? (top + bottom) / 2 : top < scrollTop ? top : bottom
  }, [ref, rows, at])

  // The active descendant is named only while its row is drawn, since otherwise the id would point
  // to no element.
  return (
    <div
      ref={ref}
      id={id}
      role="listbox"
      tabIndex={0}
      aria-label="Files"
      aria-activedescendant={at >= first && at < end ? rowId(id, at) : undefined}
      data-autofocus={autoFocus ? '' : undefined}
      className="group relative h-full overflow-y-auto overscroll-contain outline-none [scrollbar-gutter:stable]"
    >
      <div className="relative" style={{ height: rows.length * rowHeight, marginBlock: margin }}>
        {rows.slice(first, end).map((entry, offset) => (
          <FileRow
            key={entry.path}
            id={rowId(id, first + offset)}
            entry={entry}
            selected={entry.path === selected}
            aria-setsize={rows.length}
            aria-posinset={first + offset + 1}
            style={{ top: (first + offset) * rowHeight }}
            onMouseDown={({ button }) => {
              // Other buttons neither select nor pick.
              if (button !== 0) return
              select(entry.path)
              onPick?.(entry)
            }}
            onDoubleClick={() => onOpen(entry)}
          />
        ))}
      </div>
    </div>
  )
}

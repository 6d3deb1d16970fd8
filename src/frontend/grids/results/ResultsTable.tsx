/*
 * Shows the displayed rows and handles keys, clicks, copying and the context menu around one
 * active cell. The active cell is kept in the grid's state as a loaded row and a column name, so
 * it stays on its data through a sort, and its place on screen is worked out anew at each render.
 * Events go the other way: a place becomes a cell through cellAt, and activate stores it. Focus
 * stays with the grid body, which is told the id of the active cell.
 */
import { Copy } from 'lucide-react'
import {
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { hoverTitle } from '@/frontend/common/grid/hoverTitle'
import { type CellPlace, cellAfterKey } from '@/frontend/grids/body/cellAfterKey'
import { cellUnder } from '@/frontend/grids/body/cellUnder'
import { GridBody, type GridBodyHandle } from '@/frontend/grids/body/GridBody'
import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import { displayedPosition, type LoadedIndex } from '@/frontend/grids/body/rowPlaces'
import { ContextMenu } from '@/frontend/ui/overlay/ContextMenu'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { Point } from '@/frontend/ui/overlay/place'
import { shortcutText } from '@/frontend/ui/shortcut'
import { HEAD_ROW_HEIGHT, ResultsHead } from './ResultsHead'
import { ResultsRow, ROW_HEIGHT } from './ResultsRow'
import { copiedText } from './rowText'
import { SelectableText } from './SelectableText'
import type { ResultsGridState } from './useResultsGrid'

interface ResultsTableProps {
  grid: ResultsGridState
  copy: (text: string, label: string) => void
  menuOf: (row: LoadedIndex, column: GridColumn) => MenuEntries
  /** In place of rows. */
  empty: ReactNode
}

export const ResultsTable = ({ grid, copy, menuOf, empty }: ResultsTableProps) => {
  const { rows, places, placedColumns: columns, active, setActive } = grid
  const body = useRef<GridBodyHandle>(null)
  // Ties three things together: the id on the active cell, the one given to the grid body, and the
  // lookup that places a menu opened by key.
  const cellId = useId()
  // biome-ignore lint/correctness/useExhaustiveDependencies: another sort or filter begins at its top
  useLayoutEffect(() => body.current?.reveal(displayedPosition(0)), [places])
  const [menu, setMenu] = useState<{ at: Point; entries: MenuEntries }>()

  const activePosition = active && places.positionOf(active.row)
  // Is -1 when no cell is active or the column of the active one is hidden.
  const activeIndex = columns.findIndex(({ column }) => column.name === active?.columnName)
  // Needs both row and column on display. If a filter hides the row or the column is hidden, there
  // is no active place although the active cell is still stored.
  const activePlace: CellPlace | undefined =
    activePosition !== undefined && activeIndex >= 0
      ? { position: activePosition, columnIndex: activeIndex }
      : undefined
  const focus = () => body.current?.focus()

  const cellAt = ({ position, columnIndex }: CellPlace) => {
    // Turns the displayed position into a loaded index, which rows and menuOf take. If the third
    // displayed row was loaded as number 40, position 2 gives 40.
    const index = places.loadedIndexAt(position)
    const column = columns[columnIndex]?.column
    // Compares with undefined because index 0 is a real row.
    const row = index !== undefined && rows[index]
    return row && column ? { index, column, text: copiedText(column.read(row), column.dataType) } : undefined
  }

  // Stores a cell as the active one; a place without a row or column changes nothing. Selecting is
  // off unless asked for, so moving on ends it.
  const activate = (place: CellPlace, isSelecting = false) => {
    const cell = cellAt(place)
    if (cell) setActive({ row: cell.index, columnName: cell.column.name, isSelecting })
  }

  const copyActive = () => {
    const cell = activePlace && cellAt(activePlace)
    if (cell) copy(cell.text, 'Copied cell')
  }

  // Also leaves the keys alone while the stored active cell is out of display, as there is no
  // place to move from.
  const handleGridKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    // The head and the boxes in it have keys of their own.
    if (event.target !== event.currentTarget || event.altKey || (active && !activePlace)) return
    const jump = event.ctrlKey || event.metaKey
    const inView = body.current?.inView()
    if (!activePlace) {
      // The first arrow goes into the grid.
      if (!event.key.startsWith('Arrow') || !inView) return
      event.preventDefault()
      // The first press only activates the cell the body reports as in view; it does not move from
      // it.
      return activate(inView)
    }
    if (jump && event.key.toLowerCase() === 'c') {
      // With text selected on the page, the browser's own copy goes ahead.
      if (getSelection()?.toString()) return
      event.preventDefault()
      return copyActive()
    }
    if (event.key === 'Escape') return setActive(undefined)
    if (event.key === 'Enter') {
      event.preventDefault()
      // Starts selecting text within the active cell, as a double-click does.
      return activate(activePlace, true)
    }
    // Gets the bounds and the page size in rows, so the next place follows from the present one.
    // Without a view to measure, a page is one row.
    const next = cellAfterKey({ key: event.key, jump }, activePlace, {
      rows: places.count,
      columns: columns.length,
      rowsOnPage: inView?.rowCount ?? 1,
    })
    // Keys that lead nowhere keep their default action, as it is prevented only below.
    if (!next) return
    event.preventDefault()
    activate(next)
    // The new cell may lie outside the scrolled area, so it is brought into view by row and
    // column.
    body.current?.reveal(next.position, next.columnIndex)
  }

  const openMenu = (event: MouseEvent<HTMLElement>) => {
    const place = cellUnder(event.target)
    // The menu key opens it on the active cell.
    const target = event.target === event.currentTarget ? activePlace : place
    const cell = target && cellAt(target)
    // Away from a cell the browser's own menu is left to open.
    if (!target || !cell) return
    event.preventDefault()
    // Measured before the state changes, so this is the active cell as it stands on screen.
    const box = document.getElementById(cellId)?.getBoundingClientRect()
    activate(target)
    // A menu opened on a cell goes to the pointer. One opened by key goes to the lower left corner
    // of the active cell, or to the event's point if that cell is not drawn.
    setMenu({
      at: place || !box ? { x: event.clientX, y: event.clientY } : { x: box.left, y: box.bottom },
      entries: menuOf(cell.index, cell.column),
    })
  }

  const activeCell = activePlace && cellAt(activePlace)
  // The selectable text and the copy button take turns: while text is being selected the button is
  // gone. Ending the selection keeps the cell active.
  const activeView = activeCell && {
    id: cellId,
    columnName: activeCell.column.name,
    selectable: active?.isSelecting && (
      <SelectableText
        text={activeCell.text}
        onEnd={() => setActive({ ...active, isSelecting: false })}
        onLeave={focus}
      />
    ),
    copyButton: !active?.isSelecting && (
      <button
        type="button"
        tabIndex={-1}
        title={`Copy cell value (${shortcutText('CmdOrCtrl+C')})`}
        aria-label="Copy cell value"
        onMouseDown={(event) => event.preventDefault()}
        onClick={copyActive}
        className="absolute inset-y-1 right-1 grid w-5.5 place-items-center rounded-sm bg-accent text-accent-fg"
      >
        <Copy className="size-3" />
      </button>
    ),
  }

  return (
    <>
      <GridBody
        ref={body}
        aria-label="Query results"
        active={activePlace && { ...activePlace, id: cellId }}
        columns={columns}
        rowCount={places.count}
        rowHeight={ROW_HEIGHT}
        headHeight={grid.view.showColumnFilters ? 2 * HEAD_ROW_HEIGHT : HEAD_ROW_HEIGHT}
        head={(shownColumns) => <ResultsHead grid={grid} columns={shownColumns} />}
        row={(position, top, shownColumns) => {
          // The body counts in displayed positions, so each is turned into a loaded index before
          // the row is read.
          const index = places.loadedIndexAt(position)
          const row = index !== undefined && rows[index]
          return (
            row && (
              <ResultsRow
                position={position}
                top={top}
                row={row}
                columns={shownColumns}
                active={position === activePosition ? activeView : undefined}
              />
            )
          )
        }}
        onKeyDown={handleGridKeyDown}
        onClick={(event) => {
          // Clicks outside the cells, such as on the head, change nothing.
          const place = cellUnder(event.target)
          if (!place) return
          activate(place)
          focus()
        }}
        onDoubleClick={(event) => {
          // The clicks of a double-click have already activated the cell without selecting; this
          // turns selecting on.
          const place = cellUnder(event.target)
          if (place) activate(place, true)
        }}
        onContextMenu={openMenu}
        {...hoverTitle(({ target }) => {
          // The hover title is the text that a copy would give.
          const place = cellUnder(target)
          return place && cellAt(place)?.text
        })}
        className="flex-1"
      >
        {places.count === 0 && empty}
      </GridBody>
      {menu && <ContextMenu {...menu} onClose={() => setMenu(undefined)} />}
    </>
  )
}

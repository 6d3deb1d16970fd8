import {
  type KeyboardEvent,
  type MouseEvent,
  useEffect,
  useId,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { GridPart } from '@/frontend/common/grid/GridPart'
import { placeColumns } from '@/frontend/common/grid/placedColumns'
import { type CellPlace, cellAfterKey } from '@/frontend/grids/body/cellAfterKey'
import { cellUnder, rowUnder } from '@/frontend/grids/body/cellUnder'
import { GridBody, type GridBodyHandle, type OverlayFrame } from '@/frontend/grids/body/GridBody'
import { describeColumns, type GridColumn } from '@/frontend/grids/body/gridColumn'
import { type DisplayedPosition, displayedPosition } from '@/frontend/grids/body/rowPlaces'
import { prefersDescending, toggleTableSortSpec } from '@/frontend/grids/tableSorts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { isFocusFree } from '@/frontend/ui/freeFocus'
import { ContextMenu } from '@/frontend/ui/overlay/ContextMenu'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { Point } from '@/frontend/ui/overlay/place'
import { groupBy } from '@/shared/groupBy'
import { CellEditor } from './edits/CellEditor'
import { DraftCellEditor } from './edits/DraftCellEditor'
import { NewRowStrip } from './edits/NewRowStrip'
import type { TableEditing } from './edits/useTableEditing'
import { pageRange } from './pageRange'
import { handleCopyCellValue, rowMenu } from './rowMenu'
import { TABLE_HEAD_HEIGHT, TableHead } from './TableHead'
import { TABLE_ROW_HEIGHT, TableRow } from './TableRow'
import type { TablePage } from './useTablePage'
import { useTableWidths } from './useTableWidths'

/** Wide enough for the number of the page's last row. */
const gutterWidthFor = (lastNumber: number) => Math.max(36, String(lastNumber).length * 6 + 12)

interface TableRowsProps {
  page: TablePage
  editing: TableEditing
  selected: CellPlace | undefined
  onSelect: (place: CellPlace) => void
}

/** Made anew for each table. */
export const TableRows = ({ page, editing, selected, onSelect }: TableRowsProps) => {
  const { table, rows, places, sortBy } = page
  const { editMode, editor, cellEdits } = editing
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const setGridSort = useWorkbenchStore((state) => state.setGridSort)
  const body = useRef<GridBodyHandle>(null)
  const focus = () => body.current?.focus()
  const [menu, setMenu] = useState<{ at: Point; entries: MenuEntries }>()
  const activeId = useId()
  const active = useMemo(() => selected && { id: activeId, ...selected }, [activeId, selected])

  const { first, last } = pageRange({ ...page, loaded: rows.length })
  const gutterWidth = editMode ? gutterWidthFor(last) : 0
  const sizing = useTableWidths(page.columns, rows, connectionId, table?.fullName)
  const { widths } = sizing
  const columns = useMemo(() => {
    const described = describeColumns(page.columns, rows, { hasStatusPills: true })
    return placeColumns(described, ({ name }) => widths.get(name) ?? 135).map((place) => ({
      ...place,
      left: place.left + gutterWidth,
    }))
  }, [page.columns, rows, widths, gutterWidth])
  const editsByRow = useMemo(() => groupBy(cellEdits, ({ rowIndex }) => rowIndex), [cellEdits])

  const newRowPosition = displayedPosition(places.count)
  const editorPosition = editor?.kind === 'cell' ? places.positionOf(editor.rowIndex) : newRowPosition
  const editorColumn = columns.find(({ column }) => column.name === editor?.column?.name)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another page or filter begins at its top
  useLayoutEffect(() => body.current?.reveal(displayedPosition(0)), [page.page, page.filter])

  // biome-ignore lint/correctness/useExhaustiveDependencies: a cell comes into view as it opens
  useLayoutEffect(() => {
    if (!editor || editorPosition === undefined) return
    const reveal = () => body.current?.reveal(editorPosition, editorColumn?.index)
    reveal()
    // A bar may open with the editor and take room from the rows. Their new height is known two frames later.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(reveal)
    })
    return () => cancelAnimationFrame(frame)
  }, [editor, editorPosition === undefined])

  // biome-ignore lint/correctness/useExhaustiveDependencies: an inserted row pushes the next one down
  useLayoutEffect(() => {
    if (editing.insertedRow && editor?.kind === 'draft') body.current?.reveal(newRowPosition)
  }, [editing.insertedRow])

  // When a bar or an editor closes, or a page loads, the focus would be lost.
  const hasBar = cellEdits.length > 0 || editing.hasDraft
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these takes controls away
  useEffect(() => {
    if (isFocusFree()) body.current?.focus()
  }, [hasBar, editor, page.loading])

  const rowAt = (position: DisplayedPosition) => {
    const index = places.loadedIndexAt(position)
    const row = index === undefined ? undefined : rows[index]
    return row && index !== undefined ? { index, row } : undefined
  }

  const openCell = ({ position, columnIndex }: CellPlace) => {
    const column = page.columns[columnIndex]
    const found = rowAt(position)
    if (found && column) editing.startEditingCell(found.index, column)
    else if (position === newRowPosition && column?.isEditableInNewRow) editing.focusNewRowColumn(column)
  }

  const onClick = ({ target, detail }: MouseEvent) => {
    const position = rowUnder(target)
    // The first click may have brought a bar that moved the rows under the pointer.
    if (position === undefined || (detail > 1 && editMode)) return
    const cell = cellUnder(target)
    focus()
    if (rowAt(position)) onSelect(cell ?? { position, columnIndex: 0 })
    if (cell && (editMode || detail > 1)) openCell(cell)
  }

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const inView = body.current?.inView()
    const { key } = event
    if (event.target !== event.currentTarget || event.altKey || !inView) return
    const jump = event.ctrlKey || event.metaKey
    const found = selected && rowAt(selected.position)
    const column = selected && page.columns[selected.columnIndex]
    if (found && column && (key === 'Enter' || key === 'F2')) editing.startEditingCell(found.index, column)
    else if (found && column && jump && key.toLowerCase() === 'c') handleCopyCellValue(found.row, column)
    else {
      const extent = { rows: places.count, columns: columns.length, rowsOnPage: inView.rowCount }
      // The first arrow goes into the grid.
      const next = found ? cellAfterKey({ key, jump }, selected, extent) : key.startsWith('Arrow') && inView
      if (!next || !rowAt(next.position)) return
      onSelect(next)
      body.current?.reveal(next.position, next.columnIndex)
    }
    event.preventDefault()
  }

  const openRowContextMenu = (event: MouseEvent) => {
    // The menu key opens it on the selected cell.
    const isByKey = event.target === event.currentTarget
    const cell = isByKey ? selected : cellUnder(event.target)
    const position = cell?.position ?? rowUnder(event.target)
    const found = position !== undefined && rowAt(position)
    if (!found) return
    event.preventDefault()
    const box = isByKey ? document.getElementById(activeId)?.getBoundingClientRect() : undefined
    const column = cell && page.columns[cell.columnIndex]
    focus()
    onSelect(cell ?? { position, columnIndex: 0 })
    setMenu({
      at: box ? { x: box.left, y: box.bottom } : { x: event.clientX, y: event.clientY },
      entries: rowMenu({ row: found.row, number: first + position, column }, page, editing),
    })
  }

  const handleToggleColumnSort = (column: GridColumn, multi: boolean) => {
    // An open cell is staged first.
    if (editor) focus()
    const preferDescFirst = prefersDescending(column.name, column.dataType, column.isPrimaryKey === true)
    void setGridSort(toggleTableSortSpec(sortBy, column.name, { preferDescFirst, multi }))
  }

  const drawEditor = ({ topOf, bottom, right }: OverlayFrame) => {
    if (!editor || !editorColumn || editorPosition === undefined) return null
    const { column, left, width } = editorColumn
    const place = { top: topOf(editorPosition), left, width, height: TABLE_ROW_HEIGHT, bottom, right }
    return (
      <GridPart role="row">
        <GridPart role="gridcell">
          {editor.kind === 'cell' ? (
            <CellEditor
              key={`${editor.rowIndex} ${column.name}`}
              cell={editor}
              place={place}
              onCommit={(edit, autoSave) => editing.commitActiveCell(editor, edit, autoSave)}
              onClose={editing.closeEditor}
              onLeave={focus}
            />
          ) : (
            <DraftCellEditor
              key={column.name}
              column={column}
              place={place}
              editing={editing}
              onLeave={focus}
            />
          )}
        </GridPart>
      </GridPart>
    )
  }

  return (
    <>
      <GridBody
        ref={body}
        aria-label="Table rows"
        active={editor ? undefined : active}
        columns={columns}
        rowCount={places.count + Number(editMode)}
        rowHeight={TABLE_ROW_HEIGHT}
        headHeight={TABLE_HEAD_HEIGHT}
        head={(shownColumns) => (
          <TableHead
            columns={shownColumns}
            gutterWidth={gutterWidth}
            sortBy={sortBy}
            onToggleSort={handleToggleColumnSort}
            sizing={sizing}
          />
        )}
        row={(position, top, shownColumns) => {
          const place = { position, top, columns: shownColumns, gutterWidth }
          const found = rowAt(position)
          return found ? (
            <TableRow
              {...place}
              row={found.row}
              number={first + position}
              edits={editsByRow.get(found.index)}
              isNew={found.row === editing.insertedRow}
              canEdit={editing.canEdit}
              active={position === active?.position ? active : undefined}
            />
          ) : (
            <NewRowStrip {...place} />
          )
        }}
        overlay={drawEditor}
        // The editor stays open until the click. Closing it on the press would open a bar and move the rows.
        onMouseDown={(event) => editor && rowUnder(event.target) !== undefined && event.preventDefault()}
        onClick={onClick}
        onKeyDown={onKeyDown}
        onContextMenu={openRowContextMenu}
        onWheel={() => setMenu(undefined)}
        className={cx('flex-1', page.loading && 'invisible')}
      >
        {places.count === 0 && !editMode && !page.loading && (
          <p className="p-6 text-center text-secondary">
            {rows.length > 0 ? 'No loaded rows match your active filters.' : 'No rows yet'}
          </p>
        )}
      </GridBody>
      {menu && <ContextMenu {...menu} onClose={() => setMenu(undefined)} />}
    </>
  )
}

import { type KeyboardEvent, useId, useLayoutEffect, useMemo, useRef } from 'react'
import { placeColumns } from '@/frontend/common/grid/placedColumns'
import { cellAfterKey } from '@/frontend/grids/body/cellAfterKey'
import { cellUnder } from '@/frontend/grids/body/cellUnder'
import { GridBody, type GridBodyHandle } from '@/frontend/grids/body/GridBody'
import { describeColumns, type GridColumn } from '@/frontend/grids/body/gridColumn'
import { type DisplayedPosition, displayedPosition } from '@/frontend/grids/body/rowPlaces'
import { prefersDescending, toggleTableSortSpec } from '@/frontend/grids/tableSorts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { TABLE_HEAD_HEIGHT, TableHead } from './TableHead'
import { TABLE_ROW_HEIGHT, TableRow } from './TableRow'
import type { TablePage } from './useTablePage'
import { useTableWidths } from './useTableWidths'

interface TableRowsProps {
  page: TablePage
  selected: DisplayedPosition | undefined
  onSelect: (position: DisplayedPosition) => void
}

/** Made anew for each table. */
export const TableRows = ({ page, selected, onSelect }: TableRowsProps) => {
  const { table, rows, places } = page
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const sortBy = useWorkbenchStore((state) => state.gridSort)
  const setGridSort = useWorkbenchStore((state) => state.setGridSort)
  const body = useRef<GridBodyHandle>(null)
  const selectedId = useId()
  const { widths, resize, save, autoFit } = useTableWidths(page.columns, rows, connectionId, table?.fullName)
  const columns = useMemo(
    () => describeColumns(page.columns, rows, { hasStatusPills: true }),
    [page.columns, rows],
  )
  const placedColumns = useMemo(
    () => placeColumns(columns, ({ name }) => widths.get(name) ?? 135),
    [columns, widths],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: another page or filter begins at its top
  useLayoutEffect(() => body.current?.reveal(displayedPosition(0)), [page.page, page.filter])

  const moveSelection = (event: KeyboardEvent<HTMLElement>) => {
    const inView = body.current?.inView()
    const { key } = event
    if (event.target !== event.currentTarget || !inView) return
    const next =
      selected === undefined
        ? key.startsWith('Arrow') && inView
        : cellAfterKey(
            { key, jump: key === 'Home' || key === 'End' },
            { position: selected, columnIndex: 0 },
            {
              rows: places.count,
              columns: 1,
              rowsOnPage: inView.rowCount,
            },
          )
    if (!next || next.position === selected) return
    event.preventDefault()
    onSelect(next.position)
    body.current?.reveal(next.position)
  }

  const handleToggleColumnSort = (column: GridColumn, multi: boolean) => {
    const preferDescFirst = prefersDescending(column.name, column.dataType, column.isPrimaryKey === true)
    void setGridSort(toggleTableSortSpec(sortBy, column.name, { preferDescFirst, multi }))
  }

  return (
    <GridBody
      ref={body}
      aria-label="Table rows"
      aria-activedescendant={selected === undefined ? undefined : selectedId}
      columns={placedColumns}
      rowCount={places.count}
      rowHeight={TABLE_ROW_HEIGHT}
      headHeight={TABLE_HEAD_HEIGHT}
      head={(shownColumns) => (
        <TableHead
          columns={shownColumns}
          sortBy={sortBy}
          onToggleSort={handleToggleColumnSort}
          onResize={resize}
          onRelease={save}
          onAutoFit={autoFit}
        />
      )}
      row={(position, top, shownColumns) => {
        const index = places.loadedIndexAt(position)
        const row = index !== undefined && rows[index]
        return (
          row && (
            <TableRow
              position={position}
              top={top}
              row={row}
              columns={shownColumns}
              selectedId={position === selected ? selectedId : undefined}
            />
          )
        )
      }}
      onClick={(event) => {
        const place = cellUnder(event.target)
        if (place) onSelect(place.position)
      }}
      onKeyDown={moveSelection}
      className={cx('flex-1', page.loading && 'invisible')}
    />
  )
}

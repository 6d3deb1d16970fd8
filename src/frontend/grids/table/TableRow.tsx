import { memo } from 'react'
import type { PlacedColumn } from '@/frontend/common/grid/placedColumns'
import { GridCell } from '@/frontend/grids/body/GridCell'
import { GridRow } from '@/frontend/grids/body/GridRow'
import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import type { DisplayedPosition } from '@/frontend/grids/body/rowPlaces'
import type { RowValues } from '@/shared/data/cellValue'

export const TABLE_ROW_HEIGHT = 36

interface TableRowProps {
  position: DisplayedPosition
  top: number
  row: RowValues
  columns: PlacedColumn<GridColumn>[]
  /** Present on the selected row: the name by which the grid points to it. */
  selectedId: string | undefined
}

export const TableRow = memo(({ position, top, row, columns, selectedId }: TableRowProps) => (
  <GridRow
    id={selectedId}
    position={position}
    top={top}
    height={TABLE_ROW_HEIGHT}
    selected={selectedId !== undefined}
    className="leading-8.75"
  >
    {columns.map((place) => (
      <GridCell key={place.column.name} place={place} value={place.column.read(row)} />
    ))}
  </GridRow>
))

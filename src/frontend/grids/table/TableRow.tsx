import { memo } from 'react'
import { FIRST_ROW_NUMBER } from '@/frontend/grids/body/cellUnder'
import { GridCell } from '@/frontend/grids/body/GridCell'
import { GridPart } from '@/frontend/grids/body/GridPart'
import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import type { PlacedColumn } from '@/frontend/grids/body/placedColumns'
import type { DisplayedPosition } from '@/frontend/grids/body/rowPlaces'
import { cx } from '@/frontend/ui/cx'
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
  <GridPart
    role="row"
    id={selectedId}
    aria-rowindex={position + FIRST_ROW_NUMBER}
    aria-selected={selectedId !== undefined}
    style={{ top, height: TABLE_ROW_HEIGHT }}
    className={cx(
      'absolute inset-x-0 border-line border-b text-sm leading-8.75',
      selectedId ? 'bg-shell' : position % 2 === 0 ? 'bg-surface' : 'bg-subtle dark:bg-subtle/45',
    )}
  >
    {columns.map((place) => (
      <GridCell key={place.column.name} place={place} value={place.column.read(row)} />
    ))}
  </GridPart>
))

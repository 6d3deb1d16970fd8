import type { ComponentProps } from 'react'
import { cx } from '@/frontend/ui/cx'
import type { CellValue } from '@/shared/data/cellValue'
import { CellContent } from './CellContent'
import { cellClass } from './cellClass'
import { displayCell } from './displayCell'
import { GridPart } from './GridPart'
import type { GridColumn } from './gridColumn'
import type { PlacedColumn } from './placedColumns'

interface GridCellProps extends Omit<ComponentProps<'div'>, 'role'> {
  place: PlacedColumn<GridColumn>
  value: CellValue | undefined
}

/** A value at its place in a row. Children lie over it. */
export const GridCell = ({ place, value, className, children, ...rest }: GridCellProps) => {
  const { column, index, left, width } = place
  const display = displayCell(value, column)
  return (
    <GridPart
      role="gridcell"
      aria-colindex={index + 1}
      style={{ left, width }}
      className={cx(cellClass(display, width), className)}
      {...rest}
    >
      <CellContent display={display} />
      {children}
    </GridPart>
  )
}

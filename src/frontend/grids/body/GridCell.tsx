import type { ComponentProps } from 'react'
import { GridPart } from '@/frontend/common/grid/GridPart'
import type { PlacedColumn } from '@/frontend/common/grid/placedColumns'
import { cx } from '@/frontend/ui/cx'
import { toneLook } from '@/frontend/ui/tone'
import type { CellValue } from '@/shared/data/cellValue'
import { cellClass } from './cellClass'
import { type CellDisplay, displayCell } from './displayCell'
import type { GridColumn } from './gridColumn'

/** `cellClass` gives the cell around it the matching face. */
const CellContent = ({ display }: { display: CellDisplay }) => {
  switch (display.kind) {
    case 'null':
      return 'NULL'
    case 'pill':
      return (
        <span className={cx('rounded-full px-2 py-0.5 font-medium text-xs', toneLook[display.tone])}>
          {display.text}
        </span>
      )
    default:
      return display.text
  }
}

interface GridCellProps extends Omit<ComponentProps<'div'>, 'role'> {
  place: PlacedColumn<GridColumn>
  value: CellValue | undefined
}

/** A value in its row. Children lie over it. */
export const GridCell = ({ place, value, className, children, ...rest }: GridCellProps) => {
  const { column, index, width } = place
  const display = displayCell(value, column)
  return (
    <GridPart
      role="gridcell"
      aria-colindex={index + 1}
      style={{ width }}
      className={cx(cellClass(display, width), Boolean(children) && 'relative', className)}
      {...rest}
    >
      <CellContent display={display} />
      {children}
    </GridPart>
  )
}

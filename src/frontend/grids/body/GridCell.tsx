import type { ComponentProps, ReactNode } from 'react'
import { GridPart } from '@/frontend/common/grid/GridPart'
import type { PlacedColumn } from '@/frontend/common/grid/placedColumns'
import { measureTextPx } from '@/frontend/common/measureTextPx'
import { cx } from '@/frontend/ui/cx'
import { toneLook } from '@/frontend/ui/tone'
import type { CellValue } from '@/shared/data/cellValue'
import { CELL_LOOKS, type CellDisplay, displayCell } from '@/shared/grid/displayCell'
import type { GridColumn } from './gridColumn'

const textClasses: Partial<Record<CellDisplay['kind'], string>> = {
  null: 'font-mono text-muted italic',
  number: 'text-right font-mono tabular-nums',
}

/** What a small button at the end of a cell takes of its width. */
const TOOL_WIDTH = 21

const hasRoomForTool = ({ kind, text }: CellDisplay, width: number): boolean => {
  const { font, padding } = CELL_LOOKS[kind]
  return measureTextPx(text, font) + padding + TOOL_WIDTH <= width
}

/** The row around it sets the size of the text and the height of its line. */
const cellClass = ({ kind, text }: CellDisplay, width: number): string => {
  const { font, padding } = CELL_LOOKS[kind]
  const room = width - padding
  return cx(
    'min-w-0 shrink-0 whitespace-pre border-line border-r pr-2.75 pl-3',
    textClasses[kind],
    // A clipped cell takes the browser twice the time to paint, and few texts are too long for their column.
    measureTextPx(text, font, room) > room && 'overflow-hidden text-ellipsis',
  )
}

/** `cellClass` gives the cell around it the matching face. */
const CellContent = ({ display }: { display: CellDisplay }) =>
  display.kind === 'pill' ? (
    <span className={cx('rounded-full px-2 py-0.5 font-medium text-xs', toneLook[display.tone])}>
      {display.text}
    </span>
  ) : (
    display.text
  )

interface GridCellProps extends Omit<ComponentProps<'div'>, 'role'> {
  place: PlacedColumn<GridColumn>
  value: CellValue | undefined
  /** A small button at the end, only where the value stays in sight beside it. */
  tool?: ReactNode
}

/** A value in its row. Children lie over it. */
export const GridCell = ({ place, value, tool, className, children, ...rest }: GridCellProps) => {
  const { column, index, width } = place
  const display = displayCell(value, column)
  const shownTool = tool && hasRoomForTool(display, width) ? tool : undefined
  return (
    <GridPart
      role="gridcell"
      aria-colindex={index + 1}
      style={{ width }}
      className={cx(
        cellClass(display, width),
        Boolean(children || shownTool) && 'relative',
        // Figures stand to the right.
        Boolean(shownTool) && 'pr-8',
        className,
      )}
      {...rest}
    >
      <CellContent display={display} />
      {shownTool}
      {children}
    </GridPart>
  )
}

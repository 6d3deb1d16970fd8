import { memo, type ReactNode } from 'react'
import { CellContent } from '@/frontend/grids/body/CellContent'
import { displayCell } from '@/frontend/grids/body/cellDisplay'
import { cellClass } from '@/frontend/grids/body/cellStyle'
import { GridPart } from '@/frontend/grids/body/GridPart'
import type { PlacedColumn } from '@/frontend/grids/body/placedColumns'
import type { DisplayedPosition } from '@/frontend/grids/body/rowPlaces'
import { cx } from '@/frontend/ui/cx'
import type { RowValues } from '@/shared/data/cellValue'
import { formatCellRawText } from '@/shared/grid/rows/cellText'
import type { ResultsColumn } from './resultsColumn'

export const ROW_HEIGHT = 31

export interface ActiveCellView {
  id: string
  columnName: string
  /** At the end of the cell, or the whole of it. */
  tool: ReactNode
}

interface ResultsRowProps {
  position: DisplayedPosition
  top: number
  row: RowValues
  columns: PlacedColumn<ResultsColumn>[]
  active: ActiveCellView | undefined
}

export const ResultsRow = memo(({ position, top, row, columns, active }: ResultsRowProps) => (
  <GridPart
    role="row"
    aria-rowindex={position + 2}
    style={{ top, height: ROW_HEIGHT }}
    className={cx('absolute inset-x-0 border-line border-b', position % 2 === 0 ? 'bg-surface' : 'bg-subtle')}
  >
    {columns.map(({ column, index, left, width }) => {
      const value = column.read(row)
      const display = displayCell(value, column)
      const isActive = active?.columnName === column.name
      const text = formatCellRawText(value)
      return (
        <GridPart
          key={column.name}
          id={isActive ? active.id : undefined}
          role="gridcell"
          aria-colindex={index + 1}
          aria-selected={isActive || undefined}
          title={isActive ? `${text} · ⌘C to copy · Double-click to select text` : text}
          style={{ left, width }}
          className={cx(
            cellClass(display, width),
            isActive && 'bg-pick outline-2 outline-accent -outline-offset-2',
          )}
        >
          <CellContent display={display} />
          {isActive && active.tool}
        </GridPart>
      )
    })}
  </GridPart>
))

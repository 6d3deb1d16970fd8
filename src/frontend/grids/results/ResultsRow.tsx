import { memo, type ReactNode } from 'react'
import { FIRST_ROW_NUMBER } from '@/frontend/grids/body/cellUnder'
import { GridCell } from '@/frontend/grids/body/GridCell'
import { GridPart } from '@/frontend/grids/body/GridPart'
import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import type { PlacedColumn } from '@/frontend/grids/body/placedColumns'
import type { DisplayedPosition } from '@/frontend/grids/body/rowPlaces'
import { cx } from '@/frontend/ui/cx'
import type { RowValues } from '@/shared/data/cellValue'
import { formatCellRawText } from '@/shared/grid/rows/cellText'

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
  columns: PlacedColumn<GridColumn>[]
  active: ActiveCellView | undefined
}

export const ResultsRow = memo(({ position, top, row, columns, active }: ResultsRowProps) => (
  <GridPart
    role="row"
    aria-rowindex={position + FIRST_ROW_NUMBER}
    style={{ top, height: ROW_HEIGHT }}
    className={cx(
      'absolute inset-x-0 border-line border-b text-sm leading-7.5',
      position % 2 === 0 ? 'bg-surface' : 'bg-subtle dark:bg-subtle/45',
    )}
  >
    {columns.map((place) => {
      const { name, read } = place.column
      const value = read(row)
      const text = formatCellRawText(value)
      return active?.columnName === name ? (
        <GridCell
          key={name}
          place={place}
          value={value}
          id={active.id}
          aria-selected
          title={`${text} · ⌘C to copy · Double-click to select text`}
          // Its text ends where the copy button begins.
          className="truncate bg-pick pr-8! outline-2 outline-accent -outline-offset-2"
        >
          {active.tool}
        </GridCell>
      ) : (
        <GridCell key={name} place={place} value={value} title={text} />
      )
    })}
  </GridPart>
))

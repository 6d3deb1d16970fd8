/*
 * Draws one row of results from the columns on screen. One cell at most is the active one: it
 * takes the id, the selectable text and the copy button that the table prepared, while the others
 * show their plain value.
 */
import { memo, type ReactNode } from 'react'
import type { PlacedColumn } from '@/frontend/common/grid/placedColumns'
import { GridCell } from '@/frontend/grids/body/GridCell'
import { GridRow } from '@/frontend/grids/body/GridRow'
import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import type { DisplayedPosition } from '@/frontend/grids/body/rowPlaces'
import { shortcutText } from '@/frontend/ui/shortcut'
import type { RowValues } from '@/shared/data/cellValue'
import { copiedText } from './rowText'

/**
 * Height in pixels of each row; the table passes the same number to the grid body.
 */
export const ROW_HEIGHT = 31

interface ActiveCellView {
  id: string
  columnName: string
  /** The value as text to select from. */
  selectable: ReactNode
  copyButton: ReactNode
}

interface ResultsRowProps {
  position: DisplayedPosition
  top: number
  row: RowValues
  columns: PlacedColumn<GridColumn>[]
  /**
   * Set only for the row that holds the active cell. For the others it stays undefined, so moving
   * the active cell changes nothing in this prop of theirs and memo can skip them.
   */
  active: ActiveCellView | undefined
}

export const ResultsRow = memo(({ position, top, row, columns, active }: ResultsRowProps) => (
  <GridRow position={position} top={top} height={ROW_HEIGHT} start={columns[0]?.left} className="leading-7.5">
    {columns.map((place) => {
      const { name, dataType, read } = place.column
      const value = read(row)
      return active?.columnName === name ? (
        <GridCell
          key={name}
          place={place}
          value={value}
          id={active.id}
          aria-selected
          title={`${copiedText(value, dataType)} · ${shortcutText('CmdOrCtrl+C')} to copy · Double-click to select text`}
          tool={active.copyButton}
          className="truncate bg-pick outline-2 outline-accent -outline-offset-2"
        >
          {active.selectable}
        </GridCell>
      ) : (
        <GridCell key={name} place={place} value={value} />
      )
    })}
  </GridRow>
))

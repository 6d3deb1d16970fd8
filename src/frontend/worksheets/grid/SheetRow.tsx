/*
 * Draws one row of the grid. The row picks the columns to draw, measures how far each text can run
 * over its neighbours, and gives each cell its look as plain props. The cells lie side by side in
 * a flex row, and the left edge of the first drawn column becomes the row's padding, which makes
 * up for the columns left out before it. Separately, cellTitle builds a description of a cell,
 * with the detail of an error or a note about a manual edit.
 */
import { memo } from 'react'
import { GridPart } from '@/frontend/common/grid/GridPart'
import { cx } from '@/frontend/ui/cx'
import { FxMark } from '@/frontend/worksheets/formulaSigns'
import { onOneLine } from '@/shared/grid/rows/cellText'
import type { CellAlign, FillToken } from '@/shared/worksheets/cellFormat'
import { type CellCoord, type CellRange, isCoordInRange } from '@/shared/worksheets/cellRange'
import type { CellRow } from '@/shared/worksheets/cellRows'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { getCellDisplayScalar, getCellShownText, type WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { type GridColumn, WS_ROW_HEIGHT } from './gridLayout'
import { estimateWidth, findDrawn, isFigure, measureReach, measureRoom, SIDE_PADDING } from './textRuns'

/** How the grid paints each soft fill. */
const FILL_LOOKS: Record<FillToken, string | undefined> = {
  none: undefined,
  subtle: 'bg-subtle',
  'accent-soft': 'bg-warm-soft',
  mint: 'bg-mint text-mint-fg',
  sky: 'bg-sky text-sky-fg',
  amber: 'bg-amber text-amber-fg',
  rose: 'bg-rose text-rose-fg',
}

/**
 * Left needs no class, as it is the default.
 */
const ALIGN_LOOKS: Record<CellAlign, string | undefined> = {
  left: undefined,
  center: 'text-center',
  right: 'text-right',
}

/**
 * An alignment set in the format wins. Otherwise figures go right, booleans to the centre and
 * everything else left.
 */
const getDefaultAlign = (cell: WorksheetCell | undefined): CellAlign => {
  const value = getCellDisplayScalar(cell)
  return cell?.format?.align ?? (isFigure(value) ? 'right' : value.kind === 'boolean' ? 'center' : 'left')
}

/**
 * The first row of the source never counts as data: for a source that starts in row 4, data begins
 * in row 5.
 */
const isSourceData = (source: CellRange | undefined, coord: CellCoord): boolean =>
  source !== undefined && coord.row > source.startRow && isCoordInRange(coord, source)

/** Whether the user has written over a value of the source. */
const isOverride = (cell: WorksheetCell | undefined): boolean =>
  (cell?.isSourceCell ?? !cell?.formula) === false

export const cellTitle = ({ cells, sourceBinding }: OpenSheet, coord: CellCoord): string => {
  const cell = cells[coord.row]?.[coord.col]
  const value = getCellDisplayScalar(cell)
  const text = getCellShownText(cell)
  // An error returns early, so its title never carries the note about a manual edit.
  if (value.kind === 'error') return value.detail ? `${text} — ${value.detail}` : text
  // Without an isSourceCell flag, a cell counts as overridden when it has a formula. A missing
  // cell doesn't count.
  return isSourceData(sourceBinding, coord) && isOverride(cell)
    ? `${text} (Manually edited in local snapshot)`
    : text
}

export type RowKind = 'plain' | 'header' | 'totals'

interface SheetCellProps {
  id: string | undefined
  cell: WorksheetCell | undefined
  column: GridColumn
  /**
   * The pixels by which the text may run past the right edge of its column. At 0 it has to stay
   * inside.
   */
  room: number
  /** A text runs over its right edge, in place of the grid line. */
  isCrossed: boolean
  rowKind: RowKind
  isSelected: boolean
  isModeledHeader: boolean
  isInSource: boolean
  /**
   * Marks the last column of the source, whose right line is drawn stronger.
   */
  isSourceEnd: boolean
}

/**
 * The comparison is shallow, so a redraw is skipped only while `cell` and `column` remain the same
 * objects.
 */
const SheetCell = memo(
  ({
    id,
    cell,
    column,
    room,
    isCrossed,
    rowKind,
    isSelected,
    isModeledHeader,
    isInSource,
    isSourceEnd,
  }: SheetCellProps) => {
    const value = getCellDisplayScalar(cell)
    const text = onOneLine(getCellShownText(cell))
    // The fill `none` has no class, which lets the warm fill of a modeled header through. An
    // error's colours replace both.
    const { bold, italic, fillToken = 'none' } = cell?.format ?? {}
    const isError = value.kind === 'error'
    const isOverridden = isInSource && isOverride(cell)
    // An empty header gets no fx mark, even above a modeled column.
    const hasBadge = isModeledHeader && text !== ''
    // Only long texts are clipped: a clipped cell takes the browser twice the time to paint.
    const mayOverflow = hasBadge || estimateWidth(text, value) > column.width
    // A text with a badge is clipped instead of running on. For a column of 100 with a room of 80,
    // a text estimated at 160 runs on, up to 180 less the side padding. With no room it ends in an
    // ellipsis at the cell's edge.
    const runsOn = mayOverflow && !hasBadge && room > 0
    return (
      <GridPart
        id={id}
        role="gridcell"
        aria-colindex={column.index + 1}
        aria-selected={isSelected}
        style={{ width: column.width }}
        className={cx(
          'min-w-0 shrink-0 whitespace-pre border-r pr-1.75 pl-2',
          isCrossed ? 'border-transparent' : isSourceEnd ? 'border-edge/70' : 'border-line',
          isError ? 'bg-rose text-rose-fg' : (FILL_LOOKS[fillToken] ?? (isModeledHeader && 'bg-warm-soft')),
          bold || rowKind === 'totals' ? 'font-bold' : (isError || rowKind === 'header') && 'font-semibold',
          italic && 'italic',
          isFigure(value) && 'font-mono',
          ALIGN_LOOKS[getDefaultAlign(cell)],
          mayOverflow && !runsOn && 'overflow-hidden text-ellipsis',
          isOverridden &&
            'relative after:absolute after:top-0 after:right-0 after:border-3 after:border-transparent after:border-t-warm after:border-r-warm',
        )}
      >
        {hasBadge && <FxMark className="mr-1.5" />}
        {runsOn ? (
          <span
            style={{ maxWidth: column.width + room - SIDE_PADDING }}
            className="pointer-events-none relative z-1 block w-max overflow-hidden text-ellipsis"
          >
            {text}
          </span>
        ) : (
          text
        )}
      </GridPart>
    )
  },
)

interface SheetRowProps {
  row: number
  top: number
  cells: CellRow | undefined
  columns: readonly GridColumn[]
  firstInSight: number
  lastInSight: number
  kind: RowKind
  /** Set only for a header row. */
  modeledCols: ReadonlySet<number> | undefined
  source: CellRange | undefined
  /** The selected columns; none when the first is the greater. */
  firstSelected: number
  /**
   * An unselected row gets 0 and -1, which no column can satisfy.
   */
  lastSelected: number
  /** The active cell's column and element id, in its row. */
  activeCol: number | undefined
  /**
   * Goes only to the cell in activeCol, so that the id isn't repeated along the row.
   */
  activeId: string
}

/**
 * Like the cells, the row is memoized: when the selection moves, rows whose props stay equal are
 * skipped.
 */
export const SheetRow = memo(
  ({
    row,
    top,
    cells,
    columns,
    firstInSight,
    lastInSight,
    kind,
    modeledCols,
    source,
    firstSelected,
    lastSelected,
    activeCol,
    activeId,
  }: SheetRowProps) => {
    const drawn = findDrawn(cells, columns, firstInSight, lastInSight)
    // The right edge of the last text that runs on, in the same pixels as a column's left. The
    // loop below updates it as it goes, so the columns must be handled from left to right.
    let textEnd = 0
    return (
      <GridPart
        role="row"
        aria-rowindex={row + 1}
        style={{ top, height: WS_ROW_HEIGHT, paddingLeft: drawn[0]?.left }}
        className={cx(
          'absolute inset-x-0 flex contain-layout contain-size border-line border-b',
          kind === 'header' && 'bg-subtle',
          kind === 'totals' &&
            'bg-range/7 after:absolute after:inset-x-0 after:-top-px after:border-edge after:border-t-2',
        )}
      >
        {drawn.map((column, position) => {
          const col = column.index
          const room = measureRoom(cells, drawn, position)
          // For a column at 100 with a width of 80 and a reach of 200, the text ends at 300. This
          // cell ends at 180 and the next one, equally wide, at 260, so both lose their right
          // line. The one after ends at 340 and keeps it. A cell without room leaves the value
          // alone, which is how it carries over to the cells being crossed.
          if (room > 0) textEnd = column.left + measureReach(cells?.[col], column, room)
          return (
            <SheetCell
              key={col}
              id={col === activeCol ? activeId : undefined}
              cell={cells?.[col]}
              column={column}
              room={room}
              isCrossed={textEnd > column.left + column.width}
              rowKind={kind}
              isSelected={col >= firstSelected && col <= lastSelected}
              isModeledHeader={modeledCols?.has(col) === true}
              isInSource={isSourceData(source, { row, col })}
              isSourceEnd={col === source?.endCol}
            />
          )
        })}
      </GridPart>
    )
  },
)

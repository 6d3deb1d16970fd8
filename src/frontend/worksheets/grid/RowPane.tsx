/*
 * Draws a band of rows as two strips: the gutter with the row numbers, and the cells with their
 * marks on top. Only the rows in sight get elements. Scrolling shifts the strips by transforms,
 * the gutter only vertically and the cells in both directions. The kind, the selected columns and
 * the active column are worked out here for each row and passed on as plain values, which the memo
 * of SheetRow can compare.
 */
import type { CSSProperties } from 'react'
import { GridPart } from '@/frontend/common/grid/GridPart'
import { widthOfColumns } from '@/frontend/common/grid/placedColumns'
import { useKeyOffset } from '@/frontend/common/grid/useKeyOffset'
import { cx } from '@/frontend/ui/cx'
import { heightOf } from '@/frontend/worksheets/actions/scene'
import { useScene, useSelectedRange } from '@/frontend/worksheets/worksheetContext'
import type { CellRange } from '@/shared/worksheets/cellRange'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { GridMarks } from './GridMarks'
import { type GridLayout, WS_ROW_GUTTER_WIDTH, WS_ROW_HEIGHT } from './gridLayout'
import { type RowKind, SheetRow } from './SheetRow'

interface RowPaneProps {
  layout: GridLayout
  /**
   * The rows and columns to draw, with both ends included.
   */
  inSight: CellRange
  /** From the top of the sheet to the top of this pane. */
  offset: number
  modeledCols: ReadonlySet<number>
  fillTarget: CellRange | undefined
  activeId: string
  /**
   * Goes on the outer element, which clips what the transforms move beyond it.
   */
  style: CSSProperties
}

const kindOfRow = ({ sourceBinding, frozenRows, totalsRowIndex }: OpenSheet, row: number): RowKind => {
  // Tested first, so a totals row that also meets a header condition is still drawn as totals.
  if (row === totalsRowIndex) return 'totals'
  // The first row of a source with headers is a header, and so is row 0 once anything is frozen.
  // With three frozen rows, rows 1 and 2 don't become headers by that.
  const isHeader =
    (sourceBinding?.hasHeaderRow && row === sourceBinding.startRow) || (frozenRows > 0 && row === 0)
  return isHeader ? 'header' : 'plain'
}

/** Rows that move together, with their numbers: the frozen ones, or all others. */
export const RowPane = ({
  layout,
  inSight,
  offset,
  modeledCols,
  fillTarget,
  activeId,
  style,
}: RowPaneProps) => {
  const sheet = useScene((scene) => scene.sheet)
  const anchor = useScene(({ session }) => session.anchor)
  const selection = useSelectedRange()
  // A view from row 40 to row 42 gives 40, 41 and 42. A view without rows gives an empty list.
  const rows = Array.from({ length: Math.max(0, heightOf(inSight)) }, (_, at) => inSight.startRow + at)
  const keyOffset = useKeyOffset(inSight.startRow, rows.length)
  // Rows are placed relative to this origin, and the strip around them adds it back. With a key
  // offset of 100, row 103 has the key 3 and lies three row heights below the origin. An element
  // with a given key therefore keeps its own top when the offset changes. Keys, tops and both
  // strips must use the same offset, or numbers and cells drift apart.
  const origin = keyOffset * WS_ROW_HEIGHT
  const isSelected = (row: number) => row >= selection.startRow && row <= selection.endRow
  return (
    <div role="presentation" style={style} className="absolute inset-x-0 flex overflow-clip">
      <div
        aria-hidden="true"
        style={{ width: WS_ROW_GUTTER_WIDTH }}
        className="shrink-0 border-hairline border-r bg-subtle text-muted text-xs tabular-nums leading-6"
      >
        <div
          style={{ transform: `translateY(${origin - offset}px)` }}
          className="relative will-change-transform"
        >
          {rows.map((row) => (
            <div
              key={row - keyOffset}
              style={{ top: row * WS_ROW_HEIGHT - origin, height: WS_ROW_HEIGHT }}
              className={cx(
                'absolute inset-x-0 contain-layout contain-size border-hairline/70 border-b text-center',
                isSelected(row) &&
                  'bg-range/16 font-semibold text-strong after:absolute after:-inset-y-px after:-right-px after:w-0.5 after:bg-accent',
              )}
            >
              {row + 1}
            </div>
          ))}
        </div>
      </div>
      <div role="presentation" className="min-w-0 flex-1 cursor-cell overflow-clip">
        <GridPart
          role="rowgroup"
          style={{
            width: widthOfColumns(layout.columns),
            transform: `translate(${-layout.left}px, ${-offset}px)`,
          }}
          className="relative text-sm leading-6 will-change-transform"
        >
          <div role="presentation" style={{ top: origin }} className="absolute inset-x-0">
            {rows.map((row) => {
              // Besides the look, the kind decides whether the row is told about the modeled
              // columns: only a header row is.
              const kind = kindOfRow(sheet, row)
              return (
                <SheetRow
                  key={row - keyOffset}
                  row={row}
                  top={row * WS_ROW_HEIGHT - origin}
                  cells={sheet.cells[row]}
                  columns={layout.columns}
                  firstInSight={inSight.startCol}
                  lastInSight={inSight.endCol}
                  kind={kind}
                  modeledCols={kind === 'header' ? modeledCols : undefined}
                  source={sheet.sourceBinding}
                  firstSelected={isSelected(row) ? selection.startCol : 0}
                  lastSelected={isSelected(row) ? selection.endCol : -1}
                  activeCol={row === anchor.row ? anchor.col : undefined}
                  activeId={activeId}
                />
              )
            })}
          </div>
          <GridMarks columns={layout.columns} inSight={inSight} fillTarget={fillTarget} />
        </GridPart>
      </div>
    </div>
  )
}

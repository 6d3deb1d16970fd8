/*
 * Draws a header cell for each column it is given, placed by that column's left edge and width.
 * The selection and the source come from the scene, so a change there redraws the letters even
 * though memo skips a parent's redraw with equal props. Each header holds a resizer that sends the
 * wanted width, or a request to fit, to the column actions.
 */
import { memo } from 'react'
import { ColumnResizer } from '@/frontend/common/grid/ColumnResizer'
import { GridPart } from '@/frontend/common/grid/GridPart'
import { cx } from '@/frontend/ui/cx'
import { autoFitColumns, resizeColumn } from '@/frontend/worksheets/actions/columnWidths'
import { doesColBandOverlapSource } from '@/frontend/worksheets/actions/sourceLock'
import { FxMark } from '@/frontend/worksheets/formulaSigns'
import { useScene, useSelectedRange, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { colIndexToLetter } from '@/shared/worksheets/references'
import type { GridColumn } from './gridLayout'

interface ColumnLettersProps {
  columns: readonly GridColumn[]
  /**
   * Zero-based indices of the columns that get the fx mark and, unless they are selected, the warm
   * fill.
   */
  modeledCols: ReadonlySet<number>
}

export const ColumnLetters = memo(({ columns, modeledCols }: ColumnLettersProps) => {
  const { id } = useWorksheet()
  const source = useScene(({ sheet }) => sheet.sourceBinding)
  const selection = useSelectedRange()
  return columns.map(({ index: col, left, width }) => {
    const letters = colIndexToLetter(col)
    // Both ends belong to the selection: from 1 to 3, the columns 1, 2 and 3 are active.
    const isActive = col >= selection.startCol && col <= selection.endCol
    const isModeled = modeledCols.has(col)
    return (
      <GridPart
        key={col}
        role="columnheader"
        aria-colindex={col + 1}
        style={{ left, width }}
        className={cx(
          'absolute inset-y-0 flex items-center justify-center gap-1.5 border-r',
          col === source?.endCol ? 'border-edge/70' : 'border-hairline/70',
          isActive
            ? 'bg-range/16 font-semibold text-strong after:absolute after:-inset-x-px after:-bottom-px after:h-0.5 after:bg-accent'
            : isModeled && 'bg-warm-soft',
          doesColBandOverlapSource(source, col, col) &&
            'before:absolute before:-inset-x-px before:top-0 before:h-0.5 before:bg-accent/55',
        )}
      >
        {letters}
        {isModeled && <FxMark />}
        <ColumnResizer
          name={letters}
          width={width}
          onResize={(wanted) => resizeColumn(id, col, wanted)}
          onAutoFit={() => autoFitColumns(id, col)}
        />
      </GridPart>
    )
  })
})

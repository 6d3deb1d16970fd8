/*
 * Lays boxes over the cells for the formula's references, the fill target, the selection, the
 * active cell and the copied range, and adds the fill handle. The ranges go through `mark`, which
 * cuts them to the view and draws nothing when no cell is left. The order in the markup is the
 * painting order, so later marks lie over earlier ones. The layer lets the pointer through to the
 * cells, except on the handle.
 */
import { type ComponentProps, useMemo } from 'react'
import { cx } from '@/frontend/ui/cx'
import { activeCell, heightOf, widthOf } from '@/frontend/worksheets/actions/scene'
import { type ColoredReference, coloredReferences, referenceColor } from '@/frontend/worksheets/formulaDraft'
import { useScene, useSelectedRange } from '@/frontend/worksheets/worksheetContext'
import { type CellRange, isSameRange, normalizeRange } from '@/shared/worksheets/cellRange'
import { boxOfRange, type GridColumn } from './gridLayout'

interface MarkProps extends ComponentProps<'div'> {
  range: CellRange
}

interface GridMarksProps {
  columns: readonly GridColumn[]
  /** The rows and columns that this part of the grid shows. */
  inSight: CellRange
  /**
   * Undefined when there is no fill to preview; then no rectangle is drawn.
   */
  fillTarget: CellRange | undefined
}

/** The references of the formula that is edited or selected, as far as they lie on the shown sheet. */
const useActiveFormulaRefs = (): ColoredReference[] => {
  // A draft goes before the stored formula, even an empty one, as `??` passes over only null and
  // undefined. Text that is no formula gives no references.
  const text = useScene((scene) => scene.session.editing?.draftText ?? activeCell(scene)?.formula?.raw ?? '')
  const sheetName = useScene(({ sheet }) => sheet.name.toLowerCase())
  // A reference without a sheet name means the sheet its formula is on. During an edit that is the
  // edited sheet, which need not be the shown one.
  const isOwnSheet = useScene(({ sheet, session }) => (session.editing?.editSheetId ?? sheet.id) === sheet.id)
  return useMemo(
    () =>
      coloredReferences(text).filter((ref) =>
        ref.sheetName === undefined ? isOwnSheet : ref.sheetName.toLowerCase() === sheetName,
      ),
    [text, sheetName, isOwnSheet],
  )
}

/** Selections and other marks are rectangles over the cells, so moving them redraws no cell. */
export const GridMarks = ({ columns, inSight, fillTarget }: GridMarksProps) => {
  const selection = useSelectedRange()
  const anchor = useScene(({ session }) => session.anchor)
  const isEditing = useScene(({ session }) => session.editing !== null)
  // Then the selection and the active cell are left out, while references to the shown sheet are
  // still drawn.
  const isEditedElsewhere = useScene(
    ({ sheet, session }) => session.editing !== null && session.editing.editSheetId !== sheet.id,
  )
  const copyRange = useScene(({ sheet, session: { marquee } }) =>
    marquee?.copySheetId === sheet.id ? marquee.copyRange : undefined,
  )
  const references = useActiveFormulaRefs()

  /** Lies on the grid lines around the range. A large range is cut off one line outside the view. */
  const mark = ({ range, style, className, ...rest }: MarkProps, key?: number) => {
    // With rows 10 to 30 in sight, a range over rows 0 to 1000 becomes 9 to 31, so the borders at
    // the cuts fall outside the view. The last column is also capped at the columns that exist.
    const seen = {
      startRow: Math.max(range.startRow, inSight.startRow - 1),
      endRow: Math.min(range.endRow, inSight.endRow + 1),
      startCol: Math.max(range.startCol, inSight.startCol - 1),
      endCol: Math.min(range.endCol, inSight.endCol + 1, columns.length - 1),
    }
    // A range out of sight ends up with its end before its start: rows 0 to 3 against a view from
    // row 10 give a start of 9 and an end of 3.
    if (heightOf(seen) < 1 || widthOf(seen) < 1) return null
    const box = boxOfRange(columns, seen)
    // The box grows by a pixel to the left and the top to cover the line of the cell before: a
    // left of 100 and a width of 80 become 99 and 81. At the left edge of the sheet, or on the
    // first row in sight, there is no such pixel to take.
    const [x, y] = [Math.min(1, box.left), range.startRow === inSight.startRow ? 0 : 1]
    const place = { left: box.left - x, top: box.top - y, width: box.width + x, height: box.height + y }
    return <div key={key} style={{ ...place, ...style }} className={cx('absolute', className)} {...rest} />
  }

  const active = normalizeRange(anchor, anchor)
  // The handle sits at the bottom right of the selection, wherever in it the anchor is.
  const corner = { row: selection.endRow, col: selection.endCol }
  const handle = boxOfRange(columns, normalizeRange(corner, corner))
  return (
    <div aria-hidden="true" className="pointer-events-none">
      {references.map((range) =>
        mark(
          {
            range,
            style: { color: referenceColor(range.colorIdx) },
            className: 'border-[1.5px] bg-current/10',
          },
          range.start,
        ),
      )}
      {fillTarget && mark({ range: fillTarget, className: 'border border-accent border-dashed bg-range/6' })}
      {!isEditedElsewhere && (
        <>
          {!isSameRange(active, selection) &&
            mark({ range: selection, className: 'border-[1.5px] border-accent bg-range/12' })}
          {mark({
            range: active,
            className: 'border-2 border-accent/45 group-focus-within/sheet:border-accent',
          })}
        </>
      )}
      {copyRange &&
        mark({
          range: copyRange,
          className: 'border-2 border-surface outline-2 outline-accent outline-dashed -outline-offset-2',
        })}
      {!isEditing && (
        <div
          data-fill-handle=""
          title="Drag to fill formulas or values · Double-click to auto-fill down"
          style={{ left: handle.left + handle.width - 7, top: handle.top + handle.height - 7 }}
          className="pointer-events-auto absolute size-3 cursor-crosshair after:absolute after:inset-0.5 after:border after:border-surface after:bg-accent"
        />
      )}
    </div>
  )
}

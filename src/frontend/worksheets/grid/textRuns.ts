import { measureTextPx } from '@/frontend/common/measureTextPx'
import { onOneLine } from '@/shared/grid/rows/cellText'
import type { CellRow } from '@/shared/worksheets/cellRows'
import type { CellScalar } from '@/shared/worksheets/cellScalar'
import {
  getCellDisplayScalar,
  getCellDisplayText,
  isPopulated,
  runsOnOver,
  type WorksheetCell,
} from '@/shared/worksheets/worksheetCell'
import type { GridColumn } from './gridLayout'

export const SIDE_PADDING = 16

export const isFigure = ({ kind }: CellScalar): boolean => kind === 'number' || kind === 'date'

/** The width that a cell's text needs: rather too much than too little. */
export const estimateWidth = (text: string, value: CellScalar): number =>
  text.length * (isFigure(value) ? 7.3 : 12) + SIDE_PADDING

/** The width of the empty cells beside a text, over which it may run on. */
export const measureRoom = (
  cells: CellRow | undefined,
  columns: readonly GridColumn[],
  position: number,
): number => {
  const cell = cells?.[columns[position]?.index ?? 0]
  let room = 0
  for (const { index, width } of columns.slice(position + 1)) {
    if (!runsOnOver(cells?.[index], cell)) break
    room += width
  }
  return room
}

/** How far a text with room beside its cell reaches from the cell's left edge; at least over the cell. */
export const measureReach = (
  cell: WorksheetCell | undefined,
  { width }: GridColumn,
  room: number,
): number => {
  const font = cell?.format?.bold ? 'header' : 'body'
  const left = SIDE_PADDING / 2
  const needed = left + measureTextPx(onOneLine(getCellDisplayText(cell)), font, width - left)
  return Math.min(needed, width + room - left)
}

/**
 * The columns to draw in a row. If a text runs into view from an earlier column, its cell comes first, and
 * reaches up to the visible columns.
 */
export const findDrawn = (
  cells: CellRow | undefined,
  columns: readonly GridColumn[],
  firstInSight: number,
  lastInSight: number,
): GridColumn[] => {
  const inSight = columns.slice(firstInSight, lastInSight + 1)
  const start = cells?.slice(0, firstInSight).findLastIndex(isPopulated) ?? -1
  const [from, to] = [columns[start], inSight[0]]
  if (!from || !to) return inSight
  const cell = cells?.[start]
  const needed = estimateWidth(getCellDisplayText(cell), getCellDisplayScalar(cell))
  const allowed = from.width + measureRoom(cells, columns, start)
  const hidden = to.left - from.left
  return Math.min(needed, allowed) > hidden ? [{ ...from, width: hidden }, ...inSight] : inSight
}

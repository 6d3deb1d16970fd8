import { settledScene } from '@/frontend/worksheets/actions/mutateWorkbook'
import { setFormulaPointRange } from '@/frontend/worksheets/actions/pointing'
import { addressOf, findScene } from '@/frontend/worksheets/actions/scene'
import { selectRange } from '@/frontend/worksheets/actions/selecting'
import { activePoint, canPoint } from '@/frontend/worksheets/formulaDraft'
import type { CellCoord, CellRange } from '@/shared/worksheets/cellRange'
import { normalizeRange } from '@/shared/worksheets/cellRange'
import type { GridSpot } from './gridLayout'

export type GridDrag =
  | { kind: 'select'; anchor: CellCoord }
  | { kind: 'columns'; from: number }
  | { kind: 'rows'; from: number }
  | { kind: 'point'; anchor: CellCoord; sheetId: string }
  | { kind: 'pick'; anchor: CellCoord }
  /** The target holds the source, and reaches out in one direction. */
  | { kind: 'fill'; source: CellRange; target?: CellRange }

/** A tie between the two directions goes to the vertical one. */
const fillTargetAt = (source: CellRange, { row, col }: CellCoord): CellRange | undefined => {
  const vertical = Math.max(0, row - source.endRow, source.startRow - row)
  const horizontal = Math.max(0, col - source.endCol, source.startCol - col)
  if (vertical === 0 && horizontal === 0) return
  return vertical >= horizontal
    ? { ...source, startRow: Math.min(source.startRow, row), endRow: Math.max(source.endRow, row) }
    : { ...source, startCol: Math.min(source.startCol, col), endCol: Math.max(source.endCol, col) }
}

// `selectRange` limits the infinite corner to the sheet.
export const selectColumns = (id: string, from: number, to = from): void =>
  selectRange(id, { row: 0, col: from }, { row: Number.POSITIVE_INFINITY, col: to })

export const selectRows = (id: string, from: number, to = from): void =>
  selectRange(id, { row: from, col: 0 }, { row: to, col: Number.POSITIVE_INFINITY })

/** Handles a press, and returns the drag that it begins. */
export const pressAt = (id: string, spot: GridSpot, extend: boolean): GridDrag | undefined => {
  const before = findScene(id)
  const editing = before?.session.editing
  if (spot.kind === 'cell' && editing && canPoint(editing)) {
    const sheetId = before.sheet.id
    const point = activePoint(editing)
    const anchor = extend && point?.sheetId === sheetId ? point.anchor : spot
    return { kind: 'point', anchor, sheetId }
  }
  const anchor = settledScene(id)?.session.anchor
  if (!anchor) return
  switch (spot.kind) {
    case 'cell':
      return { kind: 'select', anchor: extend ? anchor : spot }
    case 'column':
      return { kind: 'columns', from: extend ? anchor.col : spot.col }
    case 'row':
      return { kind: 'rows', from: extend ? anchor.row : spot.row }
    case 'corner':
      selectRange(id, { row: 0, col: 0 }, { row: Number.POSITIVE_INFINITY, col: Number.POSITIVE_INFINITY })
  }
}

/** Handles each spot that a drag reaches, including the first. Returns the drag as it goes on. */
export const dragTo = (
  id: string,
  drag: GridDrag,
  spot: GridSpot,
  onPick?: (address: string) => void,
): GridDrag => {
  if (drag.kind === 'columns' && 'col' in spot) selectColumns(id, drag.from, spot.col)
  if (drag.kind === 'rows' && 'row' in spot) selectRows(id, drag.from, spot.row)
  if (spot.kind !== 'cell') return drag
  if (drag.kind === 'select') selectRange(id, drag.anchor, spot)
  if (drag.kind === 'pick') onPick?.(addressOf(normalizeRange(drag.anchor, spot)))
  if (drag.kind === 'point' && drag.sheetId === findScene(id)?.sheet.id) {
    setFormulaPointRange(id, { anchor: drag.anchor, focus: spot })
  }
  return drag.kind === 'fill' ? { ...drag, target: fillTargetAt(drag.source, spot) } : drag
}

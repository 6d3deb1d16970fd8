import { settledScene } from '@/frontend/worksheets/actions/mutateWorkbook'
import { setFormulaPointRange } from '@/frontend/worksheets/actions/pointing'
import { addressOf, findScene, type Scene, selectedRange } from '@/frontend/worksheets/actions/scene'
import { selectRange } from '@/frontend/worksheets/actions/selecting'
import { activePoint, canPoint } from '@/frontend/worksheets/formulaDraft'
import { type CellSelection, selectionOver } from '@/frontend/worksheets/session'
import { type CellCoord, type CellRange, isCoordInRange, normalizeRange } from '@/shared/worksheets/cellRange'
import { populatedBoundsWithin } from '@/shared/worksheets/cellRows'
import { findLastRow } from '@/shared/worksheets/movingRows/cellsOfRows'
import type { GridSpot } from './gridLayout'

export type GridDrag =
  | { kind: 'select' | 'pick'; from: GridSpot }
  | { kind: 'point'; from: GridSpot; sheetId: string }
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

/** Selects cells, or from a letter or a number on whole columns or rows. The corner stands for all. */
const selectSpots = (id: string, from: GridSpot, to: GridSpot): void => {
  if (from.kind === 'cell' && to.kind === 'cell') selectRange(id, from, to)
  if (from.kind === 'column' && 'col' in to) selectColumns(id, from.col, to.col)
  if (from.kind === 'row' && 'row' in to) selectRows(id, from.row, to.row)
  if (from.kind === 'corner') selectRows(id, 0, Number.POSITIVE_INFINITY)
}

/**
 * Whole columns or rows stand for what they hold, up to the formula if it stands in them itself, or else after it. Columns
 * begin with the sheet's first row and end with their list: then those of a list are as long, and its new rows count also
 * below a blank last cell.
 */
const filledPart = ({ sheet, session }: Scene, lines: CellRange): CellSelection | undefined => {
  const { editSheetId = sheet.id, editCoord: own = session.anchor } = session.editing ?? {}
  const isOwn = editSheetId === sheet.id && isCoordInRange(own, lines)
  const { startRow, endRow, startCol, endCol } = lines
  const isColumns = endCol < Infinity
  const parts = isColumns
    ? [{ endRow: own.row - 1 }, { startRow: own.row + 1 }]
    : [{ endCol: own.col - 1 }, { startCol: own.col + 1 }]
  for (const part of isOwn ? parts : [{}]) {
    const within = { ...lines, ...part }
    const filled = populatedBoundsWithin(sheet.cells, within)
    if (!filled) continue
    if (!isColumns) return selectionOver({ ...filled, startRow, endRow })
    const besides = populatedBoundsWithin(sheet.cells, { ...within, startCol: 0, endCol: Infinity }) ?? filled
    const lastRow = findLastRow(sheet, { row: filled.endRow, col: filled.endCol }, besides)
    return selectionOver({ ...besides, startCol, endCol, endRow: lastRow })
  }
}

/** What a formula reads when these spots are pointed at. */
const pointedCells = (scene: Scene, from: GridSpot, to: GridSpot): CellSelection | undefined => {
  if (from.kind === 'cell' && to.kind === 'cell') return { anchor: from, focus: to }
  const lastRow = (scene.sheet.totalsRowIndex ?? Infinity) - 1
  if (from.kind === 'column' && 'col' in to)
    return filledPart(scene, normalizeRange({ row: 0, col: from.col }, { row: lastRow, col: to.col }))
  if (from.kind === 'row' && 'row' in to)
    return filledPart(scene, normalizeRange({ row: from.row, col: 0 }, { row: to.row, col: Infinity }))
}

/** Handles a press, and returns the drag that it begins. */
export const pressAt = (id: string, spot: GridSpot, extend: boolean): GridDrag | undefined => {
  const before = findScene(id)
  const editing = before?.session.editing
  if (editing && canPoint(editing)) {
    const sheetId = before.sheet.id
    const point = activePoint(editing)
    const from = extend && point?.sheetId === sheetId ? { ...spot, ...point.anchor } : spot
    return { kind: 'point', from, sheetId }
  }
  const anchor = settledScene(id)?.session.anchor
  return anchor && { kind: 'select', from: extend ? { ...spot, ...anchor } : spot }
}

/** Handles each spot that a drag reaches, including the first. Returns the drag as it goes on. */
export const dragTo = (
  id: string,
  drag: GridDrag,
  spot: GridSpot,
  onPick?: (address: string) => void,
): GridDrag => {
  if (drag.kind === 'select') selectSpots(id, drag.from, spot)
  const scene = findScene(id)
  if (scene && (drag.kind === 'pick' || drag.kind === 'point')) {
    const pointed = pointedCells(scene, drag.from, spot)
    if (pointed && drag.kind === 'pick') onPick?.(addressOf(selectedRange(pointed)))
    if (pointed && drag.kind === 'point' && drag.sheetId === scene.sheet.id) setFormulaPointRange(id, pointed)
  }
  return drag.kind === 'fill' && spot.kind === 'cell'
    ? { ...drag, target: fillTargetAt(drag.source, spot) }
    : drag
}

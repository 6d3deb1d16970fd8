import type { CellSelection } from '@/frontend/worksheets/session'
import { updateWorkbook } from '@/frontend/worksheets/worksheetStore'
import type { CellCoord } from '@/shared/worksheets/cellRange'
import { cellAt } from '@/shared/worksheets/cellRows'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isPopulated } from '@/shared/worksheets/worksheetCell'
import { settledScene } from './mutateWorkbook'
import { findScene, findSheetByName, holdSelection, holdToSheet, isSameCell, updateSession } from './scene'

export interface JumpTarget {
  sheetName?: string
  start: CellCoord
  end?: CellCoord
}

export type Step = readonly [dRow: number, dCol: number]

export const selectRange = (id: string, anchor: CellCoord, focus: CellCoord = anchor): void => {
  const scene = findScene(id)
  if (scene) updateSession(id, holdSelection(scene.sheet, { anchor, focus }))
}

/** Selects, and scrolls to the corner that has moved. */
export const moveSelection = (id: string, selection: CellSelection): void => {
  const scene = findScene(id)
  const held = scene && holdSelection(scene.sheet, selection)
  if (held) updateSession(id, { ...held, sought: [held.focus] })
}

/** An unknown sheet name means the sheet that is shown. */
export const jumpToAddress = (id: string, { sheetName = '', start, end = start }: JumpTarget): void => {
  const scene = settledScene(id)
  if (!scene) return
  const sheet = findSheetByName(scene.workbook, sheetName) ?? scene.sheet
  const selection = holdSelection(sheet, { anchor: start, focus: end })
  updateWorkbook(id, {
    workbook: { ...scene.workbook, activeSheetId: sheet.id },
    session: { ...scene.session, ...selection, sought: [selection.anchor] },
  })
}

export const isCellPopulated = ({ cells }: OpenSheet, { row, col }: CellCoord): boolean =>
  isPopulated(cellAt(cells, row, col))

/** Within a block of data its far edge; else the next cell with data, or the edge of the sheet. */
const findJumpTarget = (sheet: OpenSheet, from: CellCoord, [dRow, dCol]: Step): CellCoord => {
  const after = ({ row, col }: CellCoord) => holdToSheet(sheet, { row: row + dRow, col: col + dCol })
  const isInBlock = isCellPopulated(sheet, from) && isCellPopulated(sheet, after(from))
  let cell = after(from)
  while (!isSameCell(cell, after(cell))) {
    if (isInBlock ? !isCellPopulated(sheet, after(cell)) : isCellPopulated(sheet, cell)) break
    cell = after(cell)
  }
  return cell
}

/** Where an arrow key leads: one cell on, or with Ctrl to the edge of the data. */
export const stepFrom = (sheet: OpenSheet, from: CellCoord, step: Step, jump = false): CellCoord =>
  jump
    ? findJumpTarget(sheet, from, step)
    : holdToSheet(sheet, { row: from.row + step[0], col: from.col + step[1] })

export const ARROW_STEPS: Partial<Record<string, Step>> = {
  ArrowUp: [-1, 0],
  ArrowDown: [1, 0],
  ArrowLeft: [0, -1],
  ArrowRight: [0, 1],
}

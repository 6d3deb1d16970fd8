import { scheduleDraftAutosave } from '@/frontend/worksheets/draftAutosave'
import { updateWorkbook } from '@/frontend/worksheets/worksheetStore'
import { clamp } from '@/shared/clamp'
import { cellAt } from '@/shared/worksheets/cellRows'
import { WORKSHEET_MAX_COL_WIDTH } from '@/shared/worksheets/limits'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { getCellDisplayText } from '@/shared/worksheets/worksheetCell'
import { changeSheet } from './mutateWorkbook'
import type { Scene } from './scene'
import { findScene } from './scene'

const MEASURED_CELLS = 401

/** Widths are saved with the workbook, but are no step to undo. */
const setWidths = (scene: Scene, widths: Record<number, number>): void => {
  const workbook = changeSheet(scene, { colWidths: { ...scene.sheet.colWidths, ...widths } })
  updateWorkbook(workbook.id, { workbook, dirty: true })
  scheduleDraftAutosave(workbook)
}

export const resizeColumn = (id: string, col: number, wanted: number): void => {
  const scene = findScene(id)
  if (scene) setWidths(scene, { [col]: clamp(Math.round(wanted), 52, WORKSHEET_MAX_COL_WIDTH) })
}

const fittingWidth = ({ cells }: OpenSheet, col: number): number => {
  let longest = 6
  for (let row = 0, measured = 0; row < cells.length && measured < MEASURED_CELLS; row++) {
    const cell = cellAt(cells, row, col)
    if (!cell) continue
    longest = Math.max(longest, getCellDisplayText(cell).length)
    measured += 1
  }
  return clamp(Math.round(longest * 7.4 + 26), 72, 420)
}

export const autoFitColumns = (id: string, first: number, last = first): void => {
  const scene = findScene(id)
  if (!scene) return
  const widths: Record<number, number> = {}
  for (let col = first; col <= last; col++) widths[col] = fittingWidth(scene.sheet, col)
  setWidths(scene, widths)
}

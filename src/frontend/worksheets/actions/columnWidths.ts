/*
 * Sets column widths, by hand, by content or for the totals row. Each way collects its widths by
 * column number and hands them over together, so that one change to the workbook marks it dirty
 * and schedules one autosave.
 */
import { scheduleDraftAutosave } from '@/frontend/worksheets/draftAutosave'
import { WS_DEFAULT_COL_WIDTH } from '@/frontend/worksheets/grid/gridLayout'
import { updateWorkbook } from '@/frontend/worksheets/worksheetStore'
import { clamp } from '@/shared/clamp'
import { WORKSHEET_MAX_COL_WIDTH } from '@/shared/worksheets/limits'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { getCellDisplayText } from '@/shared/worksheets/worksheetCell'
import { changeSheet } from './mutateWorkbook'
import { findScene, type Scene } from './scene'

/** How many cells are measured at either end of a column. */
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

/**
 * Estimates pixels from the number of characters: 20 give 20 * 7.4 + 26 = 174. Six would give 70
 * and are raised to 72; 54 would give 426 and are held at 420.
 */
const widthOf = (textLength: number): number => clamp(Math.round(textLength * 7.4 + 26), 72, 420)

/** Measures both ends of a long column: the totals are at the end. */
const fittingWidth = ({ cells }: OpenSheet, col: number): number => {
  // Rows without a cell in this column drop out. Up to 802 cells are all measured; beyond that the
  // first and last 401, which therefore never overlap.
  const filled = cells.flatMap((row) => row[col] ?? [])
  const measured =
    filled.length > 2 * MEASURED_CELLS
      ? [...filled.slice(0, MEASURED_CELLS), ...filled.slice(-MEASURED_CELLS)]
      : filled
  return widthOf(measured.reduce((longest, cell) => Math.max(longest, getCellDisplayText(cell).length), 6))
}

export const autoFitColumns = (id: string, first: number, last = first): void => {
  const scene = findScene(id)
  if (!scene) return
  const widths: Record<number, number> = {}
  for (let col = first; col <= last; col++) widths[col] = fittingWidth(scene.sheet, col)
  setWidths(scene, widths)
}

/** A total has more digits than what it adds up. */
export const widenForTotals = (id: string): void => {
  const scene = findScene(id)
  // Without a totals row the index is -1, which finds no row.
  const totals = scene?.sheet.cells[scene.sheet.totalsRowIndex ?? -1]
  if (!scene || !totals) return
  const widths: Record<number, number> = {}
  totals.forEach((cell, col) => {
    const needed = widthOf(getCellDisplayText(cell).length)
    // Only ever widens, so a width the user made larger is kept.
    if (needed > (scene.sheet.colWidths[col] ?? WS_DEFAULT_COL_WIDTH)) widths[col] = needed
  })
  // If every total fits, the workbook isn't marked dirty.
  if (Object.keys(widths).length > 0) setWidths(scene, widths)
}

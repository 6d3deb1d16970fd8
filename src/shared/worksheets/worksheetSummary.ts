/*
 * Condenses a workbook into the entry that lists show, by counting its cells and picking one
 * source to stand for all its sheets.
 */
import type { WorkbookDocument } from './workbookDocument'
import { isPopulated } from './worksheetCell'

/** A workbook as lists show it, without its cells. */
export interface WorksheetSummary {
  id: string
  connectionId: string
  name: string
  isDraft: boolean
  sheetCount: number
  totalPopulatedCells: number
  formulaCount: number
  sourceLabel?: string
  sourceRowCount?: number
  createdAt: string
  updatedAt: string
}

export interface WorksheetDraftResult {
  ok: true
  updatedAt: string
}

/**
 * A cell with a formula raises both counts, even while its result is empty.
 */
export const countWorkbookStats = (sheets: WorkbookDocument['sheets']) => {
  const stats = { totalPopulatedCells: 0, formulaCount: 0 }
  for (const { cells } of sheets)
    for (const key in cells) {
      const cell = cells[key]
      if (isPopulated(cell)) stats.totalPopulatedCells++
      if (cell?.formula) stats.formulaCount++
    }
  return stats
}

export const buildWorksheetSummary = (doc: WorkbookDocument): WorksheetSummary => {
  const { id, connectionId, name, isDraft, sheets, createdAt, updatedAt } = doc
  const bindings = sheets.flatMap(({ sourceBinding }) => sourceBinding ?? [])
  // The first source with a label wins, else the last one. With labels "", "Orders" and "Stock" it
  // is "Orders"; without bindings both source members are absent.
  const source = bindings.find(({ sourceLabel }) => sourceLabel) ?? bindings.at(-1)
  return {
    id,
    connectionId,
    name,
    isDraft,
    sheetCount: sheets.length,
    ...countWorkbookStats(sheets),
    ...(source && { sourceLabel: source.sourceLabel, sourceRowCount: source.rowCount }),
    createdAt,
    updatedAt,
  }
}

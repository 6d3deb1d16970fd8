import { parseCellKey } from '@/shared/worksheets/cellRange'
import { CellsDraft, NO_CELLS } from '@/shared/worksheets/cellRows'
import type { OpenSheet, OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { createBreaks } from './createBreaks'

const CELLS_AT_A_TIME = 1000

/** As `openWorkbook`, but in slices: a large one would hold up frames and keys for a second. */
export const openStoredWorkbook = async ({
  sheets,
  ...workbook
}: WorkbookDocument): Promise<OpenWorkbook> => {
  const takeBreak = createBreaks()
  const opened: OpenSheet[] = []
  for (const { cells, ...sheet } of sheets) {
    const draft = new CellsDraft(NO_CELLS)
    let count = 0
    for (const key in cells) {
      const place = parseCellKey(key)
      if (place) draft.set(place.row, place.col, cells[key])
      if (++count % CELLS_AT_A_TIME === 0) await takeBreak()
    }
    opened.push({ ...sheet, cells: draft.rows })
  }
  await takeBreak()
  return { ...workbook, sheets: opened }
}

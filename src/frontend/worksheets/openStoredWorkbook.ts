/*
 * Rebuilds an open workbook from stored pieces, yielding after each piece of cells. The workbook
 * piece must come before the cells, because it creates the drafts, one per sheet, that later
 * pieces fill by sheet index.
 */
import { parseCellKey } from '@/shared/worksheets/cellRange'
import { CellsDraft, NO_CELLS } from '@/shared/worksheets/cellRows'
import type { OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import type { WorkbookPiece } from '@/shared/worksheets/workbookPieces'

/** Like `openWorkbook`, but can pause after each piece. Null without pieces. */
export function* openStoredWorkbook(
  pieces: Iterable<WorkbookPiece>,
): Generator<undefined, OpenWorkbook | null> {
  let workbook: WorkbookDocument | undefined
  const drafts: CellsDraft[] = []
  for (const piece of pieces) {
    if ('workbook' in piece) {
      workbook = piece.workbook
      drafts.push(...workbook.sheets.map(() => new CellsDraft(NO_CELLS)))
      continue
    }
    for (const key in piece.cells) {
      // A key that does not parse, or a sheet index without a draft, is passed over without an
      // error.
      const place = parseCellKey(key)
      if (place) drafts[piece.sheetIndex]?.set(place.row, place.col, piece.cells[key])
    }
    yield
  }
  if (!workbook) return null
  const sheets = workbook.sheets.map((sheet, index) => ({ ...sheet, cells: drafts[index]?.rows ?? NO_CELLS }))
  return { ...workbook, sheets }
}

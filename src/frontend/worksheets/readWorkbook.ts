/*
 * Puts a stored workbook together from the pieces in which it arrives. The pieces are fetched in
 * the workbook's turn, but joined after it, with a chance to pause after each piece.
 */
import { runWithBreaks } from '@/frontend/common/createBreaks'
import { workbench } from '@/frontend/shell/workbench'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import type { WorkbookPiece } from '@/shared/worksheets/workbookPieces'
import { inWorksheetTurn } from './worksheetTurns'

function* join(pieces: readonly WorkbookPiece[]): Generator<undefined, WorkbookDocument | null> {
  let workbook: WorkbookDocument | null = null
  for (const piece of pieces) {
    // The workbook's own piece must come before those with cells: cells without a sheet to go to
    // are dropped silently.
    if ('workbook' in piece) workbook = piece.workbook
    else Object.assign(workbook?.sheets[piece.sheetIndex]?.cells ?? {}, piece.cells)
    yield
  }
  return workbook
}

/** For a look into a stored workbook that isn't opened. Null when there is none. */
export const readWorkbook = async (id: string, isDraft: boolean): Promise<WorkbookDocument | null> =>
  runWithBreaks(join(await inWorksheetTurn(id, () => workbench.worksheets.open(id, isDraft))))

/*
 * Lets tests work on worksheets through cell addresses such as "B2" or "A1:C3" instead of
 * coordinates. A test first resets the page and sets the back end's answers, then opens a blank
 * workbook or one filled with orders, and gets a driver for it. The driver goes through the same
 * store and actions as the program and looks up the current scene for each call.
 */
import { type HandlersOf, RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { useToasts } from '@/frontend/ui/overlay/toast'
import { setCellInput, startCellEdit } from '@/frontend/worksheets/actions/editing'
import { addressOf, findScene, heightOf, selectedRange, widthOf } from '@/frontend/worksheets/actions/scene'
import { selectRange } from '@/frontend/worksheets/actions/selecting'
import type { GridSnapshotPayload } from '@/frontend/worksheets/gridSnapshotPayload'
import { getEditableCellText, selectionOver } from '@/frontend/worksheets/session'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import type { CellCoord, CellRange } from '@/shared/worksheets/cellRange'
import { cellAt } from '@/shared/worksheets/cellRows'
import { parseQualifiedRangeRef } from '@/shared/worksheets/references'
import { getCellDisplayText } from '@/shared/worksheets/worksheetCell'

/** A page without open workbooks, over a back end that answers so. Drafts are accepted. */
export const startWorksheets = (answers: Partial<HandlersOf<'worksheets'>> = {}) => {
  const requests = new RequestTable()
  // The given answers are spread last, so a test can replace `saveDraft` as well, for instance to
  // make saving fail.
  requests.handle('worksheets', { saveDraft: () => ({ ok: true, updatedAt: '' }), ...answers })
  answerPageWith(requests)
  // `true` replaces the whole state instead of merging, so no toast of an earlier test is left.
  useToasts.setState([], true)
  useWorksheetStore.getState().resetForDisconnect()
}

export const rangeAt = (address: string): CellRange => {
  // A single cell is written as a range of itself: "B2" is parsed as "B2:B2".
  const range = parseQualifiedRangeRef(address.includes(':') ? address : `${address}:${address}`)
  if (!range) throw new Error(`${address} is no address.`)
  const { startRow, startCol, endRow, endCol } = range
  return { startRow, startCol, endRow, endCol }
}

export const coordAt = (address: string): CellCoord => selectionOver(rangeAt(address)).anchor

/** An open workbook, worked on by addresses. */
export const driveWorkbook = (id: string) => {
  // Looked up anew each time, because sheets are replaced and not changed in place; a scene that
  // was kept would show old cells.
  const scene = () => {
    const found = findScene(id)
    if (!found) throw new Error('The workbook is closed.')
    return found
  }
  const cellsOf = (address: string) => {
    const range = rangeAt(address)
    // Counts through the range row by row. In A1:B2, which is two wide, index 2 is one row down
    // and zero columns across: A2. Empty cells keep their place in the list.
    return Array.from({ length: heightOf(range) * widthOf(range) }, (_, at) =>
      cellAt(
        scene().sheet.cells,
        range.startRow + Math.floor(at / widthOf(range)),
        range.startCol + (at % widthOf(range)),
      ),
    )
  }
  return {
    id,
    scene,
    // For a range, its top left cell.
    cell: (address: string) => cellsOf(address)[0],
    /** What the cells show, in reading order. */
    shown: (address: string) => cellsOf(address).map(getCellDisplayText),
    /** What an edit of them would begin with. */
    typed: (address: string) => cellsOf(address).map(getEditableCellText),
    selected: () => addressOf(selectedRange(scene().session)),
    select: (address: string) => {
      const { anchor, focus } = selectionOver(rangeAt(address))
      selectRange(id, anchor, focus)
    },
    enter: (inputs: Record<string, string>) => {
      // One input after the other, in the order of the record, so a later one finds the earlier
      // ones entered.
      for (const [address, input] of Object.entries(inputs)) setCellInput(id, coordAt(address), input)
    },
    /** Begins an edit and leaves it open. */
    type: (address: string, text?: string) => startCellEdit(id, coordAt(address), text),
  }
}

export const openBlank = (inputs: Record<string, string> = {}) => {
  const sheet = driveWorkbook(useWorksheetStore.getState().createAndOpenBlank('shop').id)
  sheet.enter(inputs)
  return sheet
}

export const ORDER_COLUMNS = [
  { name: 'name', dataType: 'text' },
  { name: 'items', dataType: 'integer' },
]

/** "order 1" with 1 item, and so on. */
export const orders = (count: number) =>
  Array.from({ length: count }, (_, at) => ({ name: `order ${at + 1}`, items: at + 1 }))

/** A header in A1:B1, and the orders below it. */
export const openOrders = (count: number, more: Partial<GridSnapshotPayload> = {}) => {
  const source = { sourceKind: 'table', sourceLabel: 'Orders', tableName: 'Orders' } as const
  // `more` comes last and can replace the source, the columns or the rows.
  const payload = { ...source, columns: ORDER_COLUMNS, rows: orders(count), ...more }
  return driveWorkbook(useWorksheetStore.getState().createAndOpenFromGrid(payload, 'shop', 'Shop').id)
}

/*
 * Checks the copy-on-write cell rows, then what is built on them: the stored form, the populated
 * bounds and the selection statistics. Each test makes its own sheet from A1 names, so none
 * depends on another.
 */
import { expect, test } from 'vitest'
import { cellAt, withCells } from './cellRows'
import { getSheetPopulatedBounds, openWorkbook, toWorkbookDocument } from './openWorkbook'
import { computeSelectionStats } from './selectionStats'
import { sheetOf, withEntries, workbookOf } from './testing/workbooks'

test('a change copies its own rows and leaves the old state whole', () => {
  const before = sheetOf({ A1: 1, A2: 2 })
  const after = withEntries(before, { A2: undefined, C9: 3 })
  // Only rows 1 and 8 were written, so row 0 must be the very same object; an equal copy would
  // fail `toBe`.
  expect(after.cells[0]).toBe(before.cells[0])
  expect(cellAt(before.cells, 1, 0)).toEqual({ value: { kind: 'number', value: 2 } })
  expect(cellAt(after.cells, 1, 0)).toBeUndefined()
  // Emptying an empty place returns from `set` before any row is copied, so the draft does not
  // grow to row 500.
  expect(withCells(after.cells, (draft) => draft.set(500, 5, undefined))).toBe(after.cells)
})

test('a workbook comes back from its stored form', () => {
  const workbook = workbookOf(sheetOf({ C5: 'x', A1: '=C5' }))
  const doc = toWorkbookDocument(workbook)
  // The keys follow reading order, although C5 was entered before A1.
  expect(Object.keys(doc.sheets[0]!.cells)).toEqual(['0:0', '4:2'])
  expect(openWorkbook(doc)).toEqual(workbook)
})

test('a format alone lies outside the populated bounds', () => {
  const formatted = sheetOf({ A1: { format: { bold: true } } })
  expect(getSheetPopulatedBounds(formatted)).toBeUndefined()
  // D3 gives the top and right edges (row 2, column 3), C7 the bottom and left ones (row 6, column
  // 2).
  expect(getSheetPopulatedBounds(withEntries(formatted, { D3: '=A1', C7: "'" }))).toEqual({
    startRow: 2,
    startCol: 2,
    endRow: 6,
    endCol: 3,
  })
})

test('the statistics of a selection count everything and add only numbers', () => {
  const sheet = sheetOf({ A1: 2, A2: 'text', A3: '2024-01-01', A4: 6, B1: 100 })
  const stats = (startRow: number, endRow: number) =>
    computeSelectionStats(sheet, { startRow, endRow, startCol: 0, endCol: 0 })
  // The range is upside down and runs far past the last row. Text and date count, but only 2 and 6
  // are added.
  expect(stats(49_999, 0)).toEqual({ count: 4, numericCount: 2, sum: 8, avg: 4, min: 2, max: 6 })
  expect(stats(1, 2)).toEqual({ count: 2, numericCount: 0, sum: 0 })
})

test('the sum of a selection is 0 when its numbers cancel each other out', () => {
  const sheet = sheetOf({ A1: 10.1, A2: 20.2, A3: -30.3 })
  // Added in turn as doubles, these numbers leave about -3.6e-15 instead of 0.
  expect(computeSelectionStats(sheet, { startRow: 0, endRow: 2, startCol: 0, endCol: 0 }).sum).toBe(0)
})

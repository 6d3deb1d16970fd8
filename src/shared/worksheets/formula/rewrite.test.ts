/*
 * Checks how the text of a formula changes when it is copied, when rows, columns or sheet names
 * change around it, and when "$" marks are cycled, and which cells it is seen to refer to. The
 * expected texts also show what must stay as typed, lower case included.
 */
import { expect, test } from 'vitest'
import { moveCells } from '@/shared/worksheets/structuralEdits'
import { sheetOf } from '@/shared/worksheets/testing/workbooks'
import {
  cycleReferenceAbsolute,
  extractFormulaRefSpans,
  rewriteFormulaForStructuralEdit,
  shiftFormulaRefs,
} from './rewrite'

// One corner above row 1 breaks the whole range. The limits apply only in a direction in which a
// reference moves, so row 100000 survives a copy to the right.
test.each([
  ['=A1+$B$1+C$1+$E1', 2, 1, '=B3+$B$1+D$1+$E3'],
  ['=SUM($A$1:A3)', 1, 0, '=SUM($A$1:A4)'],
  ['=SUM(A1:A3)', -1, 0, '=SUM(#REF!)'],
  ['=GR1', 0, 1, '=#REF!'],
  ["='sales'!a1", 1, 0, '=sales!A2'],
  ['=SUM(A1:A3', 1, 0, '=SUM(A1:A3'],
  ['=VLOOKUP(A2,Data!$A$1:$B$100000,2,FALSE)', 1, 0, '=VLOOKUP(A3,Data!$A$1:$B$100000,2,FALSE)'],
  ['=SUM(A1:A100000)', 0, 1, '=SUM(B1:B100000)'],
])('%s copied by %i rows and %i columns is %s', (formula, rows, cols, copy) => {
  expect(shiftFormulaRefs(formula, rows, cols)).toBe(copy)
})

// Deleting rows 5 and 6 leaves A5:A10 with its last four rows, now A5:A8, while A5:A6 loses all it
// had. An end in the last row of the grid stays there when rows are put in.
test.each([
  ['=a4+a5+$A$7', '=a4+A7+$A$9', '=a4+#REF!+$A$5'],
  ['=SUM(A1:A4)', '=SUM(A1:A4)', '=SUM(A1:A4)'],
  ['=SUM(A2:A10)', '=SUM(A2:A12)', '=SUM(A2:A8)'],
  ['=SUM(A5:A10)', '=SUM(A7:A12)', '=SUM(A5:A8)'],
  ['=SUM(B$6:A2)', '=SUM(B$8:A2)', '=SUM(B$4:A2)'],
  ['=SUM(A5:A6)', '=SUM(A7:A8)', '=SUM(#REF!)'],
  ['=SUM(A1:A1048576)', '=SUM(A1:A1048576)', '=SUM(A1:A1048574)'],
  ['=Other!A5+SHEET1!A9', '=Other!A5+SHEET1!A11', '=Other!A5+SHEET1!A7'],
])('%s is %s with two rows put in at row 5, and %s with two taken out', (formula, inserted, deleted) => {
  // The edit counts rows from 0, so atRow 4 is row 5.
  const after = (kind: 'insert_rows' | 'delete_rows') =>
    rewriteFormulaForStructuralEdit(formula, 'Sheet1', { kind, sheetName: 'Sheet1', atRow: 4, count: 2 })
  expect([after('insert_rows'), after('delete_rows')]).toEqual([inserted, deleted])
})

// Cells and formulas get the same edit and have to agree: what was in C1 is in B1 afterwards, for
// both.
test('a deleted column takes its cells, its width and the references to it', () => {
  const edit = { kind: 'delete_cols', sheetName: 'Sheet1', atCol: 1, count: 1 } as const
  const sheet = { ...sheetOf({ A1: 1, B1: 2, C1: 3 }), colWidths: { 0: 60, 1: 70, 2: 80 } }
  expect(moveCells(sheet, edit)).toEqual({ ...sheetOf({ A1: 1, B1: 3 }), colWidths: { 0: 60, 1: 80 } })
  expect(rewriteFormulaForStructuralEdit('=SUM(A1:C1)+B1', 'Sheet1', edit)).toBe('=SUM(A1:B1)+#REF!')
})

// The bare a1 stays although the formula stands on the renamed sheet.
test('a renamed sheet is followed only where it is named', () => {
  const edit = { kind: 'rename_sheet', oldName: 'Data', newName: '2024 Data' } as const
  expect(rewriteFormulaForStructuralEdit('=sum(data!a1:b2)+a1+Data2!A1', 'Data', edit)).toBe(
    "=sum('2024 Data'!A1:B2)+a1+Data2!A1",
  )
})

// The semicolon stops the tokenizer, but the tokens before it are enough. The reference starts at
// 5, so caret 6 is within it on every turn.
test('the reference at the caret cycles through its "$" marks, also in a broken formula', () => {
  const seen = ['=SUM(A1:B2;']
  for (let turn = 0; turn < 4; turn++) seen.push(cycleReferenceAbsolute(seen[turn]!, 6).formula)
  expect(seen.slice(1)).toEqual(['=SUM($A$1:B2;', '=SUM(A$1:B2;', '=SUM($A1:B2;', '=SUM(A1:B2;'])
  expect(cycleReferenceAbsolute('=SUM(A1:B2)', 8)).toEqual({
    formula: '=SUM(A1:$B$2)',
    cursorStart: 8,
    cursorEnd: 12,
  })
})

// Rows count from 0 and the lower comes first, so A9:A2 starts at 1 and ends at 8.
test('the references of a formula are found while it is still being typed', () => {
  expect(extractFormulaRefSpans('=SUM(A9:A2,Data!B1')).toEqual([
    { startRow: 1, endRow: 8, startCol: 0, endCol: 0, start: 5, end: 10, isRange: true },
    { sheetName: 'Data', startRow: 0, endRow: 0, startCol: 1, endCol: 1, start: 11, end: 18, isRange: false },
  ])
})

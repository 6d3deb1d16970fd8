/*
 * Refreshes small bound sheets through applySourceRefresh, recalculates them, and checks formulas,
 * shown values and the outcome's counts. The starting sheets come from the same path: snapshot
 * refreshes an empty bound sheet, and model adds formulas and a totals row to such a snapshot. A
 * test then changes cells through withEntries where it needs to, refreshes again and reads the
 * result by address.
 */
import { expect, test } from 'vitest'
import type { RowValues } from '@/shared/data/cellValue'
import { recalculateWorkbook } from './calculation/recalculate'
import type { OpenSheet } from './openWorkbook'
import { applySourceRefresh } from './sourceRefresh'
import { cellOf, type Entries, sheetOf, shownAt, withEntries, workbookOf } from './testing/workbooks'

/**
 * Amounts run from 1 to count, so a total is easy to check: 10 rows give 55 and 13 give 91.
 */
const sales = (count: number): RowValues[] =>
  Array.from({ length: count }, (_, index) => ({ item: `item ${index + 1}`, amount: index + 1 }))

/**
 * The refreshed sheet goes first in the workbook, because the result is read from index 0. Column
 * names and types come from the first row alone, so no rows means no columns.
 */
const refresh = (sheet: OpenSheet, rows: RowValues[], ...others: OpenSheet[]) => {
  const columns = Object.entries(rows[0] ?? {}).map(([name, value]) => ({
    name,
    dataType: typeof value === 'number' ? 'int' : 'text',
  }))
  const outcome = applySourceRefresh({
    workbook: workbookOf(sheet, ...others),
    sheetId: sheet.id,
    columns,
    rows,
  })
  // The outcome's workbook has formulas without fresh results, so shown values can be read only
  // after this.
  const workbook = recalculateWorkbook(outcome.workbook)
  return {
    ...outcome,
    sheet: workbook.sheets[0]!,
    formulas: (...addresses: string[]) => addresses.map((at) => cellOf(workbook, at)?.formula?.raw),
    shown: (...addresses: string[]) => addresses.map((at) => shownAt(workbook, at)),
    workbook,
  }
}

/** The rows under a header in row 1. */
const snapshot = (rows: RowValues[]): OpenSheet => {
  const names = Object.keys(rows[0]!)
  // The block starts as a bare header row with rowCount 0, and the refresh below fills it. At
  // least one row is needed, since the names come from the first.
  const sourceBinding = {
    id: 'src',
    connectionId: 'connection-1',
    connectionName: 'Shop',
    sourceKind: 'table',
    sourceLabel: 'sales',
    tableName: 'sales',
    hasHeaderRow: true,
    startRow: 0,
    startCol: 0,
    endRow: 0,
    endCol: names.length - 1,
    columns: names.map((name, colOffset) => ({
      name,
      colOffset,
      sqlType: '',
      inferredFormat: 'general' as const,
    })),
    rowCount: 0,
    truncated: false,
    capturedAt: '',
  } as const
  return refresh({ ...sheetOf({}), sourceBinding }, rows).sheet
}

/**
 * Index 0 is sheet row 2, so the default lastRow of 11 gives ten entries, rows 2 to 11.
 */
const filledDown = (letter: string, formula: (row: number) => string, lastRow = 11): Entries =>
  Object.fromEntries(
    Array.from({ length: lastRow - 1 }, (_, index) => [`${letter}${index + 2}`, formula(index + 2)]),
  )

/** Data in rows 2 to 11, totals in row 12. */
const model = (): OpenSheet => ({
  ...withEntries(snapshot(sales(10)), {
    ...filledDown('C', (row) => `=SUM($B$2:B${row})`),
    ...filledDown('D', (row) => `=B${row}/B$12`),
    ...filledDown('E', (row) => `=SUM(B${row}:C${row})/SUM($B$2:$B$11)`),
    ...filledDown('F', () => '=1', 8),
    B12: '=SUM(B2:B11)',
  }),
  totalsRowIndex: 11,
})

test('new rows extend totals and modelled columns, and leave the old last row what it was', () => {
  const after = refresh(model(), sales(13), sheetOf({ A11: '=SUM(Sheet1!B2:B11)' }, 'Summary'))
  expect(after.formulas('C11', 'D11', 'E11')).toEqual([
    '=SUM($B$2:B11)',
    '=B11/B$15',
    '=SUM(B11:C11)/SUM($B$2:$B$14)',
  ])
  // Column F was filled only down to row 8, so it is no modelled column and row 14 gets nothing
  // there.
  expect(after.formulas('C14', 'D14', 'E14', 'F14')).toEqual([
    '=SUM($B$2:B14)',
    '=B14/B$15',
    '=SUM(B14:C14)/SUM($B$2:$B$14)',
    undefined,
  ])
  expect([...after.shown('A14', 'B15'), shownAt(after.workbook, 'A11', 1)]).toEqual(['item 13', '91', '91'])
  // Indexes count from 0: the totals row goes from 11 to 14, which is row 15 in the formulas, and
  // 2, 3 and 4 are columns C, D and E.
  expect(after).toMatchObject({ addedRows: 3, autoFilledColumns: [2, 3, 4], totalsRowShiftedTo: 14 })
  expect(after.sheet.sourceBinding).toMatchObject({ endRow: 13, rowCount: 13 })
})

test('lost rows go with all that stood in them', () => {
  const after = refresh(model(), sales(6))
  expect(after.formulas('B8', 'D7', 'C8')).toEqual(['=SUM(B2:B7)', '=B7/B$8', undefined])
  expect(after).toMatchObject({ removedRows: 4, totalsRowShiftedTo: 7 })
})

// AMOUNT still matches amount and takes over its column. The inserted stock column moves =B2*2
// from C to D, where it shows 10, and the note from Z to AA, hence 27 columns.
test('a new column pushes the model to the right, and a vanished one keeps its place and last values', () => {
  const before = withEntries(snapshot(sales(1)), { C2: '=B2*2', Z2: 'note', B2: { format: { bold: true } } })
  const after = refresh(before, [{ AMOUNT: 5, stock: 1234 }])
  expect(after.shown('A1', 'A2', 'B1', 'C1', 'C2', 'D2')).toEqual([
    'item',
    'item 1',
    'AMOUNT',
    'stock',
    '1,234',
    '10',
  ])
  expect(cellOf(after.workbook, 'B2')).toMatchObject({ format: { bold: true }, isSourceCell: true })
  expect(after).toMatchObject({ addedColumns: ['stock'], removedColumns: ['item'], sheet: { colCount: 27 } })
})

test('a refresh counts the changed cells that show other values again', () => {
  const changed = withEntries(snapshot(sales(3)), {
    A1: { value: { kind: 'string', value: 'mine' }, isSourceCell: false },
    B2: { value: { kind: 'number', value: 1 }, isSourceCell: false },
    B3: { format: { bold: true }, isSourceCell: false },
    B4: '=1+1',
  })
  // B2 already shows the 1 that the source sends, so only A1, B3 and B4 count.
  expect(refresh(changed, sales(4)).restoredCells).toBe(3)
})

test('columns that differ only in case stay apart', () => {
  // The new row names id first, so this also shows that values follow the exact name and not the
  // position.
  expect(refresh(snapshot([{ ID: 1, id: 2 }]), [{ id: 4, ID: 3 }]).shown('A2', 'B2')).toEqual(['3', '4'])
})

test.each<[string, Entries, number?]>([
  ['formulas', filledDown('C', (row) => `=B${row}*2`), 11],
  ['nothing', {}, 11],
  [
    'formats',
    Object.fromEntries(
      Object.keys(filledDown('B', String)).map((at) => [at, { format: {}, isSourceCell: true }]),
    ),
  ],
])('a workbook shared without its data refills the rows that kept %s', (_, entries, totalsRowIndex) => {
  const { sourceBinding } = snapshot(sales(10))
  const stripped = {
    ...sheetOf({ ...entries, B12: '=SUM(B2:B11)' }),
    totalsRowIndex,
    sourceBinding: { ...sourceBinding!, rowCount: 0, endRow: 0 },
  }
  // With rowCount 0 the old number of rows has to be worked out from what the sheet kept. Finding
  // ten makes both differences 0 and leaves the total in B12.
  const after = refresh(stripped, sales(10))
  expect([after.addedRows, after.removedRows, ...after.shown('B12')]).toEqual([0, 0, '55'])
})

test('a refresh takes no more than a workbook can be saved with', () => {
  const row = Object.fromEntries(Array.from({ length: 200 }, (_, col) => [`c${col}`, col]))
  // The 2499 rows and the header make 2500 rows of 200 columns, or 500,000 cells; the last fetched
  // row is dropped.
  const after = refresh(snapshot([row]), Array(2500).fill(row))
  expect(after.sheet.sourceBinding).toMatchObject({ rowCount: 2499, truncated: true })
})

test('a sheet without a source cannot be refreshed', () => {
  expect(() => refresh(sheetOf({}), [])).toThrow('Sheet "Sheet1" does not have a SourceRangeBinding')
})

/*
 * Checks what happens around the cells when rows and columns come and go: the source's block,
 * totals, frozen rows, widths and calculated columns. Small sheets are built with the helpers,
 * changed through the actions, and compared with addresses, formulas or shown text. Locked and
 * unlocked sheets are put through the same change where the lock matters.
 */
import { beforeEach, expect, test } from 'vitest'
import { openBlank, openOrders, startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import { cellAt } from '@/shared/worksheets/cellRows'
import { autoFitColumns, resizeColumn } from './columnWidths'
import { addCalculatedColumn, addTotalsRow, proposeFormula } from './modeling'
import { addressOf } from './scene'
import { toggleSourceLock } from './sourceLock'
import { deleteColumn, deleteRow, insertColumn, insertRow } from './structure'

beforeEach(() => startWorksheets())

/** The source's block and its data rows, the total of column B, and the frozen rows. */
const shapeOf = ({ scene }: ReturnType<typeof openOrders>) => {
  // Without a totals row the index falls back to -1, where no cell is found, so the formula comes
  // out undefined.
  const { sourceBinding: block, totalsRowIndex = -1, frozenRows, cells } = scene().sheet
  return [
    block && addressOf(block),
    block?.rowCount,
    cellAt(cells, totalsRowIndex, 1)?.formula?.raw,
    frozenRows,
  ]
}

// Change, whether the lock lets it through, and the shape after it. The start is A1:B11 with ten
// rows, one frozen row and the total in B12. Two rows on top give A3:B13 and three frozen rows,
// since the new ones come in above the frozen one. For the inserted column the formula is
// undefined because column B is then the new blank one.
test.each<[string, (id: string) => void, boolean, unknown[]]>([
  ['a row inserted inside', (id) => insertRow(id, 5), false, ['A1:B12', 11, '=SUM(B2:B12)', 1]],
  ['rows inserted on top', (id) => insertRow(id, 0, 2), true, ['A3:B13', 10, '=SUM(B4:B13)', 3]],
  ['a row inserted above the totals', (id) => insertRow(id, 11), true, ['A1:B11', 10, '=SUM(B2:B12)', 1]],
  ['the header deleted', (id) => deleteRow(id, 0), false, ['A1:B10', 9, '=SUM(B1:B10)', 0]],
  ['the last rows deleted with the totals', (id) => deleteRow(id, 9, 5), false, ['A1:B9', 8, undefined, 1]],
  ['the whole block deleted', (id) => deleteRow(id, 0, 11), false, [undefined, undefined, '=SUM(#REF!)', 0]],
  ['a column inserted inside', (id) => insertColumn(id, 1), false, ['A1:C11', 10, undefined, 1]],
  ['the totals deleted', (id) => deleteRow(id, 11), true, ['A1:B11', 10, undefined, 1]],
])('block, totals and frozen rows follow %s', (_, change, isAllowedWhenLocked, shape) => {
  // Two equal sheets, so that the shape of the locked one before the change serves for both.
  const [free, locked] = [openOrders(10), openOrders(10)]
  // The totals are added before the lock goes on, so both sheets have them.
  for (const { id } of [free, locked]) addTotalsRow(id)
  const before = shapeOf(locked)
  toggleSourceLock(locked.id)
  for (const { id } of [free, locked]) change(id)
  // A change that the lock refuses must leave the shape as it was.
  expect([shapeOf(free), shapeOf(locked)]).toEqual([shape, isAllowedWhenLocked ? shape : before])
})

test('a row put in above the total counts in all shares, also those that were typed row by row', () => {
  const shares = { B1: '=A1/SUM(A1:A3)', B2: '=A2/SUM(A1:A3)', B3: '=A3/SUM(A1:A3)' }
  const sheet = openBlank({ A1: '1', A2: '2', A3: '1', A4: '=SUM(A1:A3)', ...shares })
  // Index 3 is the row of the total, so the new row comes in right above it and belongs to what is
  // summed.
  insertRow(sheet.id, 3)
  sheet.enter({ A4: '4' })
  // The sum is now 1 + 2 + 1 + 4 = 8, which makes the shares 1/8, 2/8 and 1/8.
  expect(sheet.shown('B1:B3')).toEqual(['0.125', '0.25', '0.125'])
})

test('the columns of the source are still found after others have come and gone', () => {
  const { id, scene } = openOrders(1)
  // A column's offset counts from the left edge of the block, not of the sheet.
  const offsets = () =>
    scene().sheet.sourceBinding?.columns.map(({ name, colOffset }) => `${name} ${colOffset}`)
  insertColumn(id, 0)
  // By now the block starts at column 1 and `items` lies at 2, so the two new columns push it to
  // 4, which is offset 3.
  insertColumn(id, 2, 2)
  expect(offsets()).toEqual(['name 0', 'items 3'])
  // Takes the blank column, `name` and one of the two inserted columns. The block then starts at 0
  // and `items` lies at 1.
  deleteColumn(id, 0, 3)
  expect([offsets(), scene().sheet.sourceBinding?.startCol]).toEqual([['items 1'], 0])
})

test('a sheet keeps one line at least, and its limits at most', () => {
  const { id, scene } = openBlank()
  // A request for all lines is refused as a whole, not cut down to leave one, so there is nothing
  // to undo.
  deleteRow(id, 0, 100)
  deleteColumn(id, 0, 26)
  expect(scene().session.undoStack).toEqual([])
  // Insertions, in contrast, are cut to the room that is left.
  insertRow(id, 0, 60_000)
  insertColumn(id, 0, 500)
  expect(scene().sheet).toMatchObject({ rowCount: 50_000, colCount: 200 })
})

test('totals suit their columns, and are written once', () => {
  // Money is added, 5 + 6 = 11, and percentages are averaged, 10 and 20 to 15. The second call
  // leaves row 5 blank.
  const sheet = openBlank({ A1: 'a', A2: 'x', B2: 'x', C2: '$5', D2: '10%', E2: 'x', C3: '$6', D3: '20%' })
  addTotalsRow(sheet.id)
  addTotalsRow(sheet.id)
  expect([sheet.shown('A4:E4'), sheet.shown('A5'), sheet.selected()]).toEqual([
    ['Totals', '1', '$11.00', '15.0%', ''],
    [''],
    'A4:E4',
  ])
})

test('a calculated column reads the columns that were meant when it was typed', () => {
  const sheet = openOrders(2)
  // `B2` is meant as the sheet stands before the insertion. The new column takes the place of B,
  // so the formula has to become `=C2*10`.
  const column = { headerName: ' ', formula: 'B2*10', numberFormat: 'general' } as const
  addCalculatedColumn(sheet.id, column, 1)
  expect([sheet.typed('B1:B4'), sheet.shown('B3')]).toEqual([['Calculated', '=C2*10', '=C3*10', ''], ['20']])
  toggleSourceLock(sheet.id)
  // Under the lock a column may not split the block, so it goes to D, right of it. Nothing that
  // the formula reads moves, and `B2` stays.
  addCalculatedColumn(sheet.id, column, 1)
  expect([sheet.selected(), sheet.typed('D2')]).toEqual(['D2', ['=B2*10']])
})

test('a calculated column joins the data, and not a list beside them', () => {
  const sheet = openOrders(3)
  sheet.enter({ D1: 'who', D2: 'Ada', E1: 'paid', E2: '5' })
  addCalculatedColumn(sheet.id, { headerName: 'x', formula: '=B2*2', numberFormat: 'general' })
  // The new column takes C, and the list beside it moves one to the right, so a blank column still
  // parts them.
  expect([sheet.shown('C1:C4'), sheet.shown('D2:F2')]).toEqual([
    ['x', '2', '4', '6'],
    ['', 'Ada', '5'],
  ])
})

test('a calculated column joins a single row of data, and not a wider list below it', () => {
  const sheet = openBlank({ A1: 'paid', A2: '5', A4: '1', B4: '2', C4: '3', A5: '4', B5: '5', C5: '6' })
  addCalculatedColumn(sheet.id, { headerName: 'x', formula: '=A2*2', numberFormat: 'general' })
  expect(sheet.shown('B1:B2')).toEqual(['x', '10'])
})

test('rows put in above hand-written totals are added up, and running totals stay what they were', () => {
  const sheet = openBlank({
    ...{ A1: '1', A2: '2', A3: '=SUM(A1:A2)', A4: '=AVERAGE(A1:A2)' },
    ...{ B1: '=SUM(A$1:A1)', B2: '=SUM(A$1:A2)', D2: '=SUM(A1:A2)' },
  })
  // B2 and D2 read the same two cells, but B2 starts from a pinned `A$1` like the running total
  // above it. It stays 3, while D2 takes in the new 6 and shows 9. The average becomes 9 / 3 = 3.
  insertRow(sheet.id, 2)
  sheet.enter({ A3: '6' })
  expect(sheet.shown('A1:B5')).toEqual(['1', '1', '2', '3', '6', '', '9', '', '3', ''])
  expect(sheet.shown('D2')).toEqual(['9'])
})

test('a calculated column is proposed from the columns of numbers that exist', () => {
  const { scene } = openBlank({
    A1: 'id',
    B1: 'net',
    C1: 'who',
    D1: 'tax',
    A2: '1',
    B2: '5',
    C2: 'x',
    D2: '2',
  })
  // The numbers under `id` and the text under `who` are passed over.
  expect(proposeFormula(scene().sheet)).toBe('=B2-D2')
})

test('widths keep within their bounds and are no step to undo', () => {
  const { id, scene } = openBlank({ D9: 'x'.repeat(20), E1: 'x'.repeat(60) })
  resizeColumn(id, 0, 30)
  resizeColumn(id, 1, 1000)
  autoFitColumns(id, 2, 4)
  // Resizing is held between 52 and 480. A fitted blank column gets 72, and sixty characters get
  // 420.
  expect(scene().sheet.colWidths).toEqual({ 0: 52, 1: 480, 2: 72, 3: 174, 4: 420 })
  expect(scene().session.undoStack).toHaveLength(2)
})

test('a total is seen whole, also in a column that was fitted', () => {
  // The total has more digits than any single price, so a width fitted to the prices alone would
  // be too narrow.
  const { id, scene, shown } = openOrders(1000, {
    columns: [
      { name: 'name', dataType: 'text' },
      { name: 'price', dataType: 'money' },
    ],
    rows: Array.from({ length: 1000 }, () => ({ name: 'order', price: 123_456.78 })),
  })
  addTotalsRow(id)
  expect([shown('B1002'), scene().sheet.colWidths[1]]).toEqual([['$123,456,780.00'], 137])
  resizeColumn(id, 1, 60)
  autoFitColumns(id, 1)
  expect(scene().sheet.colWidths[1]).toBe(137)
})

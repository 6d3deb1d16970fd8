/*
 * Runs whole refreshes on small workbooks and compares what a user would then see: cell texts,
 * formulas, kept rows and the columns reported as left behind or uncertain. A stock sheet is first
 * filled by a refresh of its own, then the user's entries are typed beside it, and a second
 * refresh with other rows does what the test is about. Rows are compared as lines of text, in
 * which an empty cell shows only as an extra space.
 */
import { expect, test } from 'vitest'
import type { RowValues } from '@/shared/data/cellValue'
import { recalculateWorkbook } from '@/shared/worksheets/calculation/recalculate'
import { findAnchor, followAnchor } from '@/shared/worksheets/cellAnchor'
import { makeCellKey } from '@/shared/worksheets/cellRange'
import { type OpenWorkbook, toWorkbookDocument } from '@/shared/worksheets/openWorkbook'
import { a1ToCoord } from '@/shared/worksheets/references'
import { applySourceRefresh, type SourceRefreshInput } from '@/shared/worksheets/sourceRefresh'
import {
  type Entries,
  sheetOf,
  shownAt,
  withEntries,
  workbookOf,
} from '@/shared/worksheets/testing/workbooks'
import { getCellDisplayText } from '@/shared/worksheets/worksheetCell'

/**
 * Used where a case names no key; an empty list instead makes the refresh work without one.
 */
const KEY = ['id']

/**
 * Refreshes the stock sheet and recalculates, because the assertions read displayed results. The
 * options are spread last, so a key given there replaces the default one, even when it is
 * undefined.
 */
const refresh = (workbook: OpenWorkbook, rows: RowValues[], options: Partial<SourceRefreshInput> = {}) => {
  // Columns come from the first row's property names, in their order. Without rows there are no
  // columns either, which is how the story with all rows gone reaches the refresh.
  const columns = Object.keys(rows[0] ?? {}).map((name) => ({ name, dataType: '' }))
  const outcome = applySourceRefresh({ workbook, sheetId: 'stock', columns, rows, key: KEY, ...options })
  return { ...outcome, workbook: recalculateWorkbook(outcome.workbook) }
}

/** Its filled rows, each as the texts of its cells. */
const lines = ({ sheets }: OpenWorkbook, name = 'stock'): string[] =>
  (sheets.find((sheet) => sheet.name === name)?.cells ?? [])
    .map((row) => row.map(getCellDisplayText).join(' ').trimEnd())
    .filter(Boolean)

/** What a scorecard reads after a refresh that was told of the cell before it. */
const readAgain = (before: OpenWorkbook, after: OpenWorkbook, address: string): string | undefined => {
  // Only the first sheet is read, so the stock sheet has to stay first in the workbook.
  const [then, now] = [before, after].map((workbook) => toWorkbookDocument(workbook).sheets[0])
  const chosen = a1ToCoord(address)
  // The anchor is found in the old sheet and followed in the new one. If the address can't be read
  // or the cell isn't found again, the result is undefined and not a text.
  const place = then && now && chosen && followAnchor(now, chosen, findAnchor(then, chosen))
  return place && getCellDisplayText(now.cells[makeCellKey(place.row, place.col)])
}

/**
 * The property order sets the columns: id in A, item in B and qty in C. The formulas in the tests
 * rely on it.
 */
const row = (id: number | null, item: string, qty: number): RowValues => ({ id, item, qty })
const [PEN, INK, CAP] = [row(1, 'pen', 5), row(2, 'ink', 7), row(3, 'cap', 9)]

/**
 * Builds the starting workbook in two steps. The rows are written by a refresh into a range that
 * has only its header, and the entries are laid over them afterwards, so this first refresh has no
 * user cells to move. Entries may also overwrite source cells, as the case with a blank row does.
 */
const stockOf = (rows: RowValues[], entries: Entries, key = KEY): OpenWorkbook => {
  const binding = {
    id: 'src',
    connectionId: 'connection-1',
    connectionName: 'Shop',
    sourceKind: 'table',
    sourceLabel: 'stock',
    tableName: 'stock',
    hasHeaderRow: true,
    startRow: 0,
    startCol: 0,
    endRow: 0,
    endCol: 2,
    columns: ['id', 'item', 'qty'].map((name, colOffset) => ({
      name,
      colOffset,
      sqlType: '',
      inferredFormat: 'general' as const,
    })),
    rowCount: 0,
    truncated: false,
    capturedAt: '',
  } as const
  const empty = workbookOf({ ...sheetOf({}, 'stock'), sourceBinding: binding })
  const { workbook } = refresh(empty, rows, { key })
  const [stock = sheetOf({})] = workbook.sheets
  // A1 reads a single cell, the qty of the second row, and follows it when that row moves. A2
  // reads a range, which stays over the data. With pen, ink and cap in order, A1 shows 7.
  const summary = sheetOf({ A1: '=stock!C3', A2: '=SUM(stock!D2:D4)' }, 'Summary')
  // Stock comes first, because readers of the first sheet expect it there. The second calculation
  // is needed for the entries and the summary, which were added after the first.
  return recalculateWorkbook({ ...workbook, sheets: [withEntries(stock, entries), summary] })
}

/** Rows with a calculated column and notes, totals below, and a summary elsewhere that reads the ink. */
const model = () =>
  stockOf([PEN, INK, CAP], {
    D1: 'value',
    ...{ D2: '=C2*10', D3: '=C3*10', D4: '=C4*10' },
    ...{ E2: 'blue', E3: 'wet', E4: '=C4*100' },
    ...{ C5: '=SUM(C2:C4)', D5: '=SUM(D2:D4)' },
  })

/**
 * The last column has no heading, since the model leaves E1 empty. The kept rows of a stock sheet
 * show the same headings.
 */
const HEADINGS = 'id item qty value'

/**
 * What one refresh of the model should leave. The stock lines come without headings, but the gone
 * lines include them; without gone lines, no kept rows are expected.
 */
interface Story {
  rows: RowValues[]
  stock: string[]
  summary: string[]
  gone?: string[]
}

// When sorted, cap moves from row 4 to row 2. Column D has its formula in each row and shows 9*10
// = 90 there, while the lone formula in E4 goes along as a cell of cap's own and shows 900. The
// totals start with two spaces for the empty id and item. With all rows gone, one blank row with
// the formula remains, so its line is three spaces and a 0.
test.each<[string, Story]>([
  [
    'sorted',
    {
      rows: [CAP, PEN, INK],
      stock: ['3 cap 9 90 900', '1 pen 5 50 blue', '2 ink 7 70 wet', '  21 210'],
      summary: ['7', '210'],
    },
  ],
  [
    'changed',
    {
      rows: [PEN, row(2, 'tusche', 8), CAP],
      stock: ['1 pen 5 50 blue', '2 tusche 8 80 wet', '3 cap 9 90 900', '  22 220'],
      summary: ['8', '220'],
    },
  ],
  [
    'put in before others',
    {
      rows: [row(0, 'bag', 1), PEN, INK, CAP],
      stock: ['0 bag 1 10', '1 pen 5 50 blue', '2 ink 7 70 wet', '3 cap 9 90 900', '  22 220'],
      summary: ['7', '220'],
    },
  ],
  [
    'deleted, a note and a formula kept',
    {
      rows: [INK],
      stock: ['2 ink 7 70 wet', '  7 70'],
      summary: ['7', '70'],
      gone: [HEADINGS, '1 pen 5 50 blue', '3 cap 9 90 900'],
    },
  ],
  [
    'deleted that a formula elsewhere reads',
    {
      rows: [PEN, CAP],
      stock: ['1 pen 5 50 blue', '3 cap 9 90 900', '  14 140'],
      summary: ['7', '140'],
      gone: [HEADINGS, '2 ink 7 70 wet'],
    },
  ],
  [
    'all gone',
    {
      rows: [],
      stock: ['   0', '  0 0'],
      summary: ['7', '0'],
      gone: [HEADINGS, '1 pen 5 50 blue', '2 ink 7 70 wet', '3 cap 9 90 900'],
    },
  ],
])('rows that are %s at the source', (_, { rows, stock, summary, gone = [] }) => {
  // Kept unchanged, because the anchors start from it and the restored workbook is compared with
  // it at the end.
  const before = model()
  const after = refresh(before, rows)
  expect(lines(after.workbook)).toEqual([HEADINGS, ...stock])
  expect(lines(after.workbook, 'Summary')).toEqual(summary)
  expect(lines(after.workbook, 'Gone from stock')).toEqual(gone)
  // The heading line is no kept row, so two gone rows give three lines. The maximum turns the -1
  // of an empty list into 0.
  expect(after.goneRows?.count ?? 0).toBe(Math.max(0, gone.length - 1))

  const hasInk = rows.some(({ id }) => id === INK.id)
  // A scorecard on the ink's qty finds it only while the source still gives ink. The summary
  // formula differs here: it goes on showing 7 from the kept row.
  expect(readAgain(before, after.workbook, 'C3')).toBe(hasInk ? summary[0] : undefined)
  // The total in D5 moves up or down with the number of rows, and must show what the summary's sum
  // over the same rows shows.
  expect(readAgain(before, after.workbook, 'D5')).toBe(summary[1])

  // Bringing the three rows back has to undo every story: notes return to their rows, the sheet of
  // kept rows disappears, and the summary reads the stock sheet again.
  const restored = refresh(after.workbook, [PEN, INK, CAP])
  expect(restored.workbook.sheets.map(({ name }) => name)).toEqual(['stock', 'Summary'])
  expect(lines(restored.workbook)).toEqual(lines(before))
  expect(lines(restored.workbook, 'Summary')).toEqual(lines(before, 'Summary'))
})

test('a column renamed at the source keeps its last values beside their rows, until it is back', () => {
  // Takes qty out and puts amount last, so the source now gives id, item and amount. The default
  // of null gives amount a value even for a row without qty.
  const renamed = (rows: RowValues[]) => rows.map(({ qty = null, ...rest }) => ({ ...rest, amount: qty }))
  const before = model()
  const after = refresh(before, renamed([CAP, PEN, INK, row(4, 'tip', 2)]))
  // The new amount column pushes the calculated one from D to E, and sorting moves ink to another
  // row. The anchor has to follow both to find 7*10 = 70.
  expect(readAgain(before, after.workbook, 'D3')).toBe('70')
  expect(after).toMatchObject({ removedColumns: ['qty'], addedColumns: ['amount'] })
  expect(lines(after.workbook).slice(0, 4)).toEqual([
    'id item qty amount value',
    '3 cap 9 9 90 900',
    '1 pen 5 5 50 blue',
    '2 ink 7 7 70 wet',
  ])
  // A second refresh under the new name must still report qty as removed, and its kept values must
  // move with their rows: pen goes back to the top with its 5.
  const again = refresh(after.workbook, renamed([PEN, CAP, INK]))
  expect(again.removedColumns).toEqual(['qty'])
  expect(lines(again.workbook)[1]).toBe('1 pen 5 5 50 blue')
  // Now the roles change. The calculated column still reads qty, so pen's new 6 gives 60, while
  // amount keeps its last 5.
  const back = refresh(again.workbook, [row(1, 'pen', 6), CAP])
  expect(back.removedColumns).toEqual(['amount'])
  expect(lines(back.workbook)[1]).toBe('1 pen 6 5 60 blue')
})

test('while the source has a single row, totals stay over its place and take in others later', () => {
  // A range of one cell is still a range. It stays over C2 when pen gives way to ink and shows 7,
  // then grows over both new rows to 9+5 = 14.
  const before = stockOf([PEN], { C3: '=SUM(C2:C2)' })
  const other = refresh(before, [INK])
  expect(lines(other.workbook).slice(1)).toEqual(['2 ink 7', '  7'])
  expect(lines(refresh(other.workbook, [CAP, PEN]).workbook).slice(1)).toEqual(['3 cap 9', '1 pen 5', '  14'])
})

test('what was typed beyond a blank column is named once rows have moved without it', () => {
  // Column D is blank, so the typed values in E and F don't belong to the rows. The formulas in G
  // read their own rows, fill their column and are not reported.
  const before = stockOf([PEN, INK], { E2: 500, F3: '2026-01-05', G2: '=C2*2', G3: '=C3*2' })
  // With the same rows nothing moves and the list is empty. Without pen, its row is gone and ink
  // moves up, so the 500 in E (column 4) and the date in F (column 5) no longer stand beside their
  // old rows.
  expect([refresh(before, [PEN, INK]).leftBehind, refresh(before, [INK]).leftBehind]).toEqual([[], [4, 5]])
})

/**
 * One budget per stock row, in the same row numbers: 10 for the first row up to 40 for a fourth
 * one.
 */
const PLAN = sheetOf({ B2: 10, B3: 20, B4: 30, B5: 40 }, 'Plan')

test('budgets elsewhere stay with their rows, only rows below all others get the next one, and an order unlike theirs is named', () => {
  const tip = row(4, 'tip', 1)
  const stock = stockOf([PEN, INK, CAP], { D2: '=Plan!B2', D3: '=Plan!B3', D4: '=Plan!B4' })
  const before = workbookOf(...stock.sheets, PLAN)
  const fewer = refresh(before, [PEN, INK]).workbook
  const sorted = refresh(before, [CAP, PEN, INK]).workbook
  // Gives column D from the top, one text per source row, and then the columns reported as
  // uncertain, where 3 stands for D.
  const budgets = (workbook: OpenWorkbook, rows: RowValues[]) => {
    const after = refresh(workbook, rows)
    return [...rows.map((_, at) => shownAt(after.workbook, `D${at + 2}`)), after.uncertain]
  }
  // All old rows are there and the last of them reads furthest down, at Plan!B4, so tip below them
  // can go on with B5 and gets 40.
  expect(budgets(before, [PEN, INK, CAP, tip])).toEqual(['10', '20', '30', '40', []])
  expect(budgets(sorted, [PEN, INK, CAP, tip])).toEqual(['10', '20', '30', '40', []])
  // The last old row is ink, which reads B3, while cap above it reads B4. Going on from ink would
  // give tip the budget of cap, so its cell stays empty and the column is reported.
  expect(budgets(sorted, [CAP, PEN, INK, tip])).toEqual(['30', '10', '20', '', [3]])
  expect(budgets(before, [CAP, PEN, INK])).toEqual(['30', '10', '20', [3]])
  expect(budgets(before, [tip, CAP, PEN])).toEqual(['', '30', '10', [3]])
  // Cap is gone but its kept row still reads Plan!B4. Filling on from ink would hand that budget
  // to tip, so tip gets none.
  expect(budgets(fewer, [PEN, INK, tip])).toEqual(['10', '20', '', [3]])
  expect(budgets(fewer, [CAP, INK, PEN])).toEqual(['30', '20', '10', [3]])
})

test('formulas typed row by row go on reading the same tables elsewhere', () => {
  const before = stockOf([PEN, INK, CAP], {
    ...{ D2: '=SUM(Summary!F1:F2)', D3: '=SUM(Summary!F3:F5)', D4: '=SUM(Summary!F1:F5)' },
    ...{
      E2: '=COUNTIF(Summary!F1:F5,C2)',
      E3: '=COUNTIF(Summary!F1:F5,C3)',
      E4: '=COUNTIF(Summary!F1:F5,C4)',
    },
  })
  const { workbook, goneRows } = refresh(before, [CAP, INK, row(4, 'tip', 1)])
  // Formulas are compared and not results, because column F of the summary is empty and the sums
  // would all look alike. The slices leave out the heading row and the source's three columns.
  const formulas = workbook.sheets[0]?.cells
    .slice(1)
    .map((cells) => cells.slice(3).map((cell) => cell?.formula?.raw))
  // Ink keeps its own range F3:F5, while tip gets the formula of the last row with the table F1:F5
  // unshifted. In column E only the reference to C changes from row to row.
  expect(formulas).toEqual([
    ['=SUM(Summary!F1:F5)', '=COUNTIF(Summary!F1:F5,C2)'],
    ['=SUM(Summary!F3:F5)', '=COUNTIF(Summary!F1:F5,C3)'],
    ['=SUM(Summary!F1:F5)', '=COUNTIF(Summary!F1:F5,C4)'],
  ])
  // Pen is kept because its sum over F1:F2 differs from the column's formula and so counts as the
  // user's own cell.
  expect(goneRows?.count).toBe(1)
})

test('beside rows that only figures tell apart, budgets elsewhere stay in place and are named when rows move', () => {
  // Each total gets a year by its position, from 2023 on. Reversing the finished list therefore
  // moves whole rows, with each total beside its old year.
  const years = (...totals: number[]): RowValues[] => totals.map((qty, at) => ({ qty, year: 2023 + at }))
  const [stock = sheetOf({}), ...others] = refresh(stockOf([], {}, []), years(5, 7, 9), { key: [] }).workbook
    .sheets
  const budgets = { E2: '=Plan!B2', E3: '=Plan!B3', E4: '=Plan!B4' }
  const before = workbookOf(withEntries(stock, budgets), ...others, PLAN)
  const told = [years(5, 7, 11), years(5, 7, 9).reverse()].map((rows) => {
    const { workbook, uncertain } = refresh(before, rows, { key: [] })
    return [...['E2', 'E3', 'E4'].map((address) => shownAt(workbook, address)), uncertain]
  })
  // A changed figure in the last row moves nothing, so nothing is reported. Once the rows are
  // reversed, the budgets stay at 10, 20 and 30 and column E, which is 4, is named.
  expect(told).toEqual([
    ['10', '20', '30', []],
    ['10', '20', '30', [4]],
  ])
})

/**
 * Both ids are null and both quantities 1, so only the item tells these rows apart.
 */
const [A, B] = [row(null, 'a', 1), row(null, 'b', 1)]

// Each case lists its name, the entries, the rows before and after, the expected lines without
// headings, and perhaps a key. In the first case four formulas for five rows just reach the share
// of 0.8, so the last row gets one too and the sum is 10+14+18+10+14 = 66. In the running total,
// column D stays in place and starts at 1 for rod, while rod's own price formula goes along and
// gives 1*3 = 3.
test.each<[string, Entries, RowValues[], RowValues[], string[], string[]?]>([
  [
    'a row put in by hand gets its formula',
    { ...{ D2: '=C2*2', D3: '=C3*2', D4: '=C4*2', D5: '=C5*2', D7: '=SUM(D2:D6)' } },
    [PEN, INK, CAP, PEN, INK],
    [PEN, INK, CAP, PEN, INK],
    ['1 pen 5 10', '2 ink 7 14', '3 cap 9 18', '1 pen 5 10', '2 ink 7 14', '   66'],
  ],
  [
    'a blank row put in by hand leaves the others their formula',
    { ...{ A3: undefined, B3: undefined, C3: undefined }, ...{ D2: '=C2*2', D4: '=C4*2' } },
    [PEN, INK, CAP],
    [PEN, CAP, row(4, 'tip', 1)],
    ['1 pen 5 10', '3 cap 9 18', '4 tip 1 2'],
  ],
  [
    'the rows of a query are known by what names them',
    { D2: 'blue', D3: 'wet' },
    [PEN, INK],
    [row(2, 'ink', 1), row(1, 'pen', 2)],
    ['2 ink 1 wet', '1 pen 2 blue'],
    [],
  ],
  [
    'rows without a key are the same when all their values are',
    { D2: 'first', D3: 'second', D4: 'blue' },
    [A, B, PEN],
    [PEN, B, A],
    ['1 pen 5 blue', ' b 1 second', ' a 1 first'],
  ],
  [
    'of rows that are all the same, the one with a note stays',
    { D3: 'mine' },
    [A, A, A],
    [A, PEN],
    [' a 1 mine', '1 pen 5'],
  ],
  [
    'a running total keeps its order, a row its own price',
    {
      ...{ D2: '=C2', D3: '=D2+C3', D4: '=D3+C4', D5: '=D4+C5', D6: '=D5+C6' },
      ...{ E2: '=C2*2', E3: '=C3*2', E4: '=C4*2', E5: '=C5*2', E6: '=C6*3' },
    },
    [PEN, INK, CAP, row(4, 'tip', 1), row(5, 'rod', 1)],
    [row(5, 'rod', 1), PEN, INK, CAP, row(4, 'tip', 1)],
    ['5 rod 1 1 3', '1 pen 5 6 10', '2 ink 7 13 14', '3 cap 9 22 18', '4 tip 1 23 2'],
  ],
  [
    'formulas typed row by row read the same rates and all rows also in new rows, and one by hand goes with its row',
    {
      ...{ D2: '=C2*H2', D3: '=C3*3', D4: '=C4*H2' },
      ...{ E2: '=SUM(C2:C4)-C2', E3: '=SUM(C2:C4)-C3', E4: '=SUM(C2:C4)-C4' },
      ...{ F2: '=C2*Summary!A1', F3: '=C3*Summary!A1', F4: '=C4*Summary!A1', H2: 2 },
    },
    [PEN, INK, CAP],
    [CAP, PEN, INK, row(4, 'tip', 1)],
    ['3 cap 9 18 13 63  2', '1 pen 5 10 17 35', '2 ink 7 21 15 49', '4 tip 1 2 21 7'],
  ],
  [
    'formulas typed row by row find a rate again that has moved with its row, and compare with the first row',
    {
      ...{ D2: '=C2*F2', D3: '=C3*F2', D4: '=C4*F2' },
      ...{ E2: '=C2-C2', E3: '=C3-C2', E4: '=C4-C2', F2: 2 },
    },
    [PEN, INK, CAP],
    [CAP, PEN, INK, row(4, 'tip', 1)],
    ['3 cap 9 18 0', '1 pen 5 10 -4 2', '2 ink 7 14 -2', '4 tip 1 2 -8'],
  ],
  [
    'a balance over two rows goes on',
    { D2: '=C2', D3: '=D2+C3' },
    [PEN, INK],
    [PEN, INK, CAP, row(4, 'tip', 1)],
    ['1 pen 5 5', '2 ink 7 12', '3 cap 9 21', '4 tip 1 22'],
  ],
  [
    'beyond a blank column, everything stays',
    { E2: 'blue', G2: 'total', H2: '=SUM(C2:C4)', G3: 'mean', H3: '=AVERAGE(C2:C4)' },
    [PEN, INK, CAP],
    [CAP, PEN],
    ['3 cap 9  blue  total 14', '1 pen 5    mean 7'],
  ],
  [
    'as many sums as rows are no column of the rows, and take in new ones',
    {
      ...{ F2: 'total', G2: '=SUM(C2:C4)', F3: 'mean', G3: '=AVERAGE(C2:C4)' },
      ...{ F4: 'most', G4: '=MAX(C2:C4)' },
    },
    [PEN, INK, CAP],
    [CAP, INK, PEN, row(4, 'tip', 11)],
    ['3 cap 9   total 32', '2 ink 7   mean 8', '1 pen 5   most 11', '4 tip 11'],
  ],
  [
    'sums by name stay beside their names, also beside rows that are gone',
    { F2: 'pen', G2: '=SUMIFS(C$2:C$4,B$2:B$4,F2)', F3: 'ink', G3: '=SUMIFS(C$2:C$4,B$2:B$4,F3)' },
    [PEN, INK, CAP],
    [CAP, PEN],
    ['3 cap 9   pen 5', '1 pen 5   ink 0'],
  ],
  [
    'assumptions stay where formulas look for them, also beside rows that are gone',
    { D2: '=C2*$G$4', D3: '=C3*$G$4', D4: '=C4*$G$4', F4: 'rate', G4: 2, D5: '=SUM(D2:D4)' },
    [PEN, INK, CAP],
    [CAP],
    ['3 cap 9 18', '   18', '     rate 2'],
  ],
  [
    'a column of formulas goes on with the rows also beyond a blank column',
    { E2: '=C2*2', E3: '=C3*2', E4: '=SUM(E2:E3)' },
    [PEN, INK],
    [INK, PEN, CAP],
    ['2 ink 7  14', '1 pen 5  10', '3 cap 9  18', '    42'],
  ],
  [
    'a longer list beside the rows stays whole when they become more, and formulas go on reading all of it',
    {
      ...{ D2: '=SUMIF($F$2:$F$4,B2,$G$2:$G$4)', D3: '=SUMIF($F$2:$F$4,B3,$G$2:$G$4)', D4: '=SUM(D2:D3)' },
      ...{ F2: 'ink', G2: 1, F3: 'cap', G3: 2, F4: 'ink', G4: 4 },
    },
    [PEN, INK],
    [INK, PEN, CAP],
    ['2 ink 7 5  ink 1', '1 pen 5 0  cap 2', '3 cap 9 2  ink 4', '   7'],
  ],
  [
    'notes stay with their rows also with formulas among them',
    { D2: '=100+20', D3: 'wet', D4: '=1=1', E4: 'last' },
    [PEN, INK, CAP],
    [CAP, PEN, INK],
    ['3 cap 9 TRUE last', '1 pen 5 120', '2 ink 7 wet'],
  ],
])('%s', (_, entries, before, rows, expected, key) => {
  // Where a case has no key, the stock is built with the default one, but this refresh is passed
  // an undefined key.
  const after = refresh(stockOf(before, entries, key), rows, { key })
  expect(lines(after.workbook).slice(1)).toEqual(expected)
})

test('a note that an earlier version kept from beyond a blank column returns, and covers nothing', () => {
  const { sheets, ...workbook } = stockOf([INK], { F2: 'wet', F3: 'below' })
  // The headings are formulas that point at the stock sheet's own, and F1 among them ties the kept
  // note to column F, although D and E are blank.
  const gone = sheetOf(
    {
      A1: '=stock!A1',
      B1: '=stock!B1',
      C1: '=stock!C1',
      F1: '=stock!F1',
      A2: 1,
      B2: 'pen',
      C2: 5,
      F2: 'blue',
    },
    'Gone from stock',
  )
  const before = { ...workbook, sheets: [...sheets, { ...gone, id: 'stock-gone' }] }
  const after = refresh(before, [PEN, INK, CAP])
  // Pen's note returns to F2, ink takes its own along to the next row, and the text that stood
  // right below the data moves down under cap, so none is overwritten.
  expect(lines(after.workbook).slice(1)).toEqual(['1 pen 5   blue', '2 ink 7   wet', '3 cap 9', '     below'])
  expect(after.workbook.sheets.map(({ name }) => name)).toEqual(['stock', 'Summary'])
})

test('running totals beside some of the rows still end in their own rows after a refresh', () => {
  const [bag, mug] = [row(4, 'bag', 1), row(5, 'mug', 3)]
  // Three formulas for five rows are too few for a column of the rows, at 0.6, so each one moves
  // with its row.
  const entries = { D2: '=SUM(C$2:C2)', D3: '=SUM(C$2:C3)', D4: '=SUM(C$2:C4)' }
  const { workbook } = refresh(stockOf([PEN, INK, CAP, bag, mug], entries), [mug, CAP, PEN, bag, INK])
  // Each sum still starts at C2 and ends in its new row: cap shows 3+9 = 12, pen 17, and ink
  // 3+9+5+1+7 = 25. Mug and bag had no total and get none.
  expect(lines(workbook)).toEqual([
    'id item qty',
    ...['5 mug 3', '3 cap 9 12', '1 pen 5 17', '4 bag 1', '2 ink 7 25'],
  ])
})

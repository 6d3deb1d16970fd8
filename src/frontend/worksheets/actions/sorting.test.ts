/*
 * Checks that a sort moves rows without spoiling what their formulas give. Two tests draw
 * pseudo-random sheets and steps and compare the shown cells with figures worked out in plain
 * code; the others use small fixed sheets with answers written by hand. Sheets are built and
 * changed through the actions, then read back as text, with `shown` for results and `typed` for
 * contents. One seed feeds both random tests, so a draw added to the first changes the cases of
 * the second.
 */
import { beforeEach, expect, test } from 'vitest'
import {
  ORDER_COLUMNS,
  openBlank,
  openOrders,
  orders,
  startWorksheets,
} from '@/frontend/worksheets/testing/testWorksheet'
import { addTotalsRow } from './modeling'
import { undo } from './mutateWorkbook'
import { refreshSourceData } from './refreshSourceData'
import { addSheet, selectSheet } from './sheets'
import { type SortDirection, sortActiveColumn } from './sorting'
import { deleteRow, insertRow, toggleFreezeRow } from './structure'

beforeEach(() => startWorksheets())

/**
 * A fixed start makes a failing round come back in the next run, as long as the same tests run in
 * the same order.
 */
let seed = 7
/**
 * A multiplicative generator: the product stays below 2^53, so the remainder is exact, and since
 * the modulus is prime the seed cannot become 0. The first draw turns 7 into 337,897, which gives
 * 1 for `random(8)`.
 */
const random = (below: number) => {
  seed = (seed * 48_271) % 2_147_483_647
  return seed % below
}

/**
 * Twelve significant digits, with trailing zeros dropped by the way through Number: 1/3 becomes
 * 0.333333333333 and 1/4 becomes 0.25.
 */
const general = (value: number) => String(Number(value.toPrecision(12)))

/** Below headings and an opening balance: what was paid, with formulas of many kinds, a note, and the total. */
const openLedger = (amounts: number[]) => {
  // Row number of the last amount, counted from 1 as in addresses. Three amounts fill rows 2 to 4,
  // and the total goes to B5.
  const last = amounts.length + 1
  // Each column reads its surroundings in another way: C sums from a pinned start, D and E chain
  // on the row above, F ranks within a pinned range, and G divides by the total below. E begins
  // with `=B2` because its heading is text, while D can start from the 100 in D1. Every third note
  // is a formula that reads its own row.
  const rows = amounts.flatMap((amount, at) => {
    const row = at + 2
    const cells = [
      `${at}`,
      `${amount}`,
      `=SUM(B$2:B${row})`,
      `=D${row - 1}+B${row}`,
      at === 0 ? '=B2' : `=E${row - 1}+B${row}`,
      `=COUNTIF(B$2:B$${last},">"&B${row})+1`,
      `=B${row}/B$${last + 1}`,
      at % 3 ? `note ${at}` : `="note "&A${row}`,
    ]
    return cells.map((text, col): [string, string] => [`${'ABCDEFGH'[col]}${row}`, text])
  })
  const headings = {
    A1: 'no',
    B1: 'paid',
    C1: 'to date',
    D1: '100',
    E1: 'again',
    F1: 'rank',
    G1: 'share',
    H1: 'note',
  }
  // An odd number of amounts is summed as a range, an even number cell by cell, as in
  // `=B2+B3+B4+B5`. Both forms must be recognised as a total that stays below the rows.
  const total =
    amounts.length % 2 ? `=SUM(B2:B${last})` : `=${amounts.map((_, at) => `B${at + 2}`).join('+')}`
  return openBlank({ ...headings, ...Object.fromEntries(rows), [`B${last + 1}`]: total })
}

test('after any sort, every figure is the one that is computed anew from the rows', () => {
  for (let round = 0; round < 25; round++) {
    // Three to ten amounts from 1 to 9, so equal amounts are common and ties get sorted too.
    const amounts = Array.from({ length: 3 + random(8) }, () => 1 + random(9))
    const total = amounts.reduce((sum, amount) => sum + amount, 0)
    const last = amounts.length + 1
    const ledger = openLedger(amounts)
    const area = `A1:H${last + 1}`
    const before = ledger.typed(area)
    // The results are kept just for their number, which tells how many undos are due below.
    const sorts = Array.from({ length: 4 }, () =>
      sortActiveColumn(ledger.id, random(2) ? 'asc' : 'desc', random(8)),
    )
    let sum = 0
    // Column A holds each row's original number, so reading it gives the order that the sorts have
    // left.
    const numbers = ledger.shown(`A2:A${last}`).map(Number)
    // Running figures follow the present order, while rank, share and note belong to the row
    // wherever it lies. With amounts 5, 2, 9 in the order 1, 0, 2, the sums to date are 2, 7, 16
    // and the ranks 3, 2, 1.
    const expected = numbers.flatMap((no) => {
      const amount = amounts[no] ?? 0
      sum += amount
      const rank = 1 + amounts.filter((other) => other > amount).length
      return [no, amount, sum, 100 + sum, sum, rank, general(amount / total), `note ${no}`].map(String)
    })
    expect(ledger.shown(`A2:H${last}`)).toEqual(expected)
    // The numbers from 0 up must all be there once, so no row was lost or doubled. The comparison
    // above could not tell, as its expectation is built from the same numbers.
    expect(numbers.toSorted((a, b) => a - b)).toEqual([...amounts.keys()])
    expect(ledger.shown(`B${last + 1}`)).toEqual([String(total)])
    // Sorting by the original numbers must restore the typed formulas to the letter, not just
    // their results.
    sortActiveColumn(ledger.id, 'asc', 0)
    expect(ledger.typed(area)).toEqual(before)
    // Four undos for the drawn sorts and one more for the sort by number.
    for (const _ of sorts) undo(ledger.id)
    undo(ledger.id)
    expect(ledger.typed(area)).toEqual(before)
  }
})

test('each row keeps its budget on another sheet, whatever is sorted, refreshed, inserted or undone', async () => {
  let rows = orders(0)
  // The source reads `rows` when it is called, so giving the variable a new value decides what the
  // next refresh brings.
  startWorksheets({ fetchSource: () => ({ ok: true, columns: ORDER_COLUMNS, rows, truncated: false }) })
  for (let round = 0; round < 20; round++) {
    const all = orders(4 + random(6))
    const ledger = openOrders(all.length)
    const { id, name } = ledger.scene().sheet
    addSheet(ledger.id)
    // The added sheet is now the active one, so this is the budget sheet and the entries that
    // follow land there.
    const budgets = ledger.scene().sheet
    // Merges the cells of all lines into one entry. `row` is the line on the orders sheet, from 2
    // on.
    const linesOf = (write: (row: number) => Record<string, string>) =>
      ledger.enter(Object.assign({}, ...all.map((_, at) => write(at + 2))))
    // Budgets lie one row lower than their orders, so a reference that is shifted by its own row
    // alone shows up. Row 2 writes `order 1` with a budget of 20 to row 3. The sums reach to row
    // 99, beyond any row used here.
    linesOf((row) => ({
      [`A${row + 1}`]: `order ${row - 1}`,
      [`B${row + 1}`]: `${row}0`,
      [`C${row + 1}`]: `=SUMIF('${name}'!A$2:A$99,A${row + 1},'${name}'!B$2:B$99)`,
    }))
    selectSheet(ledger.id, id)
    // C points straight at the budget line, D mixes a running sum with it, and E looks the order
    // up by name and gets back the items that the budget sheet has summed from this one.
    linesOf((row) => ({
      [`C${row}`]: `=${budgets.name}!B${row + 1}`,
      [`D${row}`]: `=SUM(B$2:B${row})-${budgets.name}!B${row + 1}`,
      [`E${row}`]: `=VLOOKUP(A${row},${budgets.name}!A$3:C$99,3,FALSE)`,
    }))
    const steps = [
      () => sortActiveColumn(ledger.id, random(2) ? 'asc' : 'desc', random(5)),
      () => {
        // Brings the later orders first and leaves out none, one or two in between. Of five orders
        // with start 1 and draws 1 and 0, orders 4, 5 and 1 remain.
        const start = random(all.length - 2)
        rows = [...all.slice(start + 1 + random(2)), ...all.slice(0, start + random(2))]
        return refreshSourceData(ledger.id)
      },
      () => {
        // Moves budget lines down on the other sheet, and half of the time back up, so the
        // references from the orders have to follow.
        selectSheet(ledger.id, budgets.id)
        const at = 1 + random(all.length)
        insertRow(ledger.id, at)
        if (random(2)) deleteRow(ledger.id, at)
      },
    ]
    for (let step = 0; step < 8; step++) {
      // Awaited because a refresh is asynchronous; the undo must not come before its rows.
      await steps[random(3)]?.()
      if (random(3) === 0) undo(ledger.id)
      selectSheet(ledger.id, id)
      // Nine orders at most fit into B2:B12, and the blanks after them are dropped.
      const numbers = ledger.shown('B2:B12').filter(Boolean).map(Number)
      let sum = 0
      const expected = numbers.flatMap((items) => {
        // The items identify the order, and its budget was typed as ten times one more: order 3
        // has 40.
        const budget = 10 * (items + 1)
        sum += items
        return [`order ${items}`, items, budget, sum - budget, items].map(String)
      })
      expect(ledger.shown(`A2:E${numbers.length + 1}`)).toEqual(expected)
    }
  }
})

test.each<[SortDirection, string[]]>([
  ['asc', ['2', '10', 'apple', '']],
  ['desc', ['apple', '10', '2', '']],
])('a sort %s leaves the header and the totals, and formulas stay with their rows', (direction, order) => {
  // The blank key in A4 must end up last in both directions. Column B copies each key as text, so
  // it shows the same order only if its formulas read their own rows after the move.
  const sheet = openBlank({
    A1: 'key',
    A2: '10',
    A3: 'apple',
    A5: '2',
    B2: '=A2&""',
    B3: '=A3&""',
    B4: '=A4&""',
    B5: '=A5&""',
  })
  toggleFreezeRow(sheet.id)
  addTotalsRow(sheet.id)
  sortActiveColumn(sheet.id, direction, 0)
  expect([sheet.shown('A1:A6'), sheet.shown('B2:B5')]).toEqual([['key', ...order, 'Totals'], order])
})

/**
 * Three rows without headings, in neither order. A case adds cells to them or writes over them.
 */
const REGIONS = { A1: 'South', B1: '3', A2: 'North', B2: '1', A3: 'South', B3: '2' }

// Name, extra cells, active cell, area read, and the cells expected there row by row. In the last
// case C1 holds `=B1-B2`, which is 3 - 1. Its row moves to the bottom, yet the formula still shows
// 2, because it follows the two cells it read and not their old addresses.
test.each<[string, Record<string, string>, string, string, string[]]>([
  [
    'sums beyond a blank column stay and stay right',
    { D1: 'South', E1: '=SUMIFS(B$1:B$3,A$1:A$3,D1)', D2: 'all', E2: '=SUM(B1:B3)', D3: 'half', E3: '=E2/2' },
    'B1',
    'A1:E3',
    ['North', '1', '', 'South', '5', 'South', '2', '', 'all', '6', 'South', '3', '', 'half', '3'],
  ],
  [
    'such sums are sorted alone',
    { D1: 'b', E1: '=SUM(B1:B3)', D2: 'a', E2: '=MAX(B1:B3)' },
    'D1',
    'A1:E3',
    ['South', '3', '', 'a', '3', 'North', '1', '', 'b', '6', 'South', '2', '', '', ''],
  ],
  [
    'what touches the rows goes along, and what stands beyond a blank column stays',
    { C1: '=SUM(B1:B3)', C2: '=TODAY()-TODAY()', E2: 'call' },
    'B1',
    'A1:E3',
    ['North', '1', '0', '', '', 'South', '2', '', '', 'call', 'South', '3', '6', '', ''],
  ],
  [
    'formulas go on reading what stays',
    {
      ...{ E1: 'North', F1: '10', E2: 'South', F2: '20' },
      ...{ C1: '=B1*F2', C2: '=B2*F1', C3: '=XLOOKUP(A3,E1:E2,F1:F2)' },
    },
    'B1',
    'A1:C3',
    ['North', '1', '10', 'South', '2', '20', 'South', '3', '60'],
  ],
  [
    'the totals and the notes below them stay and stay right',
    { A4: 'all', B4: '=SUM(B1:B3)', A5: 'half', B5: '=B4/2', A7: 'Aalto', B7: '0' },
    'B1',
    'A1:B7',
    ['North', '1', 'South', '2', 'South', '3', 'all', '6', 'half', '3', '', '', 'Aalto', '0'],
  ],
  [
    'headings stay without being frozen, and so does a total that names its cells',
    { B1: 'paid', A1: 'region', A2: 'South', B2: '3', A3: 'North', B3: '1', B4: '=B2+B3' },
    'B1',
    'A1:B4',
    ['region', 'paid', 'North', '1', 'South', '3', '', '4'],
  ],
  [
    'so do headings beside a formula',
    { A1: 'region', B1: 'paid', C1: '=SUM(B2:B3)', A2: 'South', B2: '3', A3: 'North', B3: '1' },
    'B1',
    'A1:C3',
    ['region', 'paid', '4', 'North', '1', '', 'South', '3', ''],
  ],
  [
    'so does a title above them',
    { A1: 'Sales', B1: '', A2: 'region', B2: 'paid', A3: 'South', B3: '3', A4: 'North', B4: '1' },
    'B1',
    'A1:B4',
    ['Sales', '', 'region', 'paid', 'North', '1', 'South', '3'],
  ],
  [
    'formulas beyond a blank column go on reading their own row',
    { A1: 'South', B1: '3', A2: 'North', B2: '1', D1: '=B1*2', D2: '=B2*2' },
    'D1',
    'A1:D2',
    ['South', '3', '', '6', 'North', '1', '', '2'],
  ],
  [
    'so do years and months that the total below leaves out',
    {
      ...{ A1: 'region', B1: '2024', C1: '2024-01-01', A2: 'South', B2: '3', C2: '1', A3: 'North', B3: '1' },
      ...{ C3: '2', A5: 'all', B5: '=SUM(B2:B4)', C5: '=C2+C3' },
    },
    'B2',
    'A1:C5',
    [
      ...['region', '2024', '2024-01-01', 'North', '1', '2', 'South', '3', '1'],
      ...['', '', '', 'all', '4', '3'],
    ],
  ],
  [
    'so does a total right under the headings',
    { A1: 'region', B1: 'paid', A2: 'all', B2: '=SUM(B3:B4)', A3: 'South', B3: '3', A4: 'North', B4: '1' },
    'B1',
    'A1:B4',
    ['region', 'paid', 'all', '4', 'North', '1', 'South', '3'],
  ],
  [
    'rows stay between their subtotals',
    { B4: '=SUM(B1:B3)', B5: '9', B6: '8', B7: '=SUM(B5:B6)' },
    'B6',
    'B1:B7',
    ['3', '1', '2', '6', '8', '9', '17'],
  ],
  [
    'sums by name below the rows are a list of their own',
    { A5: 'South', B5: '=SUMIF(A$1:A$3,A5,B$1:B$3)', A6: 'North', B6: '=SUMIF(A$1:A$3,A6,B$1:B$3)' },
    'B6',
    'A1:B6',
    ['South', '3', 'North', '1', 'South', '2', '', '', 'North', '1', 'South', '5'],
  ],
  [
    'so they are right below the rows',
    { A4: 'South', B4: '=SUMIF(A$1:A$3,A4,B$1:B$3)', A5: 'North', B5: '=SUMIF(A$1:A$3,A5,B$1:B$3)' },
    'B5',
    'A1:B5',
    ['South', '3', 'North', '1', 'South', '2', 'North', '1', 'South', '5'],
  ],
  [
    'rows that are numbered by a formula keep their numbers in order',
    { A1: 'region', B1: 'paid', C1: 'no', C2: '=MAX(C$1:C1)+1', B3: '0', C3: '=MAX(C$1:C2)+1' },
    'B1',
    'A1:C3',
    ['region', 'paid', 'no', 'South', '0', '1', 'North', '1', '2'],
  ],
  [
    'formulas go on reading one cell beyond a blank column, also the one in the row of that cell',
    { E1: '10', C1: '=B1*E1', C2: '=B2*E1', C3: '=B3*E1' },
    'B1',
    'A1:C3',
    ['North', '1', '10', 'South', '2', '20', 'South', '3', '30'],
  ],
  [
    'notes stay beside their rows also where the cells between are blank',
    { C3: 'few', D1: 'late', D2: 'call' },
    'D1',
    'A1:D3',
    ['North', '1', '', 'call', 'South', '3', '', 'late', 'South', '2', 'few', ''],
  ],
  [
    'a lone formula goes on reading what it read',
    { C1: '=B1-B2', C2: 'least', C3: '=SUM(A1:B3)' },
    'B1',
    'A1:C3',
    ['North', '1', 'least', 'South', '2', '6', 'South', '3', '2'],
  ],
])('in a sort, %s', (_, entries, active, area, expected) => {
  // The case's own cells win over the regions, also with an empty string, which is how the title
  // case blanks B1.
  const sheet = openBlank({ ...REGIONS, ...entries })
  // No column is passed to the sort, so the active cell decides both the column and which list on
  // the sheet is meant.
  sheet.select(active)
  sortActiveColumn(sheet.id, 'asc')
  expect(sheet.shown(area)).toEqual(expected)
})

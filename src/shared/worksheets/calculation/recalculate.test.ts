/*
 * Small workbooks, built from maps of cell addresses to entries, are recalculated and their shown
 * or cached results compared. A recalculator from `createRecalculator` remembers the last workbook
 * it gave, so the order of its calls within a test matters: each call works from the difference to
 * the one before. `recalculateWorkbook` makes a new one for each call and so evaluates every
 * formula, which makes it the yardstick for the incremental passes.
 */
import { expect, test } from 'vitest'
import { eachCell } from '@/shared/worksheets/cellRows'
import { isErrorCode } from '@/shared/worksheets/cellScalar'
import { type OpenWorkbook, withSheet } from '@/shared/worksheets/openWorkbook'
import {
  cellOf,
  type Entries,
  sheetOf,
  shownAt,
  withEntries,
  workbookOf,
} from '@/shared/worksheets/testing/workbooks'
import { evaluateFormulaPreview } from './evaluate'
import { createRecalculator, recalculateWorkbook } from './recalculate'

const edited = (workbook: OpenWorkbook, entries: Entries, sheetIndex = 0) =>
  withSheet(workbook, withEntries(workbook.sheets[sheetIndex]!, entries))

/**
 * Rows count from 1, as in addresses: `column('A', 2, (row) => row * 5)` gives A1: 5 and A2: 10.
 */
const column = (letter: string, length: number, entry: (row: number) => string | number): Entries =>
  Object.fromEntries(Array.from({ length }, (_, index) => [`${letter}${index + 1}`, entry(index + 1)]))

test('a circle marks all that lies behind it, and lets go when it is broken', () => {
  const recalculate = createRecalculator()
  const shown = (workbook: OpenWorkbook) => ['A1', 'B1', 'C1', 'D1', 'E2'].map((at) => shownAt(workbook, at))
  const circular = recalculate(
    workbookOf(
      sheetOf({ A1: '=B1', B1: '=IF(FALSE,A1,7)', C1: '=IFERROR(A1,0)', D1: '=5', E2: '=SUM(E1:E3)' }),
    ),
  )
  // B1 counts as circular though its IF never takes the branch with A1, because a formula's reads
  // are gathered without evaluating it. IFERROR in C1 can't hide the error either: circular
  // formulas get their mark without being evaluated.
  expect(shown(circular)).toEqual(['#CIRC!', '#CIRC!', '#CIRC!', '5', '#CIRC!'])
  // Only B1 was edited, but all circular formulas are planned again, which frees A1 and C1. E2
  // still lies in its own range.
  expect(shown(recalculate(edited(circular, { B1: 7 })))).toEqual(['7', '7', '7', '5', '#CIRC!'])
})

test('a chain as long as a sheet is calculated, against the reading order too', () => {
  // Each cell needs the one below it, so the last row comes first: A50000 adds 1 to a blank, and
  // A1 ends at 50000. A planner that recursed once per link could exhaust the stack here.
  const chain = sheetOf(column('A', 50_000, (row) => `=A${row + 1}+1`))
  expect(shownAt(recalculateWorkbook(workbookOf(chain)), 'A1')).toBe('50000')
})

test('cells whose result stays keep their records', () => {
  const recalculate = createRecalculator()
  const before = recalculate(workbookOf(sheetOf({ A1: 1, A2: '=A1>0', A3: '=A1*2' })))
  const after = recalculate(edited(before, { A1: 2 }))
  // `toBe` compares identity: A1 > 0 is true for both 1 and 2, so the row of A2 must remain the
  // same object.
  expect(after.sheets[0]!.cells[1]).toBe(before.sheets[0]!.cells[1])
  expect(shownAt(after, 'A3')).toBe('4')
  expect(recalculate(after)).toBe(after)
})

test('TODAY follows the clock, and references follow the names of the sheets', () => {
  let now = new Date(2026, 11, 31, 23, 59)
  const recalculate = createRecalculator(() => now)
  const first = recalculate(
    workbookOf(sheetOf({ A1: '=TODAY()', A2: '=YEAR(A1)', A3: '=data!A1' }), sheetOf({ A1: 5 }, 'Other')),
  )
  now = new Date(2027, 0, 1, 0, 1)
  // No cell was edited, yet A1 is volatile and evaluated again; its new day is then added to the
  // changes, which is what makes A2 follow. No sheet is called "data" so far.
  expect(['A2', 'A3'].map((at) => shownAt(recalculate(first), at))).toEqual(['2027', '#REF!'])
  // A renamed sheet leaves no usable comparison, so everything is planned and evaluated anew, and
  // "data" finds "Data" despite its case.
  const renamed = recalculate(withSheet(first, { ...first.sheets[1]!, name: 'Data' }))
  expect(cellOf(renamed, 'A3')?.formula?.cached).toEqual({ kind: 'number', value: 5 })
})

test.each([
  ['7.5,A1:A40,B1:B40,,-1', '7'],
  ['7.5,A1:A40,B1:B40,,-1,-1', '27'],
  ['7.5,A1:A40,B1:B40,,1', '8'],
  ['3,A1:A40,B1:B40,,1,-1', '23'],
  ['99,A1:A40,B1:B40,,1', '40'],
  ['-1,A1:A40,B1:B40,"none",-1', 'none'],
])('in a long column XLOOKUP(%s) finds the nearest in row %s', (args, row) => {
  // Column A repeats 0 to 19, so 7 stands in rows 7 and 27, and the search direction decides
  // between them. For 99 no number is large enough, and the text in row 40, which sorts after
  // numbers, is the next larger. With 40 cells, the column is above `WORTH_REMEMBERING`.
  const sheet = sheetOf({
    ...column('A', 39, (row) => row % 20),
    A40: 'text',
    ...column('B', 40, (row) => row),
    C1: `=XLOOKUP(${args})`,
  })
  expect(shownAt(recalculateWorkbook(workbookOf(sheet)), 'C1')).toBe(row)
})

test('after random edits and undos, each result is that of a full pass and of its formula read alone', () => {
  let seed = 7
  const below = (limit: number) => {
    // A fixed seed makes every run the same: 7 becomes 337,897, and `below(5)` gives 2. The
    // products stay below 2^53, so they are exact.
    seed = (seed * 48_271) % 2_147_483_647
    return seed % limit
  }
  const pick = <T>(items: T[]): T => items[below(items.length)]!
  const ROWS = 60
  const LETTERS = [...'ABCDE']
  const formulaIn = (col: number): string => {
    // Mostly from the columns to the left, or nearly all would be circular.
    const letter = () => LETTERS[below(below(40) === 0 ? 5 : col)]
    const cell = () => `${pick(['', '', 'Other!'])}${letter()}${1 + below(ROWS)}`
    // All ranges of one formula share these rows, which gives the ranges of SUMIF and its kin
    // equal heights. Few different starts make many ranges differ only in their end, as continued
    // totals need; 1000 reaches far past the stored rows, and an end may come before its start.
    const [start, end] = [pick([1, 1, 2, 1 + below(20)]), pick([ROWS, 1000, 1 + below(ROWS)])]
    const range = (name = letter()) => `${name}${start}:${name}${end}`
    return pick([
      `=${cell()}+${cell()}`,
      `=SUM(${range()})/MAX(${range()},1)`,
      `=COUNT(${cell()},${range()})+COUNTA(${range()})`,
      `=SUMIF(${range()},${cell()},${range()})`,
      `=COUNTIFS(${range()},${cell()},${range()},"<>2")`,
      `=SUMIFS(${range()},${range()},">"&${cell()},${range()},"<=2")`,
      `=IFERROR(XLOOKUP(${cell()},${range()},${range()},,,${pick([1, -1])}),MEDIAN(${range()}))`,
      `=COUNTIF(${range()},"${pick(['>', '>=', '<', '<='])}"&${cell()})`,
      `=IFERROR(MATCH(${cell()},${range()},${pick([0, 1, -1])}),"b")`,
    ])
  }
  const entries = (count: number): Entries =>
    Object.fromEntries(
      Array.from({ length: count }, () => {
        const col = below(5)
        // Column A gets no formulas: `below(0)` would be NaN and name no column.
        const entry = col > 0 && below(2) ? formulaIn(col) : pick([0, 1, 2, 0.1, 'b', 'B', "'2", undefined])
        return [`${LETTERS[col]}${1 + below(ROWS)}`, entry]
      }),
    )

  const recalculate = createRecalculator()
  const states = [recalculate(workbookOf(sheetOf(entries(300)), sheetOf(entries(100), 'Other')))]
  let compared = 0
  for (let step = 0; step < 150; step++) {
    // One step in five goes back to an earlier state, like an undo, so the recalculator must
    // compare with what it gave last and not with the state that was edited.
    const changed = edited(below(5) === 0 ? pick(states) : states.at(-1)!, entries(1 + below(3)), below(2))
    const workbook = recalculate(changed)
    states.push(workbook)
    expect(JSON.stringify(workbook)).toBe(JSON.stringify(recalculateWorkbook(changed)))
    for (const { id, cells } of step % 10 === 0 ? workbook.sheets : [])
      eachCell(cells, ({ formula }) => {
        // The mark comes from the plan and not from evaluation, so reading such a formula alone
        // proves nothing about it.
        if (!formula || isErrorCode(formula.cached, '#CIRC!')) return
        expect(evaluateFormulaPreview(workbook, id, formula.raw), formula.raw).toEqual(formula.cached)
        compared++
      })
  }
  // Guards against a run in which nearly all formulas were circular and skipped, which would pass
  // without having compared much.
  expect(compared).toBeGreaterThan(500)
})

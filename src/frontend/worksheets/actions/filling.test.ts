/*
 * Checks fills, the fill-down shortcut, and the formatting of long selections and of decimals, on
 * sheets built by the test helpers. Each test acts through the same functions that the app calls
 * with a sheet's id, then compares typed texts, selections or cell formats.
 */
import { beforeEach, expect, test } from 'vitest'
import { openBlank, openOrders, rangeAt, startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import type { CellFormat } from '@/shared/worksheets/cellFormat'
import { fillDownShortcut, fillRange } from './filling'
import { applyFormatToSelection, stepSelectionDecimals, toggleBold } from './formatting'
import { addTotalsRow } from './modeling'

beforeEach(() => startWorksheets())

// Each case gives a name, the typed inputs, the source, the target and the texts expected in the
// target from its first cell to its last. Where source and target start apart, the fill runs
// backwards.
test.each<[string, Record<string, string>, string, string, string[]]>([
  ['a series goes on', { A1: '1', A2: '3' }, 'A1:A2', 'A1:A4', ['1', '3', '5', '7']],
  ['a series goes back', { A3: '1', A4: '3' }, 'A3:A4', 'A1:A4', ['-3', '-1', '1', '3']],
  ['a series goes sideways', { A1: '10', B1: '20' }, 'A1:B1', 'A1:C1', ['10', '20', '30']],
  ['uneven numbers repeat', { A1: '1', A2: '2', A3: '4' }, 'A1:A3', 'A1:A5', ['1', '2', '4', '1', '2']],
  ['one number repeats', { A1: '7' }, 'A1', 'A1:A2', ['7', '7']],
  ...[
    ['days', '2024-02-27', '2024-02-28', '2024-02-29', '2024-03-01'],
    ['weeks', '2024-12-20', '2024-12-27', '2025-01-03', '2025-01-10'],
    ['months', '2024-11-30', '2024-12-30', '2025-01-30', '2025-02-28'],
    ['ends of months', '2024-02-29', '2024-03-31', '2024-04-30', '2024-05-31'],
    ['one date', '2024-02-29', '2024-02-29', '2024-02-29', '2024-02-29'],
  ].map(
    ([steps, first = '', second = '', ...more]): [
      string,
      Record<string, string>,
      string,
      string,
      string[],
    ] => [`dates go on by ${steps}`, { A1: first, A2: second }, 'A1:A2', 'A1:A4', [first, second, ...more]],
  ),
  [
    'formulas move along',
    { B3: '=A3*$C$1', B4: '20' },
    'B3:B4',
    'B1:B5',
    ['=A1*$C$1', '20', '=A3*$C$1', '20', '=A5*$C$1'],
  ],
  ['a gap empties', { A1: 'a', A4: 'gone' }, 'A1:A2', 'A1:A4', ['a', '', 'a', '']],
])('in a fill, %s', (_, inputs, source, target, filled) => {
  const sheet = openBlank(inputs)
  fillRange(sheet.id, rangeAt(source), rangeAt(target))
  expect([sheet.typed(target), sheet.selected()]).toEqual([filled, target])
})

test('one row is filled down to the end of the source, else to the first gap or the totals', () => {
  const bound = openOrders(500)
  // With one header row and 500 orders the source ends at row 501, and so does the fill.
  bound.enter({ F2: '=B2' })
  fillDownShortcut(bound.id)
  expect(bound.selected()).toBe('F2:F501')

  // The totals land in row 4, with a label in A4. Column A is what the fill of B2 follows, so
  // without the stop at the totals row that label would pass for data and B4 would be overwritten.
  const sheet = openBlank({ A1: 'n', A2: '1', A3: '2' })
  addTotalsRow(sheet.id)
  sheet.enter({ B2: '=A2' })
  fillDownShortcut(sheet.id)
  expect(sheet.selected()).toBe('B2:B3')
})

test('a whole long column is formatted a little past its data', () => {
  // The data ends at row 3001, and 20 more rows make 3021 the last one formatted.
  const sheet = openOrders(3000)
  sheet.select('D1:D3050')
  toggleBold(sheet.id)
  expect([sheet.cell('D3021')?.format, sheet.cell('D3022')]).toEqual([{ bold: true }, undefined])
})

// A missing format counts as `number` with 2 decimals, and `general` turns into `number`. The last
// two cases sit at the limits: 0 can't go lower and 6 can't go higher.
test.each<[CellFormat, number, CellFormat]>([
  [{}, 1, { numberFormat: 'number', decimals: 3 }],
  [{ numberFormat: 'general' }, -1, { numberFormat: 'number', decimals: 1 }],
  [{ numberFormat: 'percent' }, 1, { numberFormat: 'percent', decimals: 2 }],
  [{ numberFormat: 'integer' }, -1, { numberFormat: 'integer', decimals: 0 }],
  [{ decimals: 6 }, 1, { numberFormat: 'number', decimals: 6 }],
])('the decimals of %o are stepped by %i', (format, delta, stepped) => {
  const sheet = openBlank()
  applyFormatToSelection(sheet.id, format)
  stepSelectionDecimals(sheet.id, delta)
  expect(sheet.cell('A1')?.format).toEqual(stepped)
})

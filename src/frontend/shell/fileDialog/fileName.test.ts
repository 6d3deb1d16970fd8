/*
 * Runs the rules for file names through tables of examples: which extension is added, what another
 * type changes, and which names are refused.
 */
import { expect, test } from 'vitest'
import { forFilter, nameProblem, withExtension } from './fileName'

const csv = { name: 'CSV / TSV Files', extensions: ['csv', 'tsv'] }
const excel = { name: 'Excel Workbook', extensions: ['xlsx'] }
const every = { name: 'All Files', extensions: ['*'] }

// `mycsv` ends with the right letters but has no dot before them, so it still gets an extension.
// The wildcard and a missing filter add none.
test.each([
  ['orders', csv, 'orders.csv'],
  ['orders.csv', csv, 'orders.csv'],
  ['Orders.TSV', csv, 'Orders.TSV'],
  ['orders.v1.2', csv, 'orders.v1.2.csv'],
  ['mycsv', csv, 'mycsv.csv'],
  [' orders ', csv, 'orders.csv'],
  ['orders', every, 'orders'],
  ['orders', undefined, 'orders'],
])('“%s” is saved with its extension', (name, filter, saved) => {
  expect(withExtension(name, filter)).toBe(saved)
})

test.each([
  ['orders.csv', csv, excel, 'orders.xlsx'],
  ['orders', csv, excel, 'orders'],
  ['orders.v1', csv, excel, 'orders.v1'],
  ['orders.csv', csv, every, 'orders.csv'],
])('another type changes the extension of “%s”, and nothing else', (name, before, after, renamed) => {
  expect(forFilter(name, before, after)).toBe(renamed)
})

// The second column holds elsewhere, the third on Windows. 128 times `ü` makes 256 bytes in UTF-8,
// one more than the 255 allowed. `Contacts.csv` passes because a reserved name has to be followed
// by a dot or the end.
test.each([
  ['Revenue 2026.csv', 'taken', 'taken'],
  ['.hidden', 'taken', 'taken'],
  ['  ', 'refused', 'refused'],
  ['2025/26', 'refused', 'refused'],
  ['2025\\26', 'refused', 'refused'],
  ['..', 'refused', 'refused'],
  ['orders.', 'refused', 'refused'],
  ['ü'.repeat(128), 'refused', 'refused'],
  ['why?.csv', 'taken', 'refused'],
  ['con', 'taken', 'refused'],
  ['Aux.csv', 'taken', 'refused'],
  ['Contacts.csv', 'taken', 'taken'],
])('“%s” is %s, on Windows %s', (name, elsewhere, onWindows) => {
  const verdict = (windows: boolean) => (nameProblem(name, windows) ? 'refused' : 'taken')
  expect([verdict(false), verdict(true)]).toEqual([elsewhere, onWindows])
})

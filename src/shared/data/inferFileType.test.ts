/*
 * Checks that the last ending picks the source, in either letter case; .xls and a bare "csv" give
 * none.
 */
import { expect, test } from 'vitest'
import { inferFileType } from './inferFileType'

test.each([
  ['Q4.XLSX', 'excel'],
  ['macros.xlsm', 'excel'],
  ['old.xls', undefined],
  ['sales.2024.tsv', 'csv'],
  ['Stock.mdb', 'access'],
  ['shop.sqlite3', 'sqlite'],
  ['notes.txt', undefined],
  ['csv', undefined],
])('%s is read by %s', (name, type) => {
  expect(inferFileType(name)).toBe(type)
})

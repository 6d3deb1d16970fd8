/*
 * Pins the texts that describe a connection by its age and target, and the type inferred from a
 * file name. Ages are taken against a fixed moment, so the day of the run doesn't matter.
 */
import { expect, test } from 'vitest'
import { inferFileType } from '@/frontend/connections/engineOptions'
import { profileOf } from '@/frontend/state/testing/testWorkbench'
import { describeTarget } from './describeTarget'
import { formatLastUsed } from './formatLastUsed'

const NOW = Date.parse('2024-06-30T12:00:00.000Z')
const MINUTE = 60
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

// Units are tried at their first second and one second earlier, because ages round down: 3599
// seconds still read 59 minutes. The negative age is a time in the future.
test.each([
  [-MINUTE, 'Just now'],
  [59, 'Just now'],
  [60, '1m ago'],
  [HOUR - 1, '59m ago'],
  [HOUR, '1h ago'],
  [DAY - 1, '23h ago'],
  [DAY, '1d ago'],
  [30 * DAY - 1, '29d ago'],
  [30 * DAY, new Date(NOW - 30 * DAY * 1000).toLocaleDateString()],
])('a connection used %i seconds ago says %s', (seconds, text) => {
  expect(formatLastUsed(new Date(NOW - seconds * 1000).toISOString(), NOW)).toBe(text)
})

test('a connection that was never used says nothing of it', () => {
  expect(formatLastUsed(undefined, NOW)).toBeUndefined()
  expect(formatLastUsed('yesterday', NOW)).toBeUndefined()
})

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

// The profile from the helper already has a file path, as the empty case shows, so later rows must
// blank it to reach the fallbacks.
test.each([
  [{ host: 'db', port: 5432, database: 'sales' }, 'db:5432 · sales'],
  [{ host: 'db', filePath: undefined }, 'db'],
  [{}, '/data/a.db'],
  [{ filePath: '', database: 'Sample' }, 'Sample'],
  [{ filePath: undefined }, 'Local data source'],
])('%j leads to %s', (fields, target) => {
  expect(describeTarget({ ...profileOf('a'), ...fields })).toBe(target)
})

/*
 * Tests that table views are saved per connection, limited in number and read back from damaged
 * storage. Each test starts with an empty stubbed storage and a fixed clock, since the time of
 * saving decides which views stay.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import {
  clearTableViewPref,
  loadTableViewPref,
  MAX_SAVED_TABLE_VIEWS,
  readAllPrefs,
  saveTableViewPref,
} from './tableViewPrefs'

const KEY = 'vorlund.tableViewPrefs.v1'
const byName = [{ column: 'Name', direction: 'DESC' as const }]

beforeEach(() => {
  stubLocalStorage()
  vi.useFakeTimers({ now: new Date('2026-01-01T00:00:00Z') })
  // Vitest runs a function returned from beforeEach as cleanup after the test.
  return () => vi.useRealTimers()
})

test("a saved view is its connection's own and found whatever the case of the name", () => {
  // The limit of 0 must come back as 0 and not be taken for a missing one.
  saveTableViewPref('a', 'dbo.Orders', { sortBy: byName, limit: 0 })
  expect(loadTableViewPref('a', ' DBO.orders')).toMatchObject({ sortBy: byName, limit: 0 })
  expect(loadTableViewPref('b', 'dbo.Orders')).toBeNull()
  clearTableViewPref('a', 'DBO.ORDERS')
  expect(readAllPrefs()).toEqual({})
})

test('one view too many pushes out the one saved longest ago', () => {
  // Runs from 0 up to and including the maximum, so 201 views are saved. The clock moves a second
  // each time to give every view its own time, which makes t0 the oldest.
  for (let number = 0; number <= MAX_SAVED_TABLE_VIEWS; number += 1) {
    vi.advanceTimersByTime(1000)
    saveTableViewPref('a', `t${number}`, { sortBy: byName })
  }
  expect(Object.keys(readAllPrefs())).toHaveLength(MAX_SAVED_TABLE_VIEWS)
  expect(loadTableViewPref('a', 't0')).toBeNull()
  expect(loadTableViewPref('a', 't1')).not.toBeNull()
})

// In the last case a::t goes because its sortBy is no list. a::u keeps the sort that names a
// column, with ASC filled in, and loses its textual limit.
test.each([
  ['no JSON', '{', {}],
  ['a list', '[]', {}],
  [
    'broken entries',
    '{"a::t":{"sortBy":7},"a::u":{"sortBy":[{"column":"x"},{"direction":"DESC"}],"limit":"5"}}',
    { 'a::u': { sortBy: [{ column: 'x', direction: 'ASC' }], savedAt: '' } },
  ],
])('of %s in the storage, only what can be read counts', (_, text, prefs) => {
  stubLocalStorage({ [KEY]: text })
  expect(readAllPrefs()).toEqual(prefs)
})

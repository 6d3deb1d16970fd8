/*
 * Tests the list of recent statements against a stubbed localStorage that is new for each test.
 * Most steps go through the record helper, while the test of damaged data writes straight into the
 * map behind the stub.
 */
import { beforeEach, expect, it } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { forgetStrayQueries, loadRecentQueries, recordRecentQuery } from './recentQueries'

let storage: Map<string, string>

beforeEach(() => {
  storage = stubLocalStorage()
})

const record = (sql: string, rowCount = 0) =>
  recordRecentQuery('c1', { sql, executionTimeMs: 3, rowCount }).map((entry) => entry.sql)

it('keeps the last ten distinct statements of each connection, the newest first', () => {
  // Eleven statements for ten places push out SELECT 1. Recording SELECT 5 again then moves it to
  // the front without costing another entry its place.
  for (let n = 1; n <= 11; n += 1) record(`SELECT ${n}`)
  expect(record('\n SELECT 5 ', 7)).toEqual(
    [5, 11, 10, 9, 8, 7, 6, 4, 3, 2].map((number) => `SELECT ${number}`),
  )
  expect(loadRecentQueries('c1')[0]).toMatchObject({ sql: 'SELECT 5', rowCount: 7, executionTimeMs: 3 })
  // Case matters in the comparison, so this is a new statement, and the oldest one makes room for
  // it.
  expect(record('select 5')).toHaveLength(10)
  expect(loadRecentQueries('c2')).toEqual([])
})

it('leaves out a script that would take the room of the other preferences', () => {
  record('SELECT 1')
  // The quotes and the keyword bring this to 20,009 characters, just over the limit of 20,000.
  record(`SELECT '${'x'.repeat(20_000)}'`)
  expect(loadRecentQueries('c1')).toHaveLength(1)
})

it('reads what it can of a damaged list, and heals it', () => {
  const whole = { id: 'a', sql: 'SELECT 1', executionTimeMs: 1, rowCount: 1, executedAt: 'now' }
  storage.set('vorlund.recentQueries.c1', JSON.stringify([{ ...whole, rowCount: '1' }, null, whole]))
  expect(loadRecentQueries('c1')).toEqual([whole])
  storage.set('vorlund.recentQueries.c1', '{"a"')
  // A blank statement is not stored and returns the list as read, here empty because the JSON is
  // broken. The next real statement overwrites the broken text.
  expect(record(' ')).toEqual([])
  expect(record('SELECT 2')).toEqual(['SELECT 2'])
})

it('goes with its connection, unless the list of connections is missing', () => {
  const ids = ['c1', 'gone', 'federation:s1']
  for (const id of ids) recordRecentQuery(id, { sql: 'SELECT 1', executionTimeMs: 3, rowCount: 1 })
  const listKept = () => ids.filter((id) => loadRecentQueries(id).length > 0)
  forgetStrayQueries([])
  expect(listKept()).toEqual(ids)
  // The federation id survives although it is not among the connections.
  forgetStrayQueries([{ id: 'c1' }])
  expect(listKept()).toEqual(['c1', 'federation:s1'])
})

/*
 * Checks how many rows `runReadOnlySourceQuery` and a scorecard run bring back from tables and
 * saved queries of different sizes. A fake back end runs each statement on one in-memory SQLite
 * database, cuts the rows at the requested maximum and reports whether it cut. The tables are
 * shared by all tests, while the recorded statements and the back end are set up anew before each.
 */
import Database from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import type { RowValues } from '@/shared/data/cellValue'
import type { InsightSource } from '@/shared/insights/insightSource'
import { tableOf } from '@/shared/insights/testing/testMetrics'
import { createScorecardRun } from './createScorecardRun'
import { runReadOnlySourceQuery } from './runReadOnlySourceQuery'

/**
 * Yields 1 up to `rows`. The text ends after `SELECT i`, so that a table can append columns before
 * its `FROM n`.
 */
const count = (rows: number) =>
  `WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${rows}) SELECT i`
/**
 * With `i` these make 40 columns, so Wide holds 50,001 × 40 = 2,000,040 cells. It has fewer rows
 * than Most, which is read whole, so only its width can hold it back.
 */
const others = Array.from({ length: 39 }, (_, index) => `i AS c${index}`).join()
const database = new Database(':memory:').exec(`
  CREATE TABLE Page AS ${count(5000)} FROM n;
  CREATE TABLE Tills AS ${count(10_090)} FROM n;
  CREATE TABLE Most AS ${count(100_000)} FROM n;
  CREATE TABLE Large AS ${count(100_001)} FROM n;
  CREATE TABLE Wide AS ${count(50_001)}, ${others} FROM n;`)

let statements: string[]
beforeEach(() => {
  stubLocalStorage()
  statements = []
  const requests = new RequestTable()
  requests.handle('insights', { validateReadOnlySql: () => ({ ok: true }) })
  requests.handle('savedQueries', { list: () => [] })
  requests.handle('query', {
    read: (request) => {
      statements.push(request.sql)
      const statement = database.prepare<[], RowValues>(request.sql)
      const columns = statement.columns().map(({ name }) => ({ name, dataType: 'int', nullable: true }))
      const all = statement.all()
      // A maximum of 0 or none means all rows.
      const rows = all.slice(0, request.maxRows || all.length)
      // For Tills at 5000 this reports a cut and an estimate of 10,090; for Page at 5000 it
      // reports no cut, as 5000 is not below 5000.
      const more = { truncated: rows.length < all.length, totalRowCountEstimate: all.length }
      const resultSets = [{ columns, rows, rowCount: rows.length, ...more }]
      return { ...request, queryId: '', dialect: 'sqlite', resultSets, executionTimeMs: 0, executedAt: '' }
    },
  })
  answerPageWith(requests)
})

const table = (tableName: string, more?: Partial<InsightSource>): InsightSource =>
  ({ kind: 'table', schema: '', tableName, fullName: tableName, maxRows: 5000, ...more }) as InsightSource
/**
 * The list of saved queries is empty, so the id matches nothing and the SQL has to come from the
 * snapshot.
 */
const query = (sqlSnapshot: string): InsightSource => ({
  kind: 'saved_query',
  savedQueryId: 'gone',
  nameSnapshot: '',
  sqlSnapshot,
  maxRows: 5000,
})

test.each<[string, InsightSource, number, boolean]>([
  ['a table of just as many rows as the limit', table('Page'), 5000, false],
  ['a table that was cut', table('Tills'), 10_090, false],
  ['the largest table', table('Most'), 100_000, false],
  ['one row too many', table('Large'), 5000, true],
  ['too many cells', table('Wide'), 5000, true],
  ['a chosen limit', table('Tills', { isLimitChosen: true }), 5000, true],
  ['another limit', table('Tills', { maxRows: 10_000 }), 10_000, true],
  ['a saved query', query('SELECT * FROM Tills'), 10_090, false],
  ['one of just as many rows as the limit', query('SELECT * FROM Page'), 5000, false],
  ['one with the limit in it', query('SELECT * FROM Tills LIMIT 5000'), 5000, true],
  ['a large one', query('SELECT * FROM Large'), 5000, true],
  ['its own "top ten"', query('SELECT * FROM Tills LIMIT 10'), 10, false],
])('%s is read as far as it should be', async (_, source, rowCount, truncated) => {
  const outcome = await runReadOnlySourceQuery('c', source, 'sqlite')
  if (!outcome.ok) throw new Error(outcome.error)
  expect([outcome.dataset.rows.length, outcome.dataset.truncated]).toEqual([rowCount, truncated])
})

test("a metric's own table is read whole, too", async () => {
  const run = createScorecardRun('c', 'sqlite')
  const outcome = await run({ jobKey: 't', source: { ...tableOf('Tills'), schema: '' } })
  expect(outcome).toMatchObject({ dataset: { rows: { length: 10_090 }, truncated: false } })
})

test.each([
  ['a small table', table('Few')],
  ['a limit that was chosen for a slow view', table('Tills', { isLimitChosen: true })],
])('%s takes one statement', async (_, source) => {
  // The body runs once for each case on the shared database, so the second run must accept the
  // table that the first one made.
  database.exec('CREATE TABLE IF NOT EXISTS Few AS SELECT 1 AS i')
  await runReadOnlySourceQuery('c', source, 'sqlite')
  expect(statements).toHaveLength(1)
})

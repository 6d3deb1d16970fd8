/*
 * Checks table metrics against an in-memory SQLite database that holds days and prices as texts. A
 * read builds one metric, executes its planned jobs through a fresh scorecard run and takes the
 * metric's final value, while the request handlers pass the produced SQL to the database. The same
 * filters run under several row limits, so rows filtered after fetching must agree with rows
 * filtered in SQL.
 */
import Database from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import type { RowValues } from '@/shared/data/cellValue'
import { buildScorecardResult } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import {
  buildScorecardExecutionPlan,
  type ScorecardSources,
} from '@/shared/insights/engine/scorecard/sourcePlan'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type {
  ScorecardSourceFilter,
  ScorecardTableSource,
} from '@/shared/insights/scorecard/scorecardMetricSource'
import { metricOf, tableOf } from '@/shared/insights/testing/testMetrics'
import { createScorecardRun } from './createScorecardRun'

/** The amounts are powers of two, so that each sum tells its rows. */
const database = new Database(':memory:').exec(`
  CREATE TABLE Sales (region TEXT, sold TEXT, price TEXT, amount INT, paid DATE);
  INSERT INTO Sales VALUES
    ('South', '13/03/2024', '1,025.50', 1, '2024-03-13'), ('South', '14/4/2024', '999.00', 2, '2024-03-05'), ('North', '05/03/2024', '$2,000', 4, '2024-03-14'),
    ('North', '12/03/2024', '12', 8, NULL), ('North', '03/11/2023', '1,025.50', 16, NULL), ('South', '13/3/2024', '-', 32, NULL),
    ('South', NULL, NULL, 64, NULL);
  CREATE TABLE Calls AS WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < 100000)
  SELECT printf('%d/03/2024 %d:%02d:%02d', 13 + i / 50000, i / 3600 % 24, i / 60 % 60, i % 60) AS sold, 1 AS amount FROM n`)

beforeEach(() => {
  const requests = new RequestTable()
  requests.handle('insights', { validateReadOnlySql: () => ({ ok: true }) })
  requests.handle('query', {
    read: (request) => {
      const statement = database.prepare<[], RowValues>(request.sql)
      const columns = statement
        .columns()
        .map(({ name, type }) => ({ name, dataType: type ?? '', nullable: true }))
      // The answer keeps to the cap of the request, so a large table comes back cut; rowCount is
      // taken after the cut.
      const rows = statement.all().slice(0, request.maxRows)
      const resultSets = [{ columns, rows, rowCount: rows.length }]
      return { ...request, queryId: '', dialect: 'sqlite', resultSets, executionTimeMs: 0, executedAt: '' }
    },
  })
  answerPageWith(requests)
})

const read = async (source: Partial<ScorecardTableSource>) => {
  const config = normalizeScorecardConfig({
    mode: 'multi_metric',
    metrics: [metricOf('m', { ...tableOf('Sales'), ...source })],
  })
  const run = createScorecardRun('c', 'sqlite')
  const resolvedSources: Record<string, ScorecardSources[string]> = {}
  // The second plan is built with the results of the first, so it can ask for sums where rows were
  // cut. A job key that has a result already isn't run again.
  for (const _ of ['tables', 'summaries']) {
    for (const job of buildScorecardExecutionPlan(config, resolvedSources))
      resolvedSources[job.jobKey] ??= await run(job)
  }
  return buildScorecardResult({ rows: [], config, resolvedSources }).flatMetrics[0]
}

// The sums name their rows: 33 is 1 + 32, two spellings of 13 March, and 94 is the rest of 127,
// including the row without a day. In the last case, 8 needs the day to come first, as 13/03/2024
// in the South shows. With the month first, 05/03 and 12/03 would both pass and give 12.
test.each<[ScorecardSourceFilter[], number | null]>([
  [[{ column: 'sold', operator: 'eq', value: '13/03/2024' }], 33],
  [[{ column: 'sold', operator: 'eq', value: '2024-03-13' }], 33],
  [[{ column: 'sold', operator: 'in', values: ['05/03/2024', '2024-03-12', '(Blank)'] }], 76],
  [[{ column: 'sold', operator: 'neq', value: '13/03/2024' }], 94],
  [[{ column: 'sold', operator: 'lte', value: '12.03.2024' }], 28],
  [[{ column: 'sold', operator: 'gt', value: '2031-01-01' }], null],
  [[{ column: 'price', operator: 'gte', value: 1000 }], 21],
  [[{ column: 'price', operator: 'eq', value: 1025.5 }], 17],
  [[{ column: 'paid', operator: 'eq', value: '13/03/2024' }], 1],
  [[{ column: 'paid', operator: 'gte', value: '13.3.2024' }], 5],
  [[{ column: 'paid', operator: 'in', values: ['05/03/2024', '13/03/2024'] }], 3],
  [
    // None of the rows in the North tells the order of day and month.
    [
      { column: 'region', operator: 'eq', value: 'North' },
      { column: 'sold', operator: 'gte', value: '2024-03-06' },
    ],
    8,
  ],
])('%j finds the same rows in a small table as in one that its database adds up', async (filters, sum) => {
  // The seven rows fit under a limit of 100, but not under 3 or 1.
  for (const maxRows of [100, 3, 1]) expect(await read({ filters, maxRows })).toMatchObject({ actual: sum })
})

// Calls has 100,001 different texts, more than the 100,000 that a listing may return: its clock
// wraps after 86,400 seconds, but the day has moved on at 50,000. In Sales, 05/03/2024 may be 5
// March or 3 May, and the paid days, written with the year first, don't settle it.
test.each([
  ['Calls', 'sold', '2024-03-13', '"sold" has too many texts to filter by days or numbers'],
  ['Sales', 'paid', '05/03/2024', '"05/03/2024" can be two days (filter on "paid")'],
])(
  'a metric of %s whose filter on %s by %s can not be judged says so',
  async (tableName, column, value, error) => {
    const filters: ScorecardSourceFilter[] = [{ column, operator: 'gte', value }]
    expect(await read({ tableName, filters })).toMatchObject({ actual: null, error })
  },
)

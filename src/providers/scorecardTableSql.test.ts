/*
 * Checks the SQL built for scorecard tables against the in-memory evaluation of the same filters
 * and metrics. `checkEngine` fills small tables on a real engine, then registers tests that run
 * the generated statements there and compare ids or figures with those computed from the plain
 * rows. Filtered statements may return more rows than wanted, because the predicates run again
 * afterwards, but they must not lose one. Dialects without an engine here are covered by comparing
 * or searching the statement text.
 */
import { afterAll, describe, expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import type { DateBucket } from '@/shared/insights/dateBucket'
import { readTexts } from '@/shared/insights/engine/rows/readTexts'
import { buildScorecardResult } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import { applyScorecardPredicates } from '@/shared/insights/engine/scorecard/metricSources'
import {
  type FittedFilter,
  makeScorecardSourceJobKey,
  planSummaryJob,
  type ScorecardSources,
} from '@/shared/insights/engine/scorecard/sourcePlan'
import { buildScorecardTableSql } from '@/shared/insights/engine/scorecard/tableSourceSql'
import { readSummaryRows } from '@/shared/insights/engine/scorecard/tableSummary'
import { buildTableSummarySql } from '@/shared/insights/engine/scorecard/tableSummarySql'
import { listKeptTexts } from '@/shared/insights/engine/scorecard/textFilters'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type {
  ScorecardSourceFilter,
  ScorecardTableSource,
} from '@/shared/insights/scorecard/scorecardMetricSource'
import { metricOf, tableOf } from '@/shared/insights/testing/testMetrics'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { isReadOnlySelectSql } from './safety/isReadOnlySelectSql'
import { describeWithMariadb } from './testing/describeWithMariadb'
import { type Engine, openEngine, openMysqlEngine } from './testing/openEngine'

/**
 * Holds a backslash directly before a quote, because MySQL reads a backslash as an escape by
 * default while other dialects take it literally, so doubling the quote alone is not enough
 * everywhere.
 */
const HOSTILE = "x\\' OR 1=1 -- "

/** With the ids that the page keeps. */
const FILTERS: [FittedFilter, number[]][] = [
  [{ column: 'state', operator: 'eq', value: HOSTILE }, [5]],
  [{ column: 'state', operator: 'neq', value: 'paid' }, [2, 3, 4, 5]],
  [{ column: 'state', operator: 'eq', value: '(Blank)' }, [3, 4]],
  [{ column: 'state', operator: 'is_null' }, [3, 4]],
  [{ column: 'state', operator: 'eq', value: 'paid', values: ['Paid'] }, [2]],
  [JSON.parse('{ "column": "state", "operator": "eq", "value": null }'), [1, 2, 3, 4, 5]],
  [{ column: 'amount', operator: 'in', values: [5, '(Blank)'] }, [1, 3]],
  [{ column: 'amount', operator: 'neq', value: 5 }, [2, 3, 4, 5]],
  [{ column: 'amount', operator: 'gt', value: 20 }, [4, 5]],
  [{ column: 'sold', operator: 'lte', value: '2024-03-31' }, [1, 2]],
  [{ column: 'sold', dataType: 'timestamp', operator: 'lte', value: '2024-03-31' }, [1, 2]],
]

const COLUMNS = [
  'id int',
  'state varchar',
  'amount int',
  'done boolean',
  'sold timestamp',
  'quarter varchar',
].map((column) => {
  // Only the first two words are taken, so a type of several words would be cut: `timestamp with
  // time zone` would become `timestamp`.
  const [name = '', dataType = ''] = column.split(' ')
  return { name, dataType, nullable: true }
})

const MONTH = { dateField: 'sold', preset: 'mtd' } as const

/**
 * Each pair overrides the source and then the metric; whatever a pair leaves out comes from the
 * defaults set in the test, such as `amount` as the value field.
 */
const SUMMARIZED: [Partial<ScorecardTableSource>, Partial<ScorecardMetric>][] = [
  [{ dateField: 'sold' }, { targetBinding: { kind: 'query_field', field: 'id', aggregation: 'MAX' } }],
  [{}, { targetBinding: { kind: 'query_field', field: 'id' } }],
  [{ aggregation: 'AVG', dateWindow: MONTH }, { priorBinding: { kind: 'previous_period', ...MONTH } }],
  [{ aggregation: 'MIN', filters: [{ column: 'state', operator: 'neq', value: 'paid' }] }, {}],
  [{ aggregation: 'MAX', filters: [{ column: 'amount', operator: 'lt', value: 100 }] }, {}],
  [{ aggregation: 'COUNT', valueField: 'state', dateField: 'sold' }, {}],
  [{ aggregation: 'COUNT_DISTINCT', valueField: 'state', dateWindow: MONTH }, {}],
  [
    {
      aggregation: 'COUNT',
      valueField: 'state',
      dateField: 'sold',
      filters: [{ column: 'amount', operator: 'neq', value: 30 }],
    },
    { targetBinding: { kind: 'query_field', field: 'id', aggregation: 'MAX' } },
  ],
]

/**
 * `dateBucket` tells how wide the value is: `2024-03` with `iso_month` stands for a whole month,
 * `2024-03-31` with `iso_day` for one day.
 */
const select = (field: string, value: string, dateBucket?: DateBucket): CrossFilter[] => [
  { sourceTileId: 'tile', field, values: [value], dateBucket },
]

/** What a click on a chart of the same table selects. */
const SELECTIONS = [
  [],
  select('STATE', 'Paid'),
  select('state', '(Blank)'),
  select('amount', '20'),
  select('sold', '2024-03', 'iso_month'),
  select('sold', '2024-03-31', 'iso_day'),
]

/**
 * Must be awaited inside a `describe` callback: the tables are filled while tests are being
 * collected, and the tests below are registered only after that.
 */
const checkEngine = async (dialect: SqlDialect, engine: Engine) => {
  afterAll(() => engine.close())
  // The explicit NULL on `sold` matters on MySQL and MariaDB, which can otherwise make a TIMESTAMP
  // column NOT NULL and put the current time where row 3 needs a null.
  await engine.run(
    'CREATE TABLE tickets (id INT, state VARCHAR(40), amount INT, done BOOLEAN, sold TIMESTAMP NULL, quarter CHAR(2))',
  )
  // Rows 1 and 2 differ in the case of `state`, and rows 3 and 4 hold null and empty text, which
  // both count as `(Blank)`. Row 2 lies at 10:00 on 31 March, so a filter up to that day has to
  // include its later hours.
  await engine.run(`INSERT INTO tickets VALUES
    (1, 'paid', 5, TRUE, '2024-03-01 10:00:00', 'Q1'), (2, 'Paid', 20, FALSE, '2024-03-31 10:00:00', 'Q1'), (3, NULL, NULL, NULL, NULL, 'Q4'),
    (4, '', 100, TRUE, '2024-04-02 10:00:00', 'Q2'), (5, ${formatSqlStringLiteral(HOSTILE, dialect)}, 30, FALSE, '2024-04-03 10:00:00', 'Q2')`)
  await engine.run('CREATE TABLE letters (id INT, sent VARCHAR(20))')
  // The dates are written day first: 13 cannot be a month, which settles that `5/3/2024` is 5
  // March and not 3 May.
  await engine.run("INSERT INTO letters VALUES (1, '13/03/2024'), (2, '5/3/2024'), (3, NULL), (4, '')")
  const read = async (filter: ScorecardSourceFilter) => {
    const sql = buildScorecardTableSql({ ...tableOf('tickets'), schema: '', filters: [filter] }, dialect)
    const { columns, rows } = await engine.run(sql)
    return rows.map((cells) =>
      Object.fromEntries(columns.map(({ name }, index) => [name, cells[index] ?? null])),
    )
  }

  test.each(FILTERS)('the server drops no row that %j keeps', async (filter, ids) => {
    // Filtering again in memory removes surplus rows, so a wide statement passes while a row lost
    // on the server shows up as a missing id. `Number` evens out engines that return ids as text.
    expect(applyScorecardPredicates(await read(filter), [filter]).map(({ id }) => Number(id))).toEqual(ids)
  })

  // Crosses 8 metrics with 6 selections, giving 48 cases per engine. The selection goes first to
  // match the callback's parameters and the two `%j` in the title.
  const summarized = SUMMARIZED.flatMap((metric) =>
    SELECTIONS.map((selection) => [selection, ...metric] as const),
  )
  test.each(summarized)(
    'a summary gives the figures of all rows: %j %j',
    async (crossFilters, source, more) => {
      // `source` is spread last so that the counting cases can replace `amount` with `state`.
      const metric = metricOf(
        'm',
        { ...tableOf('tickets'), schema: '', valueField: 'amount', ...source },
        more,
      )
      const config = normalizeScorecardConfig({ mode: 'multi_metric', metrics: [metric] })
      const tableKey = makeScorecardSourceJobKey(metric.actualSource)
      const load = async (sql: string) => {
        const { columns, rows } = await engine.run(sql)
        return rows.map((cells) =>
          Object.fromEntries(columns.map(({ name }, index) => [name, cells[index] ?? null])),
        )
      }
      const rows = readTexts({ columns: COLUMNS, rows: await load('SELECT * FROM tickets'), rowCount: 5 })
      // The truncated form keeps row 1 alone. Its amount is 5, while the amounts of all rows add
      // up to 155, so figures taken from the cut rows would stand out.
      const tableOfRows = (truncated: boolean): ScorecardSources => ({
        [tableKey]: {
          ok: true,
          dataset: { columns: COLUMNS, rows: truncated ? rows.slice(0, 1) : rows, truncated },
        },
      })
      // Planning starts from the truncated table, the situation in which a summary has to stand in
      // for the rows.
      const job = planSummaryJob(metric, tableOfRows(true), crossFilters)
      if (!job?.summary || job.source.kind !== 'table') throw new Error('No summary')
      const summed = await load(buildTableSummarySql(job.source, job.summary, dialect))
      // The same `job.summary` shapes the statement and reads its rows back, so both sides have to
      // agree on the column layout.
      const dataset = { columns: [], rows: readSummaryRows(summed, job.summary), truncated: false }
      const evaluate = (resolvedSources: ScorecardSources) => {
        // `rows` is empty, so the figures can come only from `resolvedSources`; the config has one
        // metric, hence the single result.
        const [result] = buildScorecardResult({ rows: [], config, resolvedSources, crossFilters }).flatMetrics
        const { actual, prior, comparedWithPrior, target, sparkline = [], cutAtRows } = result ?? {}
        const points = sparkline.map(({ label, value }) => [label, value])
        return { actual, prior, comparedWithPrior, target, points, cutAtRows }
      }
      const exact = evaluate(tableOfRows(false))
      // Guards against two nulls agreeing by accident. A selection may legitimately leave nothing:
      // blank states combined with amounts under 100 leave no amount to take a maximum of.
      if (crossFilters.length === 0) expect(exact.actual).not.toBeNull()
      // The other source still holds just one row, so equality here shows that the summary was
      // used.
      expect(evaluate({ ...tableOfRows(true), [job.jobKey]: { ok: true, dataset } })).toEqual(exact)
    },
  )

  test.each<[Omit<ScorecardSourceFilter, 'column'>, number[]]>([
    [{ operator: 'lte', value: '2024-03-05' }, [2]],
    [{ operator: 'neq', value: '13/03/2024' }, [2, 3, 4]],
  ])('the server finds the written days that %j keeps', async (test, ids) => {
    const filter = { ...test, column: 'sent' }
    const letters = { ...tableOf('letters'), schema: '' }
    const keys = [{ name: 'sent', dataType: 'varchar(20)' }]
    // With a key and neither days nor measures, the summary serves to list the texts found in the
    // column.
    const texts = await engine.run(buildTableSummarySql(letters, { days: [], keys, measures: [] }, dialect))
    // The date comparison happens here in memory; the next statement merely looks for the texts
    // that passed, so the server never has to parse a written date.
    const kept = listKeptTexts(
      filter,
      texts.rows.map(([text = null]) => text),
    )
    if (!kept) throw new Error('No text is kept')
    const { rows } = await engine.run(buildScorecardTableSql({ ...letters, filters: [kept] }, dialect))
    // The default sort compares as text, which suits these one-digit ids but would put 10 before
    // 2.
    expect(rows.map(([id]) => Number(id)).sort()).toEqual(ids)
  })

  test('a boolean is written as the server knows it', async () => {
    // No predicate runs afterwards, so the statement itself must keep the null of row 3 beside the
    // false of rows 2 and 5.
    expect(await read({ column: 'done', operator: 'neq', value: true })).toHaveLength(3)
  })

  test('a value stays a value', async () => {
    // If the quote ended the literal, `OR 1=1` would match all five rows instead of row 5.
    expect(await read({ column: 'state', operator: 'eq', value: HOSTILE })).toHaveLength(1)
  })
}

describe.each(['sqlite', 'duckdb', 'postgres'] as const)('on %s', async (dialect) =>
  checkEngine(dialect, await openEngine[dialect]()),
)

describeWithMariadb('on mysql', async (server) => {
  const engine = await openMysqlEngine(server)
  await checkEngine('mysql', engine)

  test('a day is one in UTC, wherever the server stands', async () => {
    // The setting belongs to the session, and TIMESTAMP values are converted from it to UTC when
    // stored: 05:00 on 1 March becomes 19:00 on 29 February, and 15:00 becomes 05:00 on 1 March.
    await engine.run("SET time_zone = '+10:00'")
    await engine.run('CREATE TABLE moments (sold TIMESTAMP)')
    await engine.run("INSERT INTO moments VALUES ('2024-03-01 05:00:00'), ('2024-03-01 15:00:00')")
    const days = [{ name: 'sold', dataType: 'timestamp' }]
    const sql = buildTableSummarySql(
      { ...tableOf('moments'), schema: '' },
      { days, keys: [], measures: [] },
      'mysql',
    )
    const { rows } = await engine.run(sql)
    expect(rows.flat().sort()).toEqual(['2024-02-29', '2024-03-01'])

    const filters = [{ column: 'sold', operator: 'lte', value: '2024-02-29' } as const]
    const narrowed = buildScorecardTableSql({ ...tableOf('moments'), schema: '', filters }, 'mysql')
    // The row prints as 1 March in session time although its UTC day is 29 February, so a filter
    // up to that day must still return it.
    expect((await engine.run(narrowed)).rows).toContainEqual(['2024-03-01 05:00:00'])
    await engine.run('SET time_zone = DEFAULT')
  })
})

// A bracket in a name is doubled in T-SQL, and text outside ASCII gets the N prefix. The bound for
// 31 March is before 2 April, a day wider than an exact cut, while the `varchar` column is
// compared with its date-like value as plain text.
test.each<[SqlDialect, string]>([
  [
    'tsql',
    "SELECT TOP (5000) * FROM [main].[T] WHERE [a]]b] = N'東京' AND [day] < '2024-04-02T00:00:00' AND [text] = '2024-04-01'",
  ],
  [
    'oracle',
    `SELECT * FROM "main"."T" WHERE "a]b" = '東京' AND "day" < TIMESTAMP '2024-04-02 00:00:00' AND "text" = '2024-04-01' FETCH FIRST 5000 ROWS ONLY`,
  ],
])('the statement in %s', (dialect, sql) => {
  const filters: FittedFilter[] = [
    { column: 'a]b', operator: 'eq', value: '東京' },
    {
      column: 'day',
      dataType: dialect === 'oracle' ? 'DATE' : 'datetime',
      operator: 'lte',
      value: '2024-03-31',
    },
    { column: 'text', dataType: 'varchar', operator: 'eq', value: '2024-04-01' },
  ]
  expect(buildScorecardTableSql({ ...tableOf('T'), filters }, dialect)).toBe(sql)
})

test.each<[SqlDialect, string, string]>([
  ['tsql', 'datetimeoffset(7)', "CAST([sold] AT TIME ZONE 'UTC' AS DATE)"],
  ['oracle', 'TIMESTAMP(6) WITH TIME ZONE', `TRUNC("sold" AT TIME ZONE 'UTC')`],
  ['postgres', 'timestamp with time zone', `CAST("sold" AT TIME ZONE 'UTC' AS DATE)`],
])('a day in %s is one in UTC', (dialect, dataType, day) => {
  const sql = buildTableSummarySql(
    tableOf('T'),
    {
      days: [{ name: 'sold', dataType }],
      keys: [{ name: 'state', dataType: 'varchar' }],
      measures: [{ name: 'amount', dataType: 'int' }],
    },
    dialect,
  )
  // The conversion to UTC must come before the cut to a day, or times near midnight would fall
  // into the wrong group.
  expect(sql).toContain(`GROUP BY ${day}, `)
  expect(isReadOnlySelectSql(sql, dialect)).toEqual({ ok: true })
})

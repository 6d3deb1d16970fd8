import { afterAll, describe, expect, test, vi } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { buildScorecardResult } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import { findLatestDay } from '@/shared/insights/engine/scorecard/rowDays'
import { COMPARISON_PRESETS, type ComparisonPreset } from '@/shared/insights/scorecard/scorecardPeriod'
import { generateScorecardSql } from '@/shared/insights/scorecardSql/generateScorecardSql'
import type {
  CategoryTargetJoinParams,
  PeriodOverPeriodParams,
  ScorecardSqlFilter,
  ScorecardSqlSpec,
  UnionMetricSpec,
} from '@/shared/insights/scorecardSql/scorecardSqlSpec'
import { metricOf } from '@/shared/insights/testing/testMetrics'
import { isReadOnlySelectSql } from './safety/isReadOnlySelectSql'
import { describeWithMariadb } from './testing/describeWithMariadb'
import { type Engine, openEngine, openMysqlEngine } from './testing/openEngine'

/** The days in each preset's window and in the one before, for a table that ends on the given day. */
const DAYS: Record<string, Record<ComparisonPreset, [number, number]>> = {
  '2023-03-31': {
    mtd: [31, 28],
    qtd: [90, 92],
    ytd: [90, 90],
    rolling_30d: [30, 30],
    rolling_90d: [90, 90],
    yoy: [365, 365],
  },
  '2024-02-29': {
    mtd: [29, 31],
    qtd: [60, 61],
    ytd: [60, 59],
    rolling_30d: [30, 30],
    rolling_90d: [90, 90],
    yoy: [366, 365],
  },
  '2024-12-31': {
    mtd: [31, 30],
    qtd: [92, 92],
    ytd: [366, 365],
    rolling_30d: [30, 30],
    rolling_90d: [90, 90],
    yoy: [366, 365],
  },
  '2024-05-30': {
    mtd: [30, 30],
    qtd: [60, 60],
    ytd: [151, 150],
    rolling_30d: [30, 30],
    rolling_90d: [90, 90],
    yoy: [366, 365],
  },
}

const tableUntil = (anchor: string) => `until_${anchor.replaceAll('-', '')}`

/** For each month, quarter and year, dated at its start or its end, with a target of 1 a month; and one for each day. */
const GOALS = Object.entries({ Month: 1, Quarter: 3, Year: 12, Day: 0 }).flatMap(([name, months]) =>
  Array.from({ length: months ? 36 / months : 1096 }, (_, index) => {
    const day = (month: number, date: number) =>
      new Date(Date.UTC(2022, month, date)).toISOString().slice(0, 10)
    if (!months) return `('Day', '${day(0, index + 1)}', 1)`
    const [start, end] = [day(index * months, 1), day((index + 1) * months, 0)]
    return `('${name}', '${start}', ${months}), ('${name} end', '${end}', ${months})`
  }),
)

const isoDay = (year: number, month: number, day: number) =>
  new Date(Date.UTC(year, month, day)).toISOString().slice(0, 10)
const FIRSTS = Array.from({ length: 24 }, (_, month) => isoDay(2023, month, 1))
const LASTS = FIRSTS.map((_, month) => isoDay(2023, month + 1, 0))

/** The dates with a value of 1 and those without any, then what a year to date has of them, and until when. */
const CLOSINGS: Record<string, [string[], string[], number | null, number | null, string]> = {
  'the month still runs': [FIRSTS.slice(0, 23), FIRSTS.slice(23), 11, 11, '2024-11-01'],
  'books are closed late': [LASTS.slice(0, 22), LASTS.slice(22), 10, 10, '2024-10-31'],
  'a year is mistyped': [[...FIRSTS.slice(0, 23), '2206-12-01'], FIRSTS.slice(23), 11, 11, '2024-11-01'],
  'a gap is no end': [FIRSTS.toSpliced(14, 1), FIRSTS.slice(14, 15), 11, 12, '2024-12-01'],
  'one area is known': [FIRSTS, FIRSTS.slice(23), 12, 12, '2024-12-01'],
  'nothing is known': [[], FIRSTS, null, null, '2024-12-01'],
  // Where a month has more dates, an empty one is a day without sales.
  'nothing was sold': [[...FIRSTS, ...LASTS.slice(0, 22)], LASTS.slice(22), 22, 24, '2024-12-31'],
  'a month without sales': [[...FIRSTS, ...LASTS].sort().slice(0, 46), ['2024-12-05'], 22, 23, '2024-12-05'],
}

const TABLES = [
  'CREATE TABLE closings (area VARCHAR(29), sold DATE, amount INTEGER, plan INTEGER)',
  ...Object.entries(CLOSINGS).flatMap(([area, [known, open]]) => {
    const rows = [...known.map((day) => `'${day}', 1`), ...open.map((day) => `'${day}', NULL`)]
    return `INSERT INTO closings VALUES ${rows.map((row) => `('${area}', ${row}, 1)`).join(', ')}`
  }),
  'CREATE TABLE rhythms (area VARCHAR(19), target_month DATE, amount INTEGER)',
  `INSERT INTO rhythms VALUES ${GOALS.join(', ')}`,
  ...Object.keys(DAYS).flatMap((anchor) => {
    const dayBefore = (days: number) =>
      new Date(Date.parse(anchor) - days * 86_400_000).toISOString().slice(0, 10)
    const rows = Array.from({ length: 800 }, (_, days) => `('East', '${dayBefore(days)} 15:30:00', 1)`)
    return [
      `CREATE TABLE ${tableUntil(anchor)} (area VARCHAR(9), sold TIMESTAMP, amount INTEGER)`,
      `INSERT INTO ${tableUntil(anchor)} VALUES ${rows.join(', ')}`,
    ]
  }),
  'CREATE TABLE sales (area VARCHAR(9), sold DATE, amount INTEGER)',
  "INSERT INTO sales VALUES ('East', '2024-01-05', 1), ('East', '2024-02-05', 2), ('North', '2024-02-06', 6)",
  'CREATE TABLE slips (area VARCHAR(9), sold DATE, amount INTEGER)',
  "INSERT INTO slips VALUES ('East', '2024-01-05', 3), ('East', '2024-02-05', 5), ('East', '2206-02-05', 9)",
  'CREATE TABLE thirds (area VARCHAR(9), sold DATE, amount INTEGER)',
  "INSERT INTO thirds VALUES ('East', '2024-01-05', 1), ('East', '2024-01-05', 0), ('East', '2024-01-05', 0)",
  'CREATE TABLE plans (area VARCHAR(9), month DATE, amount INTEGER)',
  "INSERT INTO plans VALUES ('East', '2023-12-01', 90), ('East', '2024-01-01', 10), ('East', '2024-02-01', 20), ('East', '2024-03-01', 90), ('West', '2024-03-01', 90)",
  "INSERT INTO plans VALUES ('Late', '2024-02-01', 5), ('Late', '2024-03-01', 5), ('Year', '2023-02-01', 99), ('Year', '2024-02-01', 99)",
  "INSERT INTO plans VALUES ('Ends', '2024-01-31', 5), ('Ends', '2024-02-29', 6), ('Open', '2024-01-01', 5), ('Open', '2024-02-01', NULL)",
  'CREATE TABLE goals (area VARCHAR(9), pillar VARCHAR(9), goal INTEGER, baseline INTEGER)',
  "INSERT INTO goals VALUES ('East', 'Core', 4, 1), ('East', 'Core', 6, 1), ('West', NULL, 7, 5)",
]

const METRIC = { metricName: 'East', valueColumn: 'amount', aggregation: 'SUM' } as const

const periods = (params: Partial<PeriodOverPeriodParams>): ScorecardSqlSpec => ({
  templateKind: 'period_over_period',
  params: { tableName: 'sales', dateColumn: 'sold', preset: 'ytd', metrics: [METRIC], ...params },
})
const union = (...metrics: Partial<UnionMetricSpec>[]): ScorecardSqlSpec => ({
  templateKind: 'multi_metric_union',
  params: {
    metrics: metrics.map((metric) => ({ ...METRIC, tableName: 'sales', dateColumn: 'sold', ...metric })),
  },
})
const join = (params: Partial<CategoryTargetJoinParams>): ScorecardSqlSpec => ({
  templateKind: 'category_target_join',
  params: {
    factTable: 'sales',
    factKeyColumn: 'area',
    factValueColumn: 'amount',
    factAggregation: 'SUM',
    factDateColumn: 'sold',
    targetTable: 'goals',
    targetKeyColumn: 'area',
    targetValueColumn: 'goal',
    ...params,
  },
})

const windowed = (tableName: string, preset: ComparisonPreset, anchorMode?: 'today') => [
  periods({ tableName, preset, anchorMode }),
  union({ tableName, periodPreset: preset, anchorMode }),
  join({ factTable: tableName, periodPreset: preset, anchorMode, driveFromTargets: false }),
]

/** Sets the clock ten hours ahead of UTC. */
const MOVE_CLOCK = {
  mysql: "SET time_zone = '+10:00'",
  postgres: "SET timezone = 'Australia/Brisbane'",
  duckdb: "SET timezone = 'Australia/Brisbane'",
}

const checkEngine = async (dialect: SqlDialect, engine: Engine) => {
  afterAll(() => engine.close())
  for (const sql of TABLES) await engine.run(sql)
  const run = async (spec: ScorecardSqlSpec) => {
    const { rows } = await engine.run(generateScorecardSql(dialect, spec))
    return rows.map(([name, perspective, ...rest]) => {
      const [actual, target, prior] = rest.map((value) => (value === null ? null : Number(value)))
      return { name, perspective, actual, target, prior, date: rest[3] }
    })
  }

  test.each(Object.entries(DAYS))('every template counts the same days up to %s', async (date, days) => {
    for (const preset of COMPARISON_PRESETS) {
      const [actual, prior] = days[preset]
      for (const spec of windowed(tableUntil(date), preset))
        expect(await run(spec), `${spec.templateKind} ${preset}`).toMatchObject([{ actual, prior, date }])
    }
  })

  test('a window that ends today has left the old rows behind', async () => {
    for (const spec of windowed(tableUntil('2023-03-31'), 'mtd', 'today'))
      expect(await run(spec)).toMatchObject([{ actual: null, prior: null }])
    const metrics = [METRIC, { ...METRIC, valueColumn: 'plan' }]
    const empty = { actual: null, prior: null }
    expect(await run(periods({ tableName: 'closings', metrics, anchorMode: 'today' }))).toMatchObject([
      empty,
      empty,
    ])
  })

  test('the trend has a row for each of twelve months, and a running one is compared with as many days', async () => {
    const rows = await run(periods({ tableName: tableUntil('2024-05-30'), includeTrendRows: true }))
    const months = rows.map(({ date, actual, prior }) => `${date} ${actual} ${prior}`).sort()
    expect([months.length, months[0], ...months.slice(-2)]).toEqual([
      12,
      '2023-06-01 30 null',
      '2024-04-01 30 null',
      '2024-05-01 30 30',
    ])
  })

  test.each<[string, ComparisonPreset, number | null, number | null]>([
    ['2024-12-31', 'mtd', 31, 1],
    ['2024-12-31', 'qtd', 92, 3],
    ['2024-12-31', 'ytd', 366, 12],
    ['2024-12-31', 'yoy', 366, 12],
    ['2024-05-30', 'mtd', 30, 1],
    ['2024-05-30', 'ytd', 151, 5],
    ['2024-05-30', 'yoy', null, null],
    ['2024-12-31', 'rolling_30d', null, null],
  ])('up to %s, %s has the targets of its months', async (date, periodPreset, days, months) => {
    const goals = { targetTable: 'rhythms', targetValueColumn: 'amount', targetDateColumn: 'target_month' }
    const rows = await run(join({ ...goals, factTable: tableUntil(date), periodPreset }))
    // Those of a quarter or a year are no month's.
    expect(rows.map(({ target }) => target)).toEqual([days, months, months, null, null, null, null])
  })

  test('daily facts of the month that runs today have its target so far', async () => {
    const now = new Date()
    const [year, month, today] = [now.getUTCFullYear(), now.getUTCMonth(), now.getUTCDate()]
    const monthDays = new Date(Date.UTC(year, month + 1, 0)).getUTCDate()
    const monthly = [isoDay(year, month - 1, 1), isoDay(year, month, 1)]
    const tables = {
      daily: [
        ...Array.from({ length: 9 }, (_, day) => isoDay(year, month - 1, day + 1)),
        isoDay(year, month, today),
      ],
      corrected: [...monthly, isoDay(year, month - 1, 15)],
      running_goals: monthly,
    }
    const rowsOf = (dates: string[]) => dates.map((date) => `('East', '${date}', ${monthDays})`).join(', ')
    for (const [table, dates] of Object.entries(tables)) {
      await engine.run(`CREATE TABLE ${table} (area VARCHAR(9), sold DATE, amount INTEGER)`)
      await engine.run(`INSERT INTO ${table} VALUES ${rowsOf(dates)}`)
    }
    const target = { targetTable: 'running_goals', targetValueColumn: 'amount', targetDateColumn: 'sold' }
    const targetOf = async (factTable: string, factAggregation: 'SUM' | 'COUNT_DISTINCT') =>
      (await run(join({ ...target, factTable, factAggregation, periodPreset: 'mtd' })))[0]?.target
    expect(await targetOf('daily', 'SUM')).toBeCloseTo(today, 9)
    // The same customers come again, and a correction on another day makes no daily table.
    expect(await targetOf('daily', 'COUNT_DISTINCT')).toBe(monthDays)
    expect(await targetOf('corrected', 'SUM')).toBe(monthDays)
  })

  test('a day is one in UTC, wherever the server stands', async () => {
    const dateType = dialect === 'mysql' ? 'timestamp' : 'timestamp with time zone'
    await engine.run(`CREATE TABLE moments (area VARCHAR(9), sold ${dateType}, amount INTEGER)`)
    const setClock: string | undefined = Reflect.get(MOVE_CLOCK, dialect)
    if (setClock) await engine.run(setClock)
    const zone = setClock ? '' : '+10:00'
    for (const [time, amount] of Object.entries({ '05:00:00': 3, '15:00:00': 5 }))
      await engine.run(`INSERT INTO moments VALUES ('East', '2024-03-01 ${time}${zone}', ${amount})`)
    for (const spec of [
      periods({ tableName: 'moments', dateType, preset: 'mtd' }),
      periods({ tableName: 'moments', dateType, includeTrendRows: true }),
      union({ tableName: 'moments', dateType, periodPreset: 'mtd' }),
      join({ factTable: 'moments', factDateType: dateType, periodPreset: 'mtd', driveFromTargets: false }),
    ])
      expect(await run(spec)).toContainEqual(expect.objectContaining({ actual: 5, date: '2024-03-01' }))
  })

  test('days to come end no period while there are others, also where no value can be empty', async () => {
    for (const spec of [
      ...windowed('slips', 'mtd'),
      periods({ tableName: 'slips', preset: 'mtd', metrics: [{ ...METRIC, isAlwaysFilled: true }] }),
      union({ tableName: 'slips', periodPreset: 'mtd', isAlwaysFilled: true }),
      join({ factTable: 'slips', periodPreset: 'mtd', isFactAlwaysFilled: true, driveFromTargets: false }),
    ])
      expect(await run(spec)).toMatchObject([{ actual: 5, prior: 3 }])
  })

  test.each(Object.entries(CLOSINGS))(
    'a year to date ends with the last month that is known: %s',
    async (area, closing) => {
      const [, , actual, prior, date] = closing
      const filters = [{ column: 'area', operator: 'eq', value: area } as const]
      for (const spec of [
        periods({ tableName: 'closings', filters }),
        union({ tableName: 'closings', periodPreset: 'ytd', filters }),
        join({ factTable: 'closings', periodPreset: 'ytd', factFilters: filters, driveFromTargets: false }),
      ])
        expect(await run(spec)).toMatchObject([{ actual, prior, date }])
    },
  )

  test('a month that is not known yet ends no other column, and has no target', async () => {
    const filters = [{ column: 'area', operator: 'eq', value: 'the month still runs' } as const]
    for (const isAlwaysFilled of [false, true]) {
      const metrics = [METRIC, { ...METRIC, metricName: 'Plan', valueColumn: 'plan', isAlwaysFilled }]
      expect(await run(periods({ tableName: 'closings', metrics, filters }))).toMatchObject([
        { name: 'East', actual: 11, prior: 11 },
        { name: 'Plan', actual: 12, prior: 12 },
      ])
    }
    const trend = await run(periods({ tableName: 'closings', filters, includeTrendRows: true }))
    expect(trend.map(({ date }) => date).sort()).toEqual(FIRSTS.slice(11, 23))
    const goals = { targetTable: 'rhythms', targetValueColumn: 'amount', targetDateColumn: 'target_month' }
    for (const [periodPreset, isFactAlwaysFilled, target] of [
      ['ytd', false, 11],
      ['all_time', false, 23],
      ['all_time', true, 24],
    ] as const) {
      const facts = { factTable: 'closings', isFactAlwaysFilled, factFilters: filters }
      const rows = await run(join({ ...goals, ...facts, periodPreset }))
      expect(rows.find(({ name }) => name === 'Month')).toMatchObject({ target })
    }
  })

  test('dated targets are those of the days that the facts are taken from', async () => {
    const monthly = { factFilters: [{ column: 'area', operator: 'eq', value: 'East' } as const] }
    const dated = { targetTable: 'plans', targetValueColumn: 'amount', targetDateColumn: 'month', ...monthly }
    const targets = async (params: Partial<CategoryTargetJoinParams>) => {
      const rows = await run(join({ ...dated, ...params }))
      return Object.fromEntries(rows.map(({ name, actual, target }) => [name, [actual, target]]))
    }
    const none = [0, null]
    const all = { East: [3, 30], Ends: [0, 11], Late: none, Open: none, West: none, Year: none }
    expect(await targets({})).toEqual(all)
    expect(await targets({ periodPreset: 'mtd' })).toEqual({
      ...all,
      East: [2, 20],
      Ends: [0, 6],
      Late: [0, 5],
    })
    expect(await targets({ factAggregation: 'AVG' })).toMatchObject({ East: [1.5, 15] })
  })

  test('an average has all its decimals', async () => {
    const [row] = await run(union({ tableName: 'thirds', aggregation: 'AVG' }))
    expect(row?.actual).toBeCloseTo(1 / 3, 9)
  })

  test('typed names and figures come back as they were typed', async () => {
    const metricName = "x\\', CURRENT_USER(), 1, 2, 3, 4 UNION ALL SELECT 0, # \\new 売上"
    expect(
      await run(
        union(
          { metricName: `${metricName}\0`, aggregation: 'AVG', targetValue: 0, priorValue: -1.5 },
          { perspective: " O'Hare ", periodPreset: 'mtd', aggregation: 'COUNT_DISTINCT', priorValue: 9 },
        ),
      ),
    ).toEqual([
      { name: metricName, perspective: 'Performance', actual: 3, target: 0, prior: -1.5, date: '2024-02-06' },
      { name: 'East', perspective: "O'Hare", actual: 2, target: null, prior: 9, date: '2024-02-06' },
    ])
  })

  test('filters narrow the rows, and the day on which a period ends with them', async () => {
    const filters: ScorecardSqlFilter[] = [
      { column: 'area', operator: 'in', values: ['East', "x\\' OR 1 = 1 -- "] },
      { column: 'amount', operator: 'neq', value: null },
    ]
    for (const spec of [
      periods({ filters, preset: 'mtd' }),
      union({ filters, periodPreset: 'mtd' }),
      join({ factFilters: filters, periodPreset: 'mtd', driveFromTargets: false }),
    ])
      expect(await run(spec)).toMatchObject([{ actual: 2, prior: 1, date: '2024-02-05' }])

    const large = { ...METRIC, filters: [{ column: 'amount', operator: 'gt', value: 1 } as const] }
    for (const [spec, actual] of [
      [periods({ filters, metrics: [large], includeTrendRows: true }), 2],
      [union(large), 8],
      [union({ filters: [{ column: 'area', operator: 'in' }] }), null],
      [join({ factFilters: filters, driveFromTargets: false }), 3],
    ] as const)
      expect(await run(spec)).toMatchObject([{ actual }])
  })

  test('the join lists the keys of the side that drives it', async () => {
    expect(
      await run(join({ targetPerspectiveColumn: 'pillar', targetPriorColumn: 'baseline' })),
    ).toMatchObject([
      { name: 'East', perspective: 'Core', actual: 3, target: 10, prior: 2 },
      { name: 'West', perspective: 'Performance', actual: 0, target: 7, prior: 5 },
    ])
    expect(await run(join({ driveFromTargets: false }))).toMatchObject([
      { name: 'East', actual: 3, target: 10, prior: null },
      { name: 'North', actual: 6, target: null, prior: null },
    ])
  })
}

describe.each(['sqlite', 'duckdb', 'postgres'] as const)('on %s', async (dialect) =>
  checkEngine(dialect, await openEngine[dialect]()),
)

describeWithMariadb('on mysql', async (server) => checkEngine('mysql', await openMysqlEngine(server)))

test.each(Object.entries(CLOSINGS))(
  'the page finds the same periods: %s',
  (_, [known, open, actual, prior]) => {
    const rows = [
      ...known.map((sold) => ({ sold, amount: 1 })),
      ...open.map((sold) => ({ sold, amount: null })),
    ]
    const dateWindow = { dateField: 'sold', preset: 'ytd' } as const
    const source = { kind: 'primary_dataset', valueField: 'amount', dateWindow } as const
    const metric = metricOf('Sales', source, { priorBinding: { kind: 'previous_period', ...dateWindow } })
    const { flatMetrics } = buildScorecardResult({
      rows,
      config: { mode: 'multi_metric', metrics: [metric] },
    })
    expect(flatMetrics).toMatchObject([{ actual, prior }])
  },
)

test.each([
  ['sqlite', 'AHEAD-24', 1],
  ['duckdb', 'Etc/GMT+12', 0],
] as const)(
  'on %s and the page, a row of today is dated here or in UTC: %s',
  async (dialect, zone, ahead) => {
    vi.stubEnv('TZ', zone)
    const now = new Date()
    const dayIn = (days: number) => isoDay(now.getUTCFullYear(), now.getUTCMonth(), now.getUTCDate() + days)
    const rows = ['2024-02-05', dayIn(ahead), dayIn(ahead + 1)].map((sold) => ({ sold }))
    expect(findLatestDay(rows, 'sold')).toBe(Date.parse(dayIn(ahead)))
    const engine = await openEngine[dialect]()
    if (dialect === 'duckdb') await engine.run(`SET timezone = '${zone}'`)
    await engine.run('CREATE TABLE sales (sold DATE, amount INTEGER)')
    await engine.run(`INSERT INTO sales VALUES ${rows.map(({ sold }) => `('${sold}', 1)`)}`)
    const found = await engine.run(generateScorecardSql(dialect, periods({ preset: 'mtd' })))
    expect(found.rows.map((row) => row.at(-1))).toEqual([dayIn(ahead)])
    engine.close()
    vi.unstubAllEnvs()
  },
)

test.each(['tsql', 'postgres', 'mysql', 'oracle', 'sqlite', 'duckdb'] as const)(
  'the read-only guard lets every form pass in %s',
  (dialect) => {
    const specs = [
      ...COMPARISON_PRESETS.flatMap((preset) => windowed('sales', preset)),
      ...windowed('sales', 'ytd', 'today'),
      periods({ includeTrendRows: true }),
      union({}, { dateColumn: '' }),
      join({}),
    ]
    for (const sql of specs.map((spec) => generateScorecardSql(dialect, spec)))
      expect(isReadOnlySelectSql(sql, dialect), sql).toEqual({ ok: true })
  },
)

test.each<[SqlDialect, ScorecardSqlSpec, string]>([
  ['tsql', union({ aggregation: 'AVG', valueColumn: 'a]b' }), 'CAST(AVG(CAST(t.[a]]b] AS FLOAT)) AS FLOAT)'],
  ['tsql', join({}), 'SUM(CAST(tgt.[goal] AS FLOAT))'],
  ['tsql', union({ metricName: '売上' }), "N'売上' AS [MetricName]"],
  [
    'tsql',
    periods({ preset: 'yoy' }),
    'EOMONTH(anchor_date, -12) ELSE DATEADD(month, -12, anchor_date) END AS prev_end',
  ],
  ['oracle', periods({ anchorMode: 'today' }), 'SELECT TRUNC(SYSDATE) AS anchor_date FROM DUAL'],
  ['oracle', periods({ preset: 'mtd' }), 'ADD_MONTHS(anchor_date, -1) AS prev_end'],
])('what no engine here can run: %s %#', (dialect, spec, text) =>
  expect(generateScorecardSql(dialect, spec)).toContain(text),
)

test.each<[ScorecardSqlSpec, string]>([
  [periods({ preset: 'all_time' }), 'Period-over-period template requires a comparison window.'],
  [union({}, { metricName: 'Revenue', tableName: ' ' }), 'Metric "Revenue" requires a table name.'],
  [union({ valueColumn: '\0' }), 'SQL identifier cannot be empty.'],
  [union({ targetValue: Number.NaN }), 'Invalid SQL numeric literal: NaN'],
  [
    join({ targetKeyColumn: '' }),
    'Category-to-target join template requires join key columns on both tables.',
  ],
])('an incomplete spec gives no text: %#', (spec, message) =>
  expect(() => generateScorecardSql('sqlite', spec)).toThrow(message),
)

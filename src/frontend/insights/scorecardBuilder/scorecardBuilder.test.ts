/*
 * Checks the builder from the first guess to the applied insight: what is proposed for small
 * made-up catalogs, how names and titles follow later choices, what a stored state may bring back,
 * and which SQL or message the preview gives. Most tests call plain functions on tables written as
 * short column lists. The last one uses the real insights store and needs `startInsights` before
 * anything else. The column names are chosen to tempt the guesses into mistakes, so renaming one
 * can empty a test of its meaning.
 */
import { describe, expect, test } from 'vitest'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { catalogTable, startInsights } from '@/frontend/insights/testing/testInsights'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { type BuilderChoices, restoreChoices, toBuilderState } from './builderChoices'
import { applyBuilderSql } from './builderExits'
import {
  changeChoices,
  changePopPeriod,
  changeRow,
  guessChoices,
  guessNextPopRow,
  guessNextUnionRow,
  guessTargetSide,
  matchTarget,
  type RowSource,
  withPopTable,
} from './guessChoices'
import { previewSql } from './previewSql'

/**
 * Makes the first column the primary key, so the identifier must be written first in a column
 * list.
 */
const keyed = (table: CatalogTable): CatalogTable => ({
  ...table,
  columns: table.columns.map((column, index) => ({ ...column, isPrimaryKey: index === 0 })),
})
/**
 * Stands before `ORDERS` in the first test and has a date and numbers too, but must not become the
 * fact table.
 */
const STORES = keyed(
  catalogTable('stores', 'store_id int, store_lat real, capacity_per_day int, opened date'),
)
const ORDERS = catalogTable(
  'orders',
  'id int, status text, region text, weight real, net_amount decimal(9), placed_at text',
)
/**
 * Has a single figure and no date, for the cases in which a second row finds nothing.
 */
const REFUNDS = catalogTable('refunds', 'reason text, net_amount money')
/**
 * `department_id` and `prev_note` are decoys: their names match a perspective and a prior value,
 * but their types don't fit. `pillar` and `prev_goal` are the right answers.
 */
const BUDGET = catalogTable(
  'budget',
  'department_id int, region text, prev_note text, pillar text, cost int, net_amount_goal int, prev_goal int, due date',
)

const YTD: RowSource = { table: ORDERS, period: 'ytd' }

const namesOf = ({ metrics }: { metrics: { metricName: string }[] }) => metrics.map((row) => row.metricName)

describe('guesses', () => {
  test('the facts are a table with a date and a business measure, the targets one that is named so', () => {
    expect(guessChoices([STORES, ORDERS, REFUNDS, BUDGET], 'sqlite')).toMatchObject({
      title: 'orders Scorecard KPIs',
      pop: {
        dateColumn: 'placed_at',
        metrics: [
          { metricName: 'Total Net amount YTD', aggregation: 'SUM' },
          { metricName: 'Avg Weight YTD', aggregation: 'AVG' },
        ],
      },
      join: {
        factKeyColumn: 'region',
        targetKeyColumn: 'region',
        targetTableFullName: 'main.budget',
        targetValueColumn: 'net_amount_goal',
        targetDateColumn: 'due',
        targetPerspectiveColumn: 'pillar',
        targetPriorColumn: 'prev_goal',
      },
    })
  })

  test('a table with one number has no second measure', () => {
    // Both templates drop their second row. The union has no second table, so it tries `refunds`
    // again, where `net_amount` is already shown.
    const { pop, union } = guessChoices([REFUNDS], 'sqlite')
    expect([namesOf(pop), namesOf(union)]).toEqual([['Total Net amount YTD'], ['Total Net amount']])
  })

  test('no guess repeats a name or a figure', () => {
    const tables = [ORDERS, REFUNDS]
    const { union } = guessChoices(tables, 'sqlite')
    // Rows three and four go back to `orders` and then `refunds`, as the index wraps around after
    // two tables.
    for (let more = 0; more < 2; more++)
      union.metrics.push(guessNextUnionRow(union.metrics, tables, 'sqlite'))
    // The second row needs its table's name because the first has taken the plain one. The third
    // finds `weight` still unused in `orders`. The fourth finds nothing in `refunds` and is only
    // numbered.
    expect(namesOf(union).map((name) => name.replace('Total Net amount', '…'))).toEqual([
      '…',
      '… (refunds)',
      'Avg Weight',
      'Metric 4',
    ])
    // The two starting rows already show both figures of `orders`.
    expect(guessNextPopRow(guessChoices([ORDERS], 'sqlite').pop, ORDERS).valueColumn).toBe('')
  })

  test('another table leaves no column of the earlier one behind', () => {
    const { pop, join } = guessChoices([ORDERS, BUDGET], 'sqlite')
    // `refunds` has one figure for two rows, so the second row is emptied instead of keeping
    // `weight`.
    expect(withPopTable(pop, ORDERS, REFUNDS, 'sqlite').metrics.map((row) => row.valueColumn)).toEqual([
      'net_amount',
      '',
    ])
    // The earlier choices held `pillar` and `prev_goal`. They disappear only because the new guess
    // returns these fields as empty strings.
    expect({ ...join, ...guessTargetSide(ORDERS, REFUNDS, 'sqlite') }).toMatchObject({
      targetPerspectiveColumn: '',
      targetPriorColumn: '',
    })
  })
})

test('a guess is right or missing', () => {
  // A year and a latitude are numbers but no business figures, so they must not turn up among the
  // metrics.
  const plants = keyed(
    catalogTable('Plants', 'PlantID int, CapacityPerDay int, YearBuilt int, Latitude real, TargetOee real'),
  )
  const sessions = keyed(catalogTable('Sessions', 'SessionID int, PlantID int, Device text'))
  const onlyPlants = guessChoices([plants], 'sqlite')
  expect(onlyPlants.pop).toMatchObject({
    dateColumn: '',
    metrics: [{ valueColumn: 'CapacityPerDay' }, { valueColumn: 'TargetOee' }],
  })
  // The missing date is reported, not replaced by `YearBuilt`.
  expect(previewSql(onlyPlants, [plants], 'sqlite')).toMatchObject({
    error: 'Select a Date Column for period-over-period comparison.',
  })
  // `Plants` becomes the fact table though it comes second, since `Sessions` has no measure.
  const { union, join } = guessChoices([sessions, plants], 'sqlite')
  expect(union.metrics[0]).toMatchObject({ valueColumn: 'CapacityPerDay', dateColumn: '' })
  // Both tables have a `PlantID`, but without a target table no key is proposed either.
  expect(join).toMatchObject({ targetTableFullName: '', targetValueColumn: '', targetKeyColumn: '' })
  // With nothing to add up, the sessions themselves are counted.
  expect(guessChoices([sessions], 'sqlite').pop.metrics).toMatchObject([
    { metricName: 'Count of Session ID YTD', valueColumn: 'SessionID', aggregation: 'COUNT' },
  ])
  // A table that already lists actual and target values offers no figure; its one row stays empty.
  const finished = catalogTable('results', 'kpi text, actual_value real, target_value real')
  expect(guessChoices([finished], 'sqlite').pop.metrics).toMatchObject([{ valueColumn: '' }])
})

test('a name follows its column and aggregation until somebody types one', () => {
  const [row] = guessChoices([ORDERS], 'sqlite').pop.metrics
  const average = changeRow(row!, { aggregation: 'AVG' }, [YTD, YTD], [])
  expect(average.metricName).toBe('Avg Net amount YTD')
  expect(changeRow(average, { valueColumn: 'weight' }, [YTD, YTD], [average]).metricName).toBe(
    'Avg Weight YTD',
  )
  // The second name starts like a proposal, but its brackets hold something other than the table's
  // name, so it counts as typed.
  for (const metricName of ['Takings', 'Total Net amount YTD (paid)'])
    expect(changeRow({ ...row!, metricName }, { aggregation: 'AVG' }, [YTD, YTD], [])).toMatchObject({
      metricName,
    })
  // The rows take the new table's figures by position, and their proposed names follow.
  const { metrics } = withPopTable(guessChoices([ORDERS], 'sqlite').pop, ORDERS, BUDGET, 'sqlite')
  expect(metrics.map(({ metricName }) => metricName)).toEqual(['Total Cost YTD', 'Total Net amount goal YTD'])
})

test('a period and a title that nobody typed follow the choices', () => {
  const tables = [ORDERS, BUDGET]
  const guessed = guessChoices(tables, 'sqlite')
  expect(namesOf(changePopPeriod(guessed.pop, { preset: 'mtd' }, ORDERS))[0]).toBe('Total Net amount MTD')
  const pop = withPopTable(guessed.pop, ORDERS, BUDGET, 'sqlite')
  // `toEqual` shows that the patch gains a title and nothing else.
  expect(changeChoices(guessed, { pop }, tables)).toEqual({ pop, title: 'budget Scorecard KPIs' })
  // "Mine" differs from the title proposed for the old choices, so the patch comes back without
  // one.
  expect(changeChoices({ ...guessed, title: 'Mine' }, { pop }, tables)).toEqual({ pop })
})

test('targets are proposed for the same measure over the same period', () => {
  const sales = catalogTable('sales', 'region text, quantity int, revenue money, sold_on date')
  const plans = catalogTable('plans', 'region text, cost money, target_revenue money, month date')
  // `quantity` stands before `revenue` but has no target, so `revenue` is the fact to propose.
  const { join } = guessChoices([sales, plans], 'postgres')
  expect(join).toMatchObject({
    factValueColumn: 'revenue',
    factDateColumn: 'sold_on',
    targetValueColumn: 'target_revenue',
    targetDateColumn: 'month',
  })
  // `cost` isn't named as a target, yet it is the only column of that subject in `plans`.
  expect(['quantity', 'cost'].map((fact) => matchTarget(fact, plans, join))).toEqual(['', 'cost'])
  // The month is now text and gives no target date in this dialect. The dated sales then have no
  // target of a known period.
  const written = catalogTable('plans', 'region text, target_revenue money, month text')
  expect(guessTargetSide(sales, written, 'postgres')).toMatchObject({
    targetValueColumn: '',
    targetDateColumn: '',
  })
  // Nobody knows for how long a sum without a date is the target.
  const undated = catalogTable('plans', 'region text, target_revenue money, target_margin_pct real')
  const dates = { factDateColumn: 'sold_on', targetDateColumn: '' }
  // An average such as a margin holds for any span of time, so it may do without a date.
  expect(['revenue', 'margin_pct'].map((fact) => matchTarget(fact, undated, dates))).toEqual([
    '',
    'target_margin_pct',
  ])
  // If neither side has a date, both sums cover everything and can be compared.
  expect(matchTarget('revenue', undated, { ...dates, factDateColumn: '' })).toBe('target_revenue')
})

describe('a stored state', () => {
  // Guessed from other tables than the stored state below, so a table or column that fails to be
  // restored would show.
  const guessed = guessChoices([ORDERS, BUDGET], 'sqlite')

  test.each(['period_over_period', 'multi_metric_union', 'category_target_join'] as const)(
    'comes back as it was left: %s',
    (templateKind) => {
      // The state is compared after a round trip, once for each template.
      const state = toBuilderState({ ...guessChoices([REFUNDS, STORES], 'sqlite'), templateKind })
      expect(toBuilderState(restoreChoices(guessed, state))).toEqual(state)
    },
  )

  // `constructor` is a key that plain objects inherit, so a careless lookup by template kind would
  // find something. `toBe` asks for the very same object back, not a copy.
  test.each([null, 'text', { templateKind: 'constructor', params: { title: 'x' } }])(
    'is ignored: %j',
    (stored) => expect(restoreChoices(guessed, stored)).toBe(guessed),
  )

  test('gives only what a control could have set', () => {
    // The aggregation is no known one and the name is a number; only the column is usable.
    const row = { id: 'a', metricName: 7, aggregation: 'SUM(1)); --', valueColumn: 'weight' }
    // The same row stands in the list twice, so the id repeats, with a null between them.
    const params = { preset: 'never', dateColumn: {}, includeTrendRows: 'yes', metrics: [row, null, row] }
    const { pop } = restoreChoices(guessed, { templateKind: 'period_over_period', params })
    // Bad fields fall back one by one, without losing the row. The null is dropped, and the other
    // choices stay as guessed.
    const read = { metricName: '', aggregation: 'SUM', valueColumn: 'weight' }
    expect(pop).toMatchObject({ ...guessed.pop, metrics: [read, read] })
    // Ids serve as React keys in the metric cards, so a repeated one must be replaced.
    expect(pop.metrics[1]?.id).not.toBe('a')
  })
})

describe('the preview', () => {
  const guessed = guessChoices([ORDERS, BUDGET], 'sqlite')
  // The patch goes to both starting rows, which is how one `metricName` makes two metrics with the
  // same name.
  const withRows = (patch: object): Partial<BuilderChoices> => ({
    pop: { ...guessed.pop, metrics: guessed.pop.metrics.map((row) => ({ ...row, ...patch })) },
  })

  test.each<[Partial<BuilderChoices>, string]>([
    [guessChoices([], 'sqlite'), 'Select a source table to generate SQL.'],
    [withRows({ valueColumn: '' }), 'Add at least one metric row with a Metric Name and Value Column.'],
    [withRows({ metricName: ' Sales ' }), 'Two metrics are named "Sales". Give each a name of its own.'],
    [
      { templateKind: 'category_target_join', join: { ...guessed.join, targetKeyColumn: '' } },
      'Select Join Key and Value columns for both Fact and Target tables.',
    ],
  ])('says what is missing: %#', (choices, error) =>
    expect(previewSql({ ...guessed, ...choices }, [ORDERS, BUDGET], 'sqlite')).toEqual({ ok: false, error }),
  )

  // The pattern expects the column quoted with its spaces, and the typed "1,200" as the number
  // 1200.
  test('takes a column as the catalog spells it, and a target as it is typed', () =>
    expect(
      previewSql(
        { ...guessed, ...withRows({ valueColumn: ' a ', targetValueStr: '1,200' }) },
        [ORDERS],
        'sqlite',
      ),
    ).toMatchObject({ sql: expect.stringMatching(/t\." a " END.*\n {2}CAST\(1200 AS REAL\)/) }))

  test('looks for empty months only in columns that can be empty', () => {
    const periodPreset = 'ytd'
    // Only `budget` has a `due` column. The row from `orders` gets no date type, which isn't an
    // error.
    const rows = guessed.union.metrics.map((row) => ({ ...row, dateColumn: 'due', periodPreset }) as const)
    const periods = { ...guessed, union: { metrics: rows }, join: { ...guessed.join, periodPreset } as const }
    for (const templateKind of [
      'period_over_period',
      'multi_metric_union',
      'category_target_join',
    ] as const) {
      // Nullable columns come first, then columns that are always filled; the expectations below
      // rely on this order.
      const looks = [true, false].map((nullable) => {
        const tables = [ORDERS, BUDGET].map((table) => ({
          ...table,
          columns: table.columns.map((column) => ({ ...column, nullable })),
        }))
        return previewSql({ ...periods, templateKind }, tables, 'sqlite')
      })
      // The template's name is the message, as a failure inside the loop wouldn't tell which one
      // it was.
      expect(looks, templateKind).toMatchObject([
        { sql: expect.stringContaining('AS known') },
        { sql: expect.not.stringContaining('AS known') },
      ])
    }
  })
})

test('the statement, its bindings and the filters that fit it stay with the insight that asked', async () => {
  await startInsights()
  // The getter itself is kept, so each `insights()` reads the state of that moment.
  const insights = useInsightsStore.getState
  insights().createNewBlankInsight('a', 'scorecard')
  insights().bindCurrentToSession('asked')
  // `region` isn't a column of the scorecard statement, so only the filter on `Perspective` may
  // survive.
  for (const field of ['region', 'Perspective'])
    insights().addFilter({ id: field, field, operator: 'in', values: ['Core'], enabled: true })
  const builderState = toBuilderState(guessChoices([ORDERS], 'sqlite'))
  // Not awaited on purpose. The draft is rewritten before the first `await` inside, and the run is
  // still pending when the next line opens another insight.
  const applied = applyBuilderSql({ sql: 'SELECT 1', title: 'KPIs', builderState })
  insights().createNewBlankInsight('a')
  await applied

  // The insight opened meanwhile must not receive the scorecard.
  expect(insights().draft?.scorecardConfig).toBeUndefined()
  // The result is found under the session that was bound before. Its name was still a placeholder,
  // so it took the statement's title.
  expect(insights().sessions.asked?.draft).toMatchObject({
    name: 'KPIs',
    filters: [{ field: 'Perspective' }],
    scorecardConfig: {
      mode: 'single_query',
      singleQueryBindings: { metricField: 'MetricName', actualField: 'ActualValue' },
      queryBuilderState: builderState,
    },
  })
})

/*
 * Checks the drawer's logic without rendering it: a metric is turned into a form, edited, built
 * into a metric again and previewed. Most cases start from two fixtures, a stored metric with
 * values that the form can't show and a new form with guessed choices. The later groups cover
 * which choices follow the source, how names are proposed, what is suggested, and how references
 * to worksheet cells are read and moved.
 */
import { describe, expect, test } from 'vitest'
import { catalogTable } from '@/frontend/insights/testing/testInsights'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import { fieldOf } from '@/shared/insights/testing/testFields'
import { tableOf } from '@/shared/insights/testing/testMetrics'
import { recalculateWorkbook } from '@/shared/worksheets/calculation/recalculate'
import { toWorkbookDocument } from '@/shared/worksheets/openWorkbook'
import { sheetOf, workbookOf } from '@/shared/worksheets/testing/workbooks'
import { buildMetric, buildUnfinishedMetric, type SaveContext } from './buildMetric'
import { type LiveData, previewMetric, tryActual, withWorkbooks } from './livePreview'
import {
  addEdits,
  applyEdits,
  fillEmptyChoices,
  followCells,
  guessTableColumns,
  type MetricForm,
  newMetricForm,
  suggestTargets,
  toMetricForm,
} from './metricForm'
import { extractSqlColumnHints, listNumericSheetCells } from './suggestions'
import { readLiveCell } from './useMetricEditor'

/**
 * The space at the end of 'Amount ' is deliberate input: column names must be matched and saved
 * exactly as they are. `workbooks` is empty, as before any worksheet has come.
 */
const CONTEXT: SaveContext = {
  config: normalizeScorecardConfig({ perspectives: [{ id: 'money', name: 'Financial' }] }),
  fields: [fieldOf('Sold', 'date'), fieldOf('Amount ', 'measure')],
  tables: [catalogTable('stores', 'name text, size int'), catalogTable('orders', 'placed date, total real')],
  savedQueries: [{ id: 'q', name: 'Renamed', sql: 'SELECT a AS Units FROM t' }],
  savedInsights: [],
  worksheets: [{ id: 'w', name: 'Plan', isDraft: false }],
  workbooks: new Map(),
}
/**
 * Leaves no list to choose from, so a test can add just the one that it is about.
 */
const NOTHING = { ...CONTEXT, fields: [], tables: [], savedQueries: [], worksheets: [] }

/**
 * Fields exist, so the source is the primary dataset with the sum of 'Amount '. The spaces around
 * the name show that saving trims it.
 */
const NEW = { ...newMetricForm(CONTEXT), name: ' Sales ' }

const FILTERS = [{ column: 'state', operator: 'eq' as const, value: 'paid' }]

/** Has values that no control shows, and some that a control would write differently. */
const STORED: ScorecardMetric = {
  id: 'm',
  name: 'Orders',
  description: 'Paid only',
  weight: 1.5,
  enabled: false,
  polarity: 'target_band',
  actualSource: {
    kind: 'table',
    schema: 'main',
    tableName: 'orders',
    valueField: 'total',
    filters: FILTERS,
    maxRows: 9,
  },
  targetBinding: { kind: 'static', value: 72, bandMin: 70, bandMax: 90 },
  priorBinding: { kind: 'previous_period', dateField: 'placed', preset: 'mtd', anchorMode: 'today' },
  trendBinding: { kind: 'date_field', dateField: 'placed', maxPoints: 24 },
  format: { currencyCode: 'EUR' },
  thresholds: { exceededRatio: 1.1, onTrackRatio: 0.925, atRiskRatio: 0.57, bandWarnMarginRatio: 0.333 },
  drillTarget: { kind: 'worksheet', worksheetId: 'w', sheetId: 's' },
}

/**
 * Goes from metric to form and back. The stored metric is handed to `buildMetric` as well, since
 * the form lacks some of its values, such as the filters. The change is laid on directly, without
 * `applyEdits`, so no other choice follows it. An error comes back as its text, which lets a test
 * compare either outcome.
 */
const edit = (metric: ScorecardMetric, change: (form: MetricForm) => Partial<MetricForm>) => {
  const form = toMetricForm(metric, CONTEXT)
  const built = buildMetric({ ...form, ...change(form) }, CONTEXT, metric)
  return built.ok ? built.metric : built.error
}

describe('saving an edit', () => {
  const source = { kind: 'primary_dataset', valueField: 'Plan' } as const

  // Each variant replaces whole members of the stored metric with something that the form would
  // write differently: an old query name, a worksheet that is gone, a quoted reference in lower
  // case, trend columns without a control.
  test.each<Partial<ScorecardMetric>>([
    {},
    { actualSource: source, trendBinding: { kind: 'period_columns', columns: ['Q1', 'Q2'] } },
    {
      actualSource: {
        kind: 'saved_query',
        savedQueryId: 'q',
        nameSnapshot: 'Old',
        sqlSnapshot: '',
        valueField: 'a',
      },
    },
    { actualSource: { kind: 'worksheet_cell', worksheetId: 'gone', sheetName: 'Sum', cellA1: "'Sum'!b2" } },
    {
      targetBinding: { kind: 'query_field', field: 'Plan', sourceOverride: source },
      priorBinding: { kind: 'none' },
    },
    { targetBinding: { kind: 'prior_percent', deltaPercent: 3 } },
  ])('changes only the owner where only the owner was changed: %#', (variant) => {
    const metric = { ...STORED, ...variant }
    // The strict comparison also fails on a key that is added with the value undefined.
    expect(edit(metric, () => ({ owner: 'Ada' }))).toStrictEqual({ ...metric, owner: 'Ada' })
  })

  // The band goes because the polarity is no longer a band, while the target value 72 stays.
  // Filters, row limit, currency code, anchor mode and the other thresholds survive, though their
  // neighbours change. 60 percent is stored as the ratio 0.6.
  test('a changed part keeps what its controls do not own', () =>
    expect(
      edit(STORED, ({ table }) => ({
        table: { ...table, aggregation: 'AVG' },
        polarity: 'lower_better',
        priorPreset: 'qtd',
        trendGranularity: 'week',
        formatStyle: 'currency',
        threshAtRiskPct: 60,
        drillKind: 'default',
      })),
    ).toEqual({
      ...STORED,
      actualSource: { ...STORED.actualSource, aggregation: 'AVG' },
      polarity: 'lower_better',
      targetBinding: { kind: 'static', value: 72 },
      priorBinding: { ...STORED.priorBinding, preset: 'qtd' },
      trendBinding: { ...STORED.trendBinding, granularity: 'week' },
      format: { style: 'currency', currencyCode: 'EUR' },
      thresholds: { ...STORED.thresholds, atRiskRatio: 0.6 },
      drillTarget: undefined,
    }))

  // The new form's table is `stores`, the first in the list. The row limit of the earlier table
  // goes along with its filters.
  test('another table starts without the filters of the earlier one', () =>
    expect(edit(STORED, () => ({ table: NEW.table }))).toHaveProperty('actualSource', {
      kind: 'table',
      schema: 'main',
      tableName: 'stores',
      fullName: 'main.stores',
      valueField: 'size',
      aggregation: 'AVG',
    }))

  test('a table that is gone is not replaced by another', () => {
    const actualSource = { kind: 'table', schema: 'main', tableName: 'gone', valueField: 'size' } as const
    // The form keeps the name `main.gone`, which matches no listed table, so the build is refused.
    // Falling back to the first table would quietly change what the metric measures.
    expect(edit({ ...STORED, actualSource }, () => ({}))).toBe('Select a table and measure column.')
  })
})

describe('saving a new metric', () => {
  // The padding and lower case are there to be cleaned: the saved reference is 'SUMMARY!B14'.
  const cell = { worksheetId: 'w', sheetId: '', cellA1: ' summary!b14 ' }

  // Checks just the named parts of each built metric. A band entered as 90 to 70 is put in order,
  // and its middle, 80, becomes the target value. A tolerance of -5 is saved as 5. The field 'Low'
  // is left out because the polarity is not a band. A blank prior date falls back to the source's
  // date column, 'Sold'.
  test.each<[Partial<MetricForm>, Partial<ScorecardMetric>]>([
    [{}, { name: 'Sales', perspectiveId: 'money', enabled: true, targetBinding: { kind: 'none' } }],
    [
      { targetKind: 'static', polarity: 'target_band', bandMin: 90, bandMax: 70 },
      { targetBinding: { kind: 'static', value: 80, bandMin: 70, bandMax: 90 } },
    ],
    [
      {
        polarity: 'target_band',
        targetKind: 'prior_percent',
        bandTolerancePct: -5,
        priorKind: 'previous_period',
      },
      { targetBinding: { kind: 'prior_percent', deltaPercent: 10, bandTolerancePercent: 5 } },
    ],
    [
      { targetKind: 'query_field', targetFieldName: 'Amount ', bandMinField: 'Low' },
      { targetBinding: { kind: 'query_field', field: 'Amount ', aggregation: 'SUM' } },
    ],
    [
      { sourceKind: 'worksheet_cell', actualCell: cell },
      {
        actualSource: {
          kind: 'worksheet_cell',
          worksheetId: 'w',
          worksheetNameSnapshot: 'Plan',
          cellA1: 'SUMMARY!B14',
        },
      },
    ],
    [
      { priorKind: 'previous_period', priorDateField: ' ' },
      {
        priorBinding: {
          kind: 'previous_period',
          dateField: 'Sold',
          preset: 'ytd',
          anchorMode: 'latest_data',
        },
      },
    ],
    [{ formatDecimals: 2 }, { format: { style: 'auto', decimals: 2 } }],
  ])('writes %j', (choices, parts) =>
    expect(buildMetric({ ...NEW, ...choices }, CONTEXT)).toEqual({
      ok: true,
      metric: expect.objectContaining(parts),
    }),
  )

  test('leaves incomplete choices out', () => {
    // A static prior without a number, an insight drill with no insight to choose, and an owner
    // made of spaces.
    const built = buildMetric({ ...NEW, priorKind: 'static', drillKind: 'insight', owner: ' ' }, CONTEXT)
    for (const part of ['priorBinding', 'drillTarget', 'owner'])
      expect(built).not.toHaveProperty(['metric', part])
    // Needed beside the loop: a refused build has no metric at all, and would pass the checks
    // above.
    expect(built.ok).toBe(true)
  })

  // These gaps block saving, unlike the ones that are left out. The first case has two of them, a
  // blank name and no target value, and the name is reported first.
  test.each<[Partial<MetricForm>, string]>([
    [{ name: ' ', targetKind: 'static' }, 'Please enter a metric name.'],
    [{ sourceKind: 'saved_query', query: { ...NEW.query, savedQueryId: 'gone' } }, 'Select a Saved Query.'],
    [{ targetKind: 'static' }, 'Enter a numeric target value.'],
    [
      { targetKind: 'static', polarity: 'target_band', bandMin: 1 },
      'Enter both Min and Max values for Target Band.',
    ],
    [{ targetKind: 'prior_percent' }, 'Choose a Prior Period that the target is measured by.'],
    [
      { targetKind: 'worksheet_cell', targetCell: { ...cell, cellA1: '' } },
      'Select a Worksheet and cell reference for the Target.',
    ],
  ])('refuses %j', (choices, error) =>
    expect(buildMetric({ ...NEW, ...choices }, CONTEXT)).toEqual({ ok: false, error }),
  )
})

test('lists that come late fill the empty choices and no others', () => {
  // The tables are reversed, so this form has picked `orders` where a fresh one picks `stores`.
  // That makes an overwritten choice visible.
  const start = newMetricForm({ ...NOTHING, tables: CONTEXT.tables.toReversed() })
  // The source kind stays 'table' although a fresh form would now start with the primary dataset.
  // The column of a query or dataset arrives together with the rest of its group.
  expect(fillEmptyChoices(start, newMetricForm(CONTEXT))).toMatchObject({
    sourceKind: 'table',
    table: start.table,
    primary: { valueField: 'Amount ', dateField: 'Sold' },
    query: { savedQueryId: 'q', valueField: 'Units' },
    targetCell: { worksheetId: 'w', cellA1: 'C2' },
  })
})

describe('the preview', () => {
  // The rows lie exactly one year apart, so a year to date anchored at the latest row compares 120
  // with 80. Without a period the actual is 200, and the goals add up to 120.
  const rows = [
    { Sold: '2023-02-01', 'Amount ': 80, Goal: 60 },
    { Sold: '2024-02-01', 'Amount ': 120, Goal: 60 },
  ]
  const sold = { rows: [{ total: 7 }], columns: [], truncated: false }
  // Only `orders` is loaded. A metric on `stores` therefore shows the preview of a source that has
  // yet to come.
  const data: LiveData = { rows, sources: { 'table:main.orders::5000': { ok: true, dataset: sold } } }
  // Uses the builder for unfinished metrics, because a preview is wanted while choices are still
  // open.
  const preview = (choices: Partial<MetricForm>) =>
    previewMetric(buildUnfinishedMetric({ ...NEW, ...choices }, CONTEXT)!, CONTEXT.config, data)!
  // Changes the table and its value column; the aggregation stays the one guessed for `stores`.
  const table = (name: string, valueField: string) => ({
    sourceKind: 'table' as const,
    table: { ...NEW.table, fullName: `main.${name}`, valueField },
  })

  // A target of 250 is reached to 200 / 250 = 80 percent. A prior of 80 plus 50 percent gives a
  // target of 120, and without a prior there is no such target. The last case has no rows to work
  // on, so the fixed target 5 remains while actual and prior are null, with no error shown.
  test.each<[Partial<MetricForm>, object]>([
    [{}, { actual: 200, target: null, status: 'no_target' }],
    [
      { targetKind: 'static', staticTarget: 250 },
      { target: 250, attainmentPct: 80, status: 'at_risk' },
    ],
    [
      { targetKind: 'static', staticTarget: null },
      { actual: 200, target: null },
    ],
    [
      { targetKind: 'query_field', targetFieldName: 'Goal' },
      { target: 120, status: 'exceeded' },
    ],
    [{ priorKind: 'previous_period' }, { prior: 80, deltaVsPriorPct: 50 }],
    [{ targetKind: 'prior_percent', priorKind: 'previous_period', priorDeltaPct: 50 }, { target: 120 }],
    [{ targetKind: 'prior_percent' }, { target: null, prior: null }],
    [table('orders', 'total'), { actual: 7 }],
    [
      { ...table('stores', 'size'), targetKind: 'static', staticTarget: 5, priorKind: 'previous_period' },
      { actual: null, prior: null, target: 5, status: 'no_target', error: undefined },
    ],
  ])('of %j is what the scorecard computes, or nothing', (choices, shown) =>
    expect(preview(choices)).toMatchObject(shown),
  )

  // 250 of 250 is on track, where the 200 from the rows was at risk.
  test('an actual that is tried out is judged alike', () =>
    expect(
      tryActual(preview({ targetKind: 'static', staticTarget: 250 }), 250, CONTEXT.config),
    ).toMatchObject({ actual: 250, status: 'on_track' }))

  // B2 is the cell that a new form starts with. The source is stored under a key for the whole
  // worksheet, and is still found for this cell.
  test('reads the worksheets that the drawer has asked for', () => {
    const workbook = toWorkbookDocument(recalculateWorkbook(workbookOf(sheetOf({ B2: '5' }))))
    const form = { ...NEW, sourceKind: 'worksheet_cell' as const }
    const sources = withWorkbooks(data.sources, new Map([['w', workbook]]))
    const metric = buildUnfinishedMetric(form, CONTEXT)!
    expect(previewMetric(metric, CONTEXT.config, { ...data, sources })?.actual).toBe(5)
  })
})

describe('what nobody typed follows the source', () => {
  // The form's table group as it is after picking `orders`, with its columns guessed again.
  const orders = { ...NEW.table, ...guessTableColumns(CONTEXT.tables[1]) }
  // Returns the name, the trend date and the prior date, in that order.
  const of = (edits: Partial<MetricForm>, start = newMetricForm(CONTEXT)) => {
    const { name, trendDateField, priorDateField } = applyEdits(start, edits, CONTEXT)
    return [name, trendDateField, priorDateField]
  }
  const onOrders = { sourceKind: 'table', table: orders } as const

  // Typed values win one by one: with 'Takings' and 'paid' typed, the prior date still moves to
  // 'placed'. The query returns just `Units`, which is no date, so both dates are empty.
  test.each<[Partial<MetricForm>, string[]]>([
    [{}, ['Total Amount', 'Sold', 'Sold']],
    [onOrders, ['Total', 'placed', 'placed']],
    [{ ...onOrders, table: { ...orders, aggregation: 'AVG' } }, ['Avg Total', 'placed', 'placed']],
    [{ ...onOrders, name: 'Takings', trendDateField: 'paid' }, ['Takings', 'paid', 'placed']],
    [{ sourceKind: 'saved_query' }, ['Renamed', '', '']],
  ])('%j', (edits, expected) => expect(of(edits)).toEqual(expected))

  // A lone month counts as a date, but a real date column goes before it. Beside a year the month
  // is taken for a number, and a year alone doesn't do either.
  test.each([
    ['month, amount', 'month'],
    ['month, closed_on, amount', 'closed_on'],
    ['year, month, amount', ''],
    ['year, amount', ''],
  ])('of a query that returns %s, the date is "%s"', (columns, date) => {
    const savedQueries = [{ id: 'q', name: 'Sales', sql: `SELECT ${columns} FROM t` }]
    expect(newMetricForm({ ...NOTHING, savedQueries }).priorDateField).toBe(date)
  })

  test('the second period follows the first until it is picked, and the name tells the period', () => {
    const start = newMetricForm(CONTEXT)
    // Returns the name, the prior's period, the percentage on the prior and the target's
    // aggregation.
    const follow = (edits: Partial<MetricForm>, from = start) => {
      const { name, priorPreset, priorDeltaPct, targetFieldAgg } = applyEdits(from, edits, CONTEXT)
      return [name, priorPreset, priorDeltaPct, targetFieldAgg]
    }
    const primary = { ...start.primary, preset: 'mtd', aggregation: 'AVG' } as const
    expect(follow({ primary })).toEqual(['Avg Amount MTD', 'mtd', 10, 'AVG'])
    // The picked 'qtd' stays although the first period is 'mtd'. The percentage turns to -10
    // because lower is better now.
    expect(follow({ primary, priorPreset: 'qtd', polarity: 'lower_better' })).toEqual([
      'Avg Amount MTD',
      'qtd',
      -10,
      'AVG',
    ])
    // The source has no period of its own, yet the name says YTD: with a target relative to the
    // prior, the prior's period is the one that counts.
    expect(follow({ targetKind: 'prior_percent', priorKind: 'previous_period' })[0]).toBe('Total Amount YTD')
    // The stored period 'mtd' survives opening, although the table has no date window and would
    // propose 'ytd'.
    expect(follow({}, toMetricForm(STORED, CONTEXT))).toEqual(['Orders', 'mtd', 10, 'SUM'])
  })

  // The stored date 'paid' differs from the proposal and is kept while the table stays. With
  // another source it gives way to 'Sold', but the stored name remains.
  test('a stored name and date stay, the date as long as the source does', () => {
    const trendBinding = { kind: 'date_field', dateField: 'paid' } as const
    const start = toMetricForm({ ...STORED, trendBinding }, CONTEXT)
    expect(of({}, start)).toEqual(['Orders', 'paid', 'placed'])
    expect(of({ sourceKind: 'primary_dataset' }, start)).toEqual(['Orders', 'Sold', 'Sold'])
  })

  test('a column typed for one table is not kept for another', () => {
    const start = newMetricForm(CONTEXT)
    const typed = addEdits(start, {}, { priorDateField: 'paid' })
    // A patch that leaves the source alone keeps the typed date; the next line moves to another
    // table and drops it.
    expect(addEdits({ ...start, ...typed }, typed, { weight: 2 })).toHaveProperty('priorDateField')
    expect(addEdits({ ...start, ...typed }, typed, onOrders)).not.toHaveProperty('priorDateField')
  })
})

// With columns for metric name, actual and target, each row is a metric of its own. A sum over
// them would mix unlike figures, so both the column and the name stay empty.
test('of a finished scorecard, whose figures are unlike, no column is proposed', () => {
  const fields = [
    fieldOf('MetricName', 'dimension'),
    fieldOf('ActualValue', 'measure'),
    fieldOf('TargetValue', 'measure'),
  ]
  expect(newMetricForm({ ...CONTEXT, fields })).toMatchObject({ name: '', primary: { valueField: '' } })
})

test('a name that a metric of another table has tells the table', () => {
  // Without fields the new form falls to the first table, `stores`. The metrics passed in are the
  // ones that the scorecard already has.
  const nameAfter = (...metrics: ScorecardMetric[]) =>
    newMetricForm({ ...CONTEXT, fields: [], config: { ...CONTEXT.config, metrics } }).name
  const taken = { ...STORED, name: nameAfter() }
  // The same name on the same table does not count as taken, so it is proposed unchanged. `taken`
  // has it on `orders`, which forces the longer form with the table's name, and then the full one.
  const own = { ...taken, actualSource: { ...tableOf('stores'), valueField: 'size' } }
  const ofNamesake = { ...taken, name: nameAfter(taken) }
  expect([taken.name, ofNamesake.name, nameAfter(taken, ofNamesake), nameAfter(own)]).toEqual([
    'Avg Size',
    'Avg Size (stores)',
    'Avg Size (main.stores)',
    'Avg Size',
  ])
})

test('a new metric starts with a figure that can be true, and without a target', () => {
  const table = catalogTable('returns', 'return_id int, order_id int, sent text, shipped_at text')
  // No column may be null here, as is usual for keys. Adding up ids would give a meaningless
  // figure, so the expected guess counts `return_id`.
  const keys = { ...table, columns: table.columns.map((column) => ({ ...column, nullable: false })) }
  const form = newMetricForm({ ...NOTHING, tables: [keys] })
  expect(form).toMatchObject({
    name: 'Count of Return id',
    table: { valueField: 'return_id', aggregation: 'COUNT', dateField: 'shipped_at' },
    targetKind: 'none',
  })
})

describe('suggestions', () => {
  // The values come in the order target, lower band, upper band. 1234 × 1.05 is 1295.7 and 1234 /
  // 1.05 is 1175.2; the expected 1295 and 1176 both lie on the actual's side. The band is a tenth
  // either way. For -250 better means nearer to zero, -238.1. An actual from cut rows gets no
  // suggestion.
  test.each([
    [{ actual: 1234 }, 'higher_better', [1295, 1111, 1357]],
    [{ actual: 1234 }, 'lower_better', [1176, 1111, 1357]],
    [{ actual: -250 }, 'higher_better', [-238.1, -275, -225]],
    [{ actual: 0.0042 }, 'higher_better', [0.00441, 0.00378, 0.00462]],
    [{ actual: 1234, cutAtRows: 5000 }, 'higher_better', []],
  ] as const)('targets near %j are a little better, for %s', (result, polarity, targets) =>
    expect(Object.values(suggestTargets(result, polarity) ?? {})).toEqual(targets),
  )

  // An expression without an alias and a star give no name. 'A' and 'a' count as one column, the
  // first spelling winning. Names inside a WITH query are not listed, since the outer SELECT
  // decides what is returned.
  test.each([
    ['SELECT region AS Region, SUM(amount) AS [Total Revenue] FROM t', ['Region', 'Total Revenue']],
    ['select o.region, "o"."amount", SUM(o.qty), * from t', ['region', 'amount']],
    ['SELECT x as A, y as a FROM t', ['A']],
    ['VALUES (1)', []],
    ['SELECT Größe, b FROM t', ['Größe', 'b']],
    [
      'WITH b AS (SELECT MAX(d) AS last FROM t) SELECT DISTINCT x, CAST(y AS int) AS Qty FROM t, b',
      ['x', 'Qty'],
    ],
  ])('columns of %s', (sql, hints) => expect(extractSqlColumnHints(sql)).toEqual(hints))

  test('cells are numbers, formulas first', () => {
    const workbook = toWorkbookDocument(
      recalculateWorkbook(workbookOf(sheetOf({ A10: '1', A2: '2', B1: 'text', C9: '=A2*2' }))),
    )
    // The formula C9 leads, the text in B1 is left out, and A2 comes before A10, which an order by
    // plain text would reverse. An unknown sheet id still finds the cells.
    expect(listNumericSheetCells(workbook, 'unknown').map(({ a1 }) => a1)).toEqual(['C9', 'A2', 'A10'])
  })
})

test('a cell has no figure until its worksheet has come, and says when that failed', () => {
  // A missing entry means still loading and reads as undefined; null means that loading failed and
  // reads as an error.
  const read = (workbooks: SaveContext['workbooks']) =>
    readLiveCell({ worksheetId: 'w', sheetId: '', cellA1: 'B2' }, { ...CONTEXT, workbooks })
  expect(read(new Map())).toBeUndefined()
  expect(read(new Map([['w', null]]))).toEqual({ value: null, error: 'Workbook not loaded' })
})

test('a metric from the totals is shown, read and saved where they have moved to', () => {
  // `totalsRowIndex` counts from zero, so 2 is the third row, where A3 adds up to 3.
  const sheet = { ...sheetOf({ A1: '1', A2: '2', A3: '=A1+A2' }), totalsRowIndex: 2 }
  const workbook = toWorkbookDocument(recalculateWorkbook(workbookOf(sheet)))
  const context = { ...CONTEXT, workbooks: new Map([['w', workbook]]) }
  // Stored while the totals were in row index 1, that is A2. They have since moved down by one
  // row.
  const actualSource = { kind: 'worksheet_cell', worksheetId: 'w', cellA1: 'A2', totalsRow: 1 } as const
  const metric = { ...STORED, actualSource }

  const opened = toMetricForm(metric, context)
  // Following is a separate step after opening, because it needs the workbook.
  const form = { ...opened, ...followCells(opened, context.workbooks) }
  expect(readLiveCell(form.actualCell, context)).toEqual({ value: 3 })
  expect(buildMetric(form, context, metric)).toMatchObject({
    metric: { actualSource: { cellA1: 'A3', totalsRow: 2 } },
  })
  // A typed reference has no anchor. It means the cell as written, so it reads 2 from A2 even
  // though the totals are elsewhere.
  const typed = { ...form, actualCell: { worksheetId: 'w', sheetId: '', cellA1: 'A2' } }
  expect(readLiveCell(typed.actualCell, context)).toEqual({ value: 2 })
})

import { expect, test } from 'vitest'
import { newDraft } from '@/frontend/insights/drafts/newDraft'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { followCrossFilters } from '@/shared/insights/engine/rows/followCrossFilters'
import { buildScorecardResult } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import { aggregateColumn } from '@/shared/insights/engine/scorecard/metricSources'
import type { ScorecardSources } from '@/shared/insights/engine/scorecard/sourcePlan'
import { classifyFields } from '@/shared/insights/recognition/classifyFields'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import { metricOf, tableOf } from '@/shared/insights/testing/testMetrics'
import { buildDrillView } from './buildDrillView'

const rows = [
  { kpi: 'Profit', region: 'East', shop: 'A', day: '2023-06-01', revenue: 900, amount: 1 },
  { kpi: 'Profit ', region: 'East', shop: 'B', day: '2024-02-01 18:00', revenue: 900, amount: 20 },
  { kpi: 'Profit', region: 'West', shop: 'A', day: '2024-02-01', revenue: 900, amount: 300 },
  { kpi: 'Cost', region: 'East', shop: 'A', day: '2024-02-01', revenue: 900, amount: 4000 },
]
const fields = classifyFields(
  Object.keys(rows[0] ?? {}).map((name) => ({ name, dataType: '' })),
  rows,
)

/** The first metric, and what a drill into it opens. The insight itself leaves out the West. */
const drill = (config: Partial<ScorecardConfig>) => {
  const insight = newDraft({
    connectionId: 'a',
    name: 'Goals',
    visualType: 'scorecard',
    source: { kind: 'sql', sql: 'SELECT * FROM Sales' },
    filters: [{ id: 'f', field: 'region', operator: 'neq', values: ['West'], enabled: true }],
    scorecardConfig: normalizeScorecardConfig(config),
  })
  const resolvedSources: ScorecardSources = {
    'table:main.Sales::5000': { ok: true, dataset: { columns: [], rows, truncated: false } },
  }
  const [metric] = buildScorecardResult({
    rows,
    filters: insight.filters,
    config,
    resolvedSources,
  }).flatMetrics
  return { metric, view: metric && buildDrillView(insight, metric, { rows, fields }) }
}

const defined = (...metrics: ScorecardMetric[]) => ({ mode: 'multi_metric', metrics }) as const

test.each<[string, Partial<ScorecardConfig>, number]>([
  ['a name in the rows', { singleQueryBindings: { metricField: 'kpi', actualField: 'amount' } }, 21],
  [
    'its latest day',
    { singleQueryBindings: { metricField: 'kpi', actualField: 'amount', dateField: 'day' } },
    20,
  ],
  ['a table', defined(metricOf('Profit', { ...tableOf('Sales'), aggregation: 'AVG' })), 1080.25],
  [
    'filtered rows of a period',
    defined(
      metricOf('Profit', {
        kind: 'primary_dataset',
        valueField: 'amount',
        filters: [{ column: 'shop', operator: 'eq', value: 'A' }],
        dateWindow: { dateField: 'day', preset: 'ytd' },
      }),
    ),
    4000,
  ],
])('the tree explains the very figure of %s', (_, config, figure) => {
  const { metric, view } = drill(config)
  const [{ field = '', aggregation } = {}] = view?.encoding.y ?? []
  expect([metric?.actual, aggregateColumn(filterRows(rows, view?.filters), field, aggregation)]).toEqual([
    figure,
    figure,
  ])
})

test('the tree of a metric with its own table keeps to what is selected on the dashboard', () => {
  const insight = newDraft({
    connectionId: 'a',
    name: 'Goals',
    visualType: 'scorecard',
    source: { kind: 'sql', sql: '' },
    scorecardConfig: normalizeScorecardConfig(defined(metricOf('Profit', tableOf('Sales')))),
  })
  const selection = { sourceTileId: 'map', field: 'REGION', values: ['West'] }
  const { filters: selected } = followCrossFilters(fields, [selection])
  const view = buildDrillView(insight, { id: 'Profit', name: 'Profit' }, { rows, fields, selected })
  expect(filterRows(rows, view?.filters)).toEqual([rows[2]])
})

test('the chosen field comes first, once, and a table is opened as itself', () => {
  const { view } = drill(
    defined(
      metricOf('Profit', tableOf('Sales'), { drillTarget: { kind: 'decomp', explainByField: 'shop' } }),
    ),
  )
  expect(view).toMatchObject({
    name: 'Explain: Profit',
    source: { fullName: 'main.Sales', maxRows: 100_000 },
  })
  expect(view?.decompConfig?.explainByFields.map(({ field }) => field)).toEqual([
    'shop',
    'kpi',
    'region',
    'day',
  ])
})

test('a calendar finds its days, and a cell has nothing to explain', () => {
  const { view } = drill(defined(metricOf('Profit', tableOf('Sales'), { drillTarget: { kind: 'calendar' } })))
  expect(view).toMatchObject({
    name: 'Profit — Calendar',
    encoding: { x: { field: 'day' }, y: [{ field: 'amount' }] },
  })
  expect(
    drill(defined(metricOf('Plan', { kind: 'worksheet_cell', worksheetId: 'w', cellA1: 'A1' }))).view,
  ).toBeUndefined()
})

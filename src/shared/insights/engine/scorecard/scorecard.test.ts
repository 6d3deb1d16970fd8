import { afterEach, expect, test, vi } from 'vitest'
import { describeColumn } from '@/shared/columns/describeColumn'
import type { ScorecardPeriodPreset } from '@/shared/insights/scorecard/scorecardPeriod'
import { fieldOf } from '@/shared/insights/testing/testFields'
import { autoDetectScorecardBindings, isCanonicalScorecardDataset } from './autoDetectScorecardBindings'
import { buildSparklineFromDateRows } from './buildSparklineFromDateRows'
import { filterRowsByDateWindow, resolveDateWindowBounds } from './dateWindow'

afterEach(() => {
  vi.useRealTimers()
})

const rowsOn = (...days: string[]) => days.map((day) => ({ day, amount: 1 }))

test.each<[string, ScorecardPeriodPreset, string, string]>([
  ['2024-03-31', 'mtd', '2024-03-01 2024-03-31', '2024-02-01 2024-02-29'],
  ['2023-03-31', 'mtd', '2023-03-01 2023-03-31', '2023-02-01 2023-02-28'],
  ['2024-01-15', 'mtd', '2024-01-01 2024-01-15', '2023-12-01 2023-12-15'],
  ['2024-09-30', 'qtd', '2024-07-01 2024-09-30', '2024-04-01 2024-06-30'],
  ['2024-05-15', 'qtd', '2024-04-01 2024-05-15', '2024-01-01 2024-02-15'],
  ['2023-04-30', 'mtd', '2023-04-01 2023-04-30', '2023-03-01 2023-03-31'],
  ['2023-06-30', 'qtd', '2023-04-01 2023-06-30', '2023-01-01 2023-03-31'],
  ['2025-02-28', 'ytd', '2025-01-01 2025-02-28', '2024-01-01 2024-02-29'],
  ['2024-01-01', 'qtd', '2024-01-01 2024-01-01', '2023-10-01 2023-10-01'],
  ['2024-02-29', 'ytd', '2024-01-01 2024-02-29', '2023-01-01 2023-02-28'],
  ['2023-03-31', 'yoy', '2022-04-01 2023-03-31', '2021-04-01 2022-03-31'],
  ['2024-02-29', 'yoy', '2023-03-01 2024-02-29', '2022-03-01 2023-02-28'],
  ['2024-06-01', 'yoy', '2023-06-02 2024-06-01', '2022-06-02 2023-06-01'],
  ['2024-03-31', 'rolling_30d', '2024-03-02 2024-03-31', '2024-02-01 2024-03-01'],
  ['2024-03-31', 'rolling_90d', '2024-01-02 2024-03-31', '2023-10-04 2024-01-01'],
])('%s, %s: %s after %s', (anchor, preset, current, prior) => {
  const [now, before] = [false, true].map((isPrior) => {
    const bounds = resolveDateWindowBounds(
      rowsOn('2020-01-01', `${anchor}T17:00:00Z`),
      'day',
      preset,
      undefined,
      isPrior,
    )
    return (
      bounds &&
      [bounds.startMs, bounds.endMs].map((time) => new Date(time).toISOString().slice(0, 10)).join(' ')
    )
  })
  expect([now, before]).toEqual([current, prior])
})

test('rows stay by their day in UTC, and all of them without a window', () => {
  const rows = rowsOn('2024-03-31T23:30:00-05:00', '2024-03-31T10:00:00Z', '2024-04-02T08:00:00Z', 'soon')
  expect(filterRowsByDateWindow(rows, 'day', 'mtd')).toEqual([rows[0], rows[2]])
  expect(filterRowsByDateWindow(rows, 'day', 'all_time')).toBe(rows)
  expect(filterRowsByDateWindow(rows, 'amount', 'mtd')).toEqual([])
  vi.useFakeTimers({ now: new Date('2024-03-31T12:00:00Z') })
  expect(filterRowsByDateWindow(rows, 'day', 'mtd', 'today')).toEqual([rows[1]])
})

test('days to come set no period while there are others', () => {
  vi.useFakeTimers({ now: new Date('2024-04-15T12:00:00Z') })
  const rows = rowsOn('2024-03-01', '2024-04-02', '2024-05-01', '2206-04-01')
  expect(filterRowsByDateWindow(rows, 'day', 'mtd')).toEqual([rows[1]])
  expect(filterRowsByDateWindow(rows.slice(2), 'day', 'mtd')).toEqual([rows[3]])
  expect(buildSparklineFromDateRows(rows, 'day', 'amount', 'SUM').map(({ label }) => label)).toEqual([
    'Mar 24',
    'Apr 24',
  ])
})

test('a sparkline has the latest periods, oldest first', () => {
  const days = Array.from({ length: 14 }, (_, month) => new Date(Date.UTC(2023, month, 9)).toISOString())
  const points = buildSparklineFromDateRows(rowsOn(...days.toReversed()), 'day', 'amount', 'SUM')
  expect(points).toHaveLength(12)
  expect([points[0], points.at(-1)]).toEqual([
    { label: 'Mar 23', value: 1, dateIso: '2023-03-09' },
    { label: 'Feb 24', value: 1, dateIso: '2024-02-09' },
  ])
  const labelled = (granularity: 'quarter' | 'week' | 'year') =>
    buildSparklineFromDateRows(rowsOn(...days), 'day', 'amount', 'SUM', granularity, 2).map(
      ({ label }) => label,
    )
  expect([labelled('quarter'), labelled('week'), labelled('year')]).toEqual([
    ['Q4 23', 'Q1 24'],
    ['Jan 8', 'Feb 5'],
    ['2023', '2024'],
  ])
})

test('a week runs from Monday to Sunday, also over the end of a year', () => {
  const rows = rowsOn('2024-12-29', '2024-12-30', '2025-01-01', '2025-01-05T23:00:00Z', '2025-01-06')
  const points = buildSparklineFromDateRows(rows, 'day', 'amount', 'SUM', 'week')
  expect(points.map(({ label, value }) => `${label}: ${value}`)).toEqual([
    'Dec 23: 1',
    'Dec 30: 3',
    'Jan 6: 1',
  ])
})

test('a sparkline needs two periods with a value', () => {
  const rows = [...rowsOn('2024-01-01', '2024-02-01'), { day: '2024-03-01', amount: null }]
  const count = (aggregation: 'SUM' | 'COUNT', used = rows) =>
    buildSparklineFromDateRows(used, 'day', 'amount', aggregation).length
  expect([count('SUM'), count('COUNT'), count('SUM', rows.slice(1))]).toEqual([2, 3, 0])
})

const fields = (dimensions: string[], measures: string[], dates: string[] = []) => [
  ...dimensions.map((name) => fieldOf(name, 'dimension')),
  ...measures.map((name) => fieldOf(name, 'measure')),
  ...dates.map((name) => fieldOf(name, 'date')),
]

test('the columns of a scorecard find their roles', () => {
  const measures = ['Target_Min', 'Target_Max', 'Target', 'Actual_Value', 'Prior_Year']
  const dataset = fields(['Owner', 'Perspective', 'Metric'], measures, ['Month'])
  expect(isCanonicalScorecardDataset(dataset)).toBe(true)
  expect(autoDetectScorecardBindings(dataset)).toEqual({
    metricField: 'Metric',
    actualField: 'Actual_Value',
    targetField: 'Target',
    priorField: 'Prior_Year',
    groupField: 'Perspective',
    dateField: 'Month',
    ownerField: 'Owner',
    bandMinField: 'Target_Min',
    bandMaxField: 'Target_Max',
    periodRollup: 'latest_period',
    actualAggregation: 'SUM',
    sparklineGranularity: 'month',
  })
})

test.each([
  [['SessionID', 'TitleID', 'QuarterLabel', 'Device'], ['WatchHours'], 'Device', 'WatchHours', undefined],
  [['PlantName'], ['UnitsMade', 'ScrapBudget'], 'PlantName', 'UnitsMade', undefined],
  [['Region'], ['Revenue', 'RevenueGoal'], 'Region', 'Revenue', 'RevenueGoal'],
  [['Region'], ['PlantOutput', 'Target'], 'Region', 'PlantOutput', 'Target'],
  [['Filiale'], ['Ziel', 'Ist'], 'Filiale', 'Ist', 'Ziel'],
  [['Konto'], ['Soll', 'Haben'], 'Konto', 'Haben', undefined],
])('%j with %j are read as %s, %s and %s', (dimensions, measures, ...roles) => {
  const { metricField, actualField, targetField } =
    autoDetectScorecardBindings(fields(dimensions, measures)) ?? {}
  expect([metricField, actualField, targetField]).toEqual(roles)
})

test('keys name no metrics, unless they are called so', () => {
  const key = { ...fieldOf('kpi', 'dimension'), meaning: describeColumn({ name: 'kpi', isPrimaryKey: true }) }
  expect(autoDetectScorecardBindings([key, ...fields([], ['actual'])])?.metricField).toBe('kpi')
  expect(autoDetectScorecardBindings(fields(['order_id', 'kpi_id'], ['sold']))).toBeNull()
})

test('any text and number make a scorecard, one of them alone does not', () => {
  expect(autoDetectScorecardBindings(fields(['order_id', 'city'], ['sold']))).toEqual({
    metricField: 'city',
    actualField: 'sold',
    periodRollup: 'sum_all',
    actualAggregation: 'SUM',
    sparklineGranularity: 'month',
  })
  expect([fields(['city'], []), fields([], ['sold']), []].map(autoDetectScorecardBindings)).toEqual([
    null,
    null,
    null,
  ])
})

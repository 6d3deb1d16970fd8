/*
 * Checks the order of precedence in the starter builders: usable settings or shelf items first,
 * then the columns, then a fallback for when nothing fits. The columns come from fieldOf, which
 * gives 5 distinct values unless told otherwise, so the counts set here decide the rankings.
 */
import { expect, test } from 'vitest'
import { fieldOf } from '@/shared/insights/testing/testFields'
import { buildStarterCalendarConfig } from './buildStarterCalendarConfig'
import { buildStarterDecompConfig } from './buildStarterDecompConfig'
import { buildStarterScorecardConfig } from './buildStarterScorecardConfig'

const region = fieldOf('region', 'dimension')
const sales = fieldOf('sales', 'measure')
/**
 * With 30 distinct values it outranks a default date in the calendar, but falls behind small
 * dimensions in the tree.
 */
const day = fieldOf('day', 'date', { minDate: '2023-12-15', maxDate: '2024-01-15', distinctCount: 30 })
const names = (fields: { field: string }[]) => fields.map(({ field }) => field)

test('a tree splits by what the shelves say, then by the most telling columns, up to five', () => {
  const others = ['a', 'b', 'c', 'd'].map((name) => fieldOf(name, 'dimension'))
  // Kind and distinct count give a to d 55 points each and day only 34, so the five places are
  // full before day is reached, although it stands earlier in the list.
  const fields = [fieldOf('order_id', 'dimension', { distinctCount: 200 }), day, ...others, region, sales]
  const { decompConfig, measureField } = buildStarterDecompConfig(fields, { x: { field: 'region' }, y: [] })
  expect(names(decompConfig.explainByFields)).toEqual(['region', 'a', 'b', 'c', 'd'])
  expect(decompConfig.expandedDimensions).toEqual([{ field: 'region', splitMode: 'manual' }])
  expect(measureField).toMatchObject({ field: 'sales', aggregation: 'SUM' })
})

test("a tree keeps the user's levels, and counts rows where nothing can be added up", () => {
  // The repeated region must collapse into one, while the stored level and path must survive
  // together.
  const existing = {
    explainByFields: [{ field: 'region' }, { field: 'region' }, { field: 'day' }],
    expandedDimensions: [{ field: 'day', splitMode: 'high' as const }],
    activePath: [{ levelIndex: 0, field: 'day', value: 'x' }],
  }
  const { decompConfig, measureField } = buildStarterDecompConfig([region], { y: [] }, existing)
  expect(names(decompConfig.explainByFields)).toEqual(['region', 'day'])
  expect(decompConfig).toMatchObject({ activePath: existing.activePath })
  // The only column is a dimension, so the count falls back on the first explaining field.
  expect(measureField).toEqual({ field: 'region', aggregation: 'COUNT', alias: 'Count' })
  expect(buildStarterDecompConfig([]).measureField.field).toBe('__rows__')
})

test('months carry their year where the dates cross one', () => {
  const { decompConfig } = buildStarterDecompConfig([day])
  expect(decompConfig.explainByFields).toEqual([{ field: 'day', dateBucket: 'iso_month' }])
})

test('a calendar takes the date on the shelf, else the one with the most days', () => {
  const shipped = fieldOf('shipped', 'date')
  const pick = (field: string) =>
    buildStarterCalendarConfig([shipped, day, sales], { x: { field }, y: [] }).dateField
  expect(pick('shipped')).toEqual({ field: 'shipped' })
  // Here region is neither bucketed nor among the dates, so the choice falls to day, with 30
  // distinct values against 5.
  expect(pick('region')).toEqual({ field: 'day' })
  expect(buildStarterCalendarConfig([region])).toMatchObject({ dateField: undefined })
})

test('a scorecard that works stays; another binds its columns, or waits for metrics', () => {
  const fields = [fieldOf('metric', 'dimension'), fieldOf('actual', 'measure')]
  const bound = { metricField: 'metric', actualField: 'actual' }
  expect(buildStarterScorecardConfig(fields)).toMatchObject({
    mode: 'single_query',
    singleQueryBindings: bound,
  })
  expect(buildStarterScorecardConfig([])).toMatchObject({
    mode: 'multi_metric',
    perspectives: [{ name: 'Financial' }, { name: 'Operations' }],
  })
  // These names match none of the columns, which shows that complete bindings are kept without
  // being looked up.
  const own = { mode: 'single_query' as const, singleQueryBindings: { metricField: 'm', actualField: 'a' } }
  expect(buildStarterScorecardConfig(fields, own)).toMatchObject(own)
})

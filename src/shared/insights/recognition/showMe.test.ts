/*
 * Pins down what is proposed for given columns: the recommended visual with its score, the date
 * bucket, the best group and figure, and the first chart that is built. Most columns are made by
 * fieldOf with just the facts that a case depends on. Scores and starters are compared exactly, so
 * a change to the ratings shows up here and has to be meant.
 */
import { expect, test } from 'vitest'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { fieldOf } from '@/shared/insights/testing/testFields'
import { autoBuildInitialEncoding } from './autoBuildInitialEncoding'
import type { ClassifiedField } from './classifiedField'
import { classifyFields } from './classifyFields'
import { getShowMeRecommendations } from './getShowMeRecommendations'
import { pickBestDateBucket } from './pickBestDateBucket'
import { pickBestDimension, pickBestMeasure } from './pickBestFields'

const sales = fieldOf('sales', 'measure')
const region = fieldOf('region', 'dimension')
/**
 * These dates span 181 days, more than the 90 that are shown as days, so the trend below opens by
 * month. A hundred different dates are also enough for a calendar, which needs 14.
 */
const day = fieldOf('day', 'date', { distinctCount: 100, minDate: '2024-01-01', maxDate: '2024-06-30' })
const latitude = fieldOf('lat', 'geo', { geoRole: 'latitude' })
const longitude = fieldOf('lon', 'geo', { geoRole: 'longitude' })
/**
 * Twenty groups rate 25 as a dimension, where up to twelve rate 40.
 */
const many = { distinctCount: 20 }

const bySales = (x: string): InsightEncoding => ({ x: { field: x }, y: [{ field: 'sales' }] })

// Each row ends with the winner and its exact score. The same day column wins as a line once it is
// grouped by month beside a figure, and as a calendar when it stands raw with nothing on y.
test.each<[string, InsightEncoding, ClassifiedField[], string, number]>([
  ['nothing', { y: [] }, [], 'scorecard', 65],
  ['few categories', bySales('region'), [region, sales], 'bar', 92],
  ['many categories', bySales('region'), [fieldOf('region', 'dimension', many), sales], 'horizontal_bar', 94],
  [
    'a colour',
    { ...bySales('region'), color: { field: 'team' } },
    [region, fieldOf('team', 'dimension'), sales],
    'decomp',
    96,
  ],
  ['a date', { x: { field: 'day', dateBucket: 'month' }, y: [{ field: 'sales' }] }, [day, sales], 'line', 98],
  ['days to count', { x: { field: 'day' }, y: [] }, [day, sales], 'calendar', 99],
  ['one figure', { y: [{ field: 'sales' }] }, [sales], 'kpi', 96],
  [
    'two figures',
    { y: [{ field: 'sales' }, { field: 'cost' }] },
    [sales, fieldOf('cost', 'measure')],
    'scatter',
    95,
  ],
  ['coordinates', bySales('region'), [region, latitude, longitude, sales], 'geo_points', 97],
  ['a country', bySales('land'), [fieldOf('land', 'geo', { geoRole: 'country' }), sales], 'geo_region', 96],
  [
    'a scorecard',
    { y: [] },
    [fieldOf('Metric', 'dimension'), fieldOf('Actual', 'measure'), fieldOf('Target', 'measure')],
    'scorecard',
    99,
  ],
])('%s: the best visual', (_, encoding, fields, visualType, score) => {
  const recommendations = getShowMeRecommendations(encoding, fields)
  // Unfit visuals are returned too, so this is the size of the whole table and grows with each new
  // visual.
  expect(recommendations).toHaveLength(15)
  // An array must match in length as well, so this also proves that exactly one is recommended.
  expect(recommendations.filter(({ recommended }) => recommended)).toMatchObject([
    { visualType, score, compatible: true },
  ])
})

test('without fields only the scorecard is possible, and the others say what they need', () => {
  const recommendations = getShowMeRecommendations({ y: [] }, [])
  expect(recommendations.filter(({ compatible }) => compatible).map(({ visualType }) => visualType)).toEqual([
    'scorecard',
  ])
  // The score of an unfit visual is kept, and here it is higher than the 65 with which the
  // scorecard wins: compatibility goes before score.
  expect(recommendations.find(({ visualType }) => visualType === 'pivot_grid')?.score).toBe(75)
  expect(recommendations.find(({ visualType }) => visualType === 'geo_points')).toMatchObject({
    reason: 'Requires Latitude and Longitude fields',
    requirementHint: 'Latitude + Longitude fields',
  })
})

test('settings of the map and the tree count as much as the fields', () => {
  // Scores by visual type, whether compatible or not.
  const byType = (...args: Parameters<typeof getShowMeRecommendations>) =>
    Object.fromEntries(getShowMeRecommendations(...args).map((visual) => [visual.visualType, visual.score]))
  // No column here is given a geo role. The settings alone bring both maps to the scores that they
  // reach above with fitting columns.
  const mapped = byType({ y: [] }, [region], {
    latField: 'a',
    lonField: 'b',
    locationField: 'c',
    locationRole: 'city',
  })
  expect([mapped.geo_points, mapped.geo_region]).toEqual([97, 96])
  // The column "gone" doesn't exist, yet its item still binds. It is on two shelves under one key,
  // so the tree has max(1 - 1, 1) = 1 field to explain by.
  expect(
    byType({ x: { field: 'gone' }, color: { field: 'gone' }, y: [{ field: 'sales' }] }, [sales]).decomp,
  ).toBe(74)
})

// 2024 is a leap year: 31 March is 90 days after 1 January and still within the limit, 1 April is
// 91. A single date spans 0 days, and so do missing ones, which leaves both with months.
test.each([
  ['2024-01-01', '2024-01-03', 'iso_day'],
  ['2024-01-01', '2024-03-31', 'iso_day'],
  ['2024-01-01', '2024-04-01', 'iso_month'],
  ['2021-01-01', '2024-06-01', 'iso_month'],
  ['2024-01-01', '2024-01-01', 'iso_month'],
  [undefined, undefined, 'iso_month'],
])('dates from %s to %s are grouped by %s', (minDate, maxDate, bucket) => {
  expect(pickBestDateBucket(fieldOf('day', 'date', { minDate, maxDate }))).toBe(bucket)
})

test('keys and notes make no groups, names come before the others, and money before other figures', () => {
  const dimensions = [
    fieldOf('orderid', 'dimension'),
    fieldOf('note', 'dimension'),
    fieldOf('city', 'dimension', many),
    region,
  ]
  expect(pickBestDimension(dimensions)?.name).toBe('region')
  expect(pickBestDimension(dimensions, 'region')?.name).toBe('city')
  // The first two are a key and a text, and without them nothing is left to group by.
  expect(pickBestDimension(dimensions.slice(0, 2))).toBeUndefined()
  const measures = ['whatever', 'unit_price', 'units', 'sales'].map((name) => fieldOf(name, 'measure'))
  // Each slice adds one measure, and the new one has to win. As ties go to the first, this proves
  // that each is rated strictly higher than those before it.
  const ranked = measures.map((_, index) => pickBestMeasure(measures.slice(0, index + 1))?.name)
  expect(ranked).toEqual(['whatever', 'unit_price', 'units', 'sales'])
})

const summed = { field: 'sales', aggregation: 'SUM' }
const pivotOptions = { showSubtotals: true, showGrandTotal: true, showDataBars: true }
/**
 * The cells hold nothing but the label: what counts is the number of rows or the length of the
 * text.
 */
const rowsOf = (count: number, label = 'x') => Array.from({ length: count }, () => ({ region: label }))

// Columns, number of rows and the whole starter expected. In the trend, "deleted_at" comes first
// but has no values, so the axis must go to "day". The pin map has 150 rows, the most that are
// still shown as single points.
test.each<[string, ClassifiedField[], number, object]>([
  [
    'a pin map',
    [latitude, longitude, region, fieldOf('team', 'dimension'), sales],
    150,
    {
      visualType: 'geo_points',
      encoding: { x: { field: 'region' }, y: [summed], color: { field: 'team' }, showLegend: true },
      mapConfig: {
        scope: 'auto',
        mode: 'points',
        basemap: 'offline_vector',
        latField: 'lat',
        lonField: 'lon',
        clusterRadiusPx: 45,
      },
      title: 'sales by Location',
    },
  ],
  [
    'a trend',
    [fieldOf('deleted_at', 'date', { nonNullCount: 0 }), day, region, sales],
    9,
    {
      visualType: 'line',
      encoding: {
        x: { field: 'day', dateBucket: 'iso_month' },
        y: [summed],
        color: { field: 'region' },
        showLegend: true,
        smoothLine: false,
      },
      title: 'sales over day by region',
    },
  ],
  [
    'quarters',
    [fieldOf('quarter', 'dimension', { isTimeline: true }), region, sales],
    9,
    {
      visualType: 'line',
      encoding: {
        x: { field: 'quarter' },
        y: [summed],
        color: { field: 'region' },
        showLegend: true,
        smoothLine: false,
      },
      title: 'sales by quarter and region',
    },
  ],
  [
    'places without a figure',
    [fieldOf('town', 'geo', { geoRole: 'city' }), region],
    9,
    {
      visualType: 'geo_region',
      encoding: {
        x: { field: 'town' },
        y: [{ field: 'region', aggregation: 'COUNT', alias: 'Count' }],
        showLegend: true,
      },
      mapConfig: {
        scope: 'auto',
        mode: 'bubbles',
        basemap: 'offline_vector',
        locationField: 'town',
        locationRole: 'city',
      },
      title: 'Distribution by town',
    },
  ],
  [
    'figures alone',
    [sales, fieldOf('weight', 'measure'), fieldOf('units', 'measure')],
    9,
    {
      visualType: 'scatter',
      encoding: {
        x: { field: 'sales' },
        y: [{ field: 'weight', aggregation: 'NONE' }],
        size: { field: 'units' },
        showLegend: false,
      },
      title: 'weight vs sales',
    },
  ],
  ['one figure', [sales], 9, { visualType: 'kpi', encoding: { y: [summed] }, title: 'Total sales' }],
  [
    'labels alone',
    [region],
    9,
    {
      visualType: 'bar',
      encoding: {
        x: { field: 'region' },
        y: [{ field: 'region', aggregation: 'COUNT', alias: 'Count' }],
        sortBy: { target: 'y', measureIndex: 0, direction: 'desc' },
        showLegend: false,
      },
      title: 'Count by region',
    },
  ],
  ['nothing', [], 0, { visualType: 'pivot_grid', encoding: { y: [], pivotOptions }, title: 'Summary Table' }],
])('the first visual of %s', (_, fields, rowCount, starter) => {
  // The whole starter is compared, so a setting too many fails as well as one too few.
  expect(autoBuildInitialEncoding(fields, rowsOf(rowCount))).toEqual(starter)
})

// Both limits from both sides: eight categories with 14 characters stand upright, and one more of
// either lays the bars flat.
test.each([
  [8, 'x'.repeat(14), 'bar'],
  [8, 'x'.repeat(15), 'horizontal_bar'],
  [9, 'x', 'horizontal_bar'],
])('%i categories called %s open as %s', (distinctCount, label, visualType) => {
  const starter = autoBuildInitialEncoding(
    [fieldOf('region', 'dimension', { distinctCount }), sales],
    rowsOf(3, label),
  )
  expect(starter.visualType).toBe(visualType)
})

test('towns open as a map if it knows half of them, else as bars', () => {
  const open = (...towns: string[]) => {
    const rows = towns.map((town) => ({ town }))
    // The town is classified from its rows and not made by fieldOf, because the values must show
    // whether its places are known.
    const fields = [...classifyFields([{ name: 'town', dataType: 'text' }], rows), sales]
    const { visualType, encoding, mapConfig } = autoBuildInitialEncoding(fields, rows)
    // The starter's own shelves and map settings are rated again: the chart that opens has to be
    // the one that is recommended, too.
    const best = getShowMeRecommendations(encoding, fields, mapConfig).find(({ recommended }) => recommended)
    return [visualType, encoding.x?.field, best?.visualType]
  }
  // One known town of two is half, and enough for a map; one of three is not.
  expect(open('Paris', 'Little Snoring')).toEqual(['geo_region', 'town', 'geo_region'])
  expect(open('Paris', 'Little Snoring', 'Great Snoring')).toEqual(['bar', 'town', 'bar'])
})

test('a description names the bars if nothing else can', () => {
  const about = fieldOf('FundDescription', 'dimension')
  const fieldsOfBars = (...fields: ClassifiedField[]) => autoBuildInitialEncoding(fields).encoding.x?.field
  expect(fieldsOfBars(about, sales)).toBe('FundDescription')
  // The description comes first in the list and still gives way to a real group.
  expect(fieldsOfBars(about, region, sales)).toBe('region')
  // With only two cells filled, not even the last resort applies, and the axis stays empty.
  expect(fieldsOfBars(fieldOf('notes', 'dimension', { nonNullCount: 2 }), sales)).toBeUndefined()
  // A key never names the bars, so only the figure is left to show.
  expect(autoBuildInitialEncoding([fieldOf('order_id', 'dimension'), sales]).visualType).toBe('kpi')
})

test('a table of a single day opens by its categories', () => {
  // The first date is the last one too, so a trend would have a single point.
  const today = fieldOf('day', 'date', { minDate: '2024-01-01', maxDate: '2024-01-01' })
  expect(autoBuildInitialEncoding([today, region, sales])).toMatchObject({
    visualType: 'bar',
    encoding: { x: { field: 'region' } },
  })
})

test('more than 150 pins are clustered', () => {
  // One row more than in the pin map above, which still shows single points.
  expect(autoBuildInitialEncoding([latitude, longitude], rowsOf(151)).mapConfig?.mode).toBe('clusters')
})

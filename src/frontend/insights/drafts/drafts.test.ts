/*
 * Checks how a draft changes when its visual type is switched, tried out or cleared, how its name
 * follows its fields, and which chart is built first from a set of fields. Most cases start from
 * draftOf, which makes a line chart unless told otherwise, and pass a context with the classified
 * fields that a switch may draw on. Nothing is shared between tests but constant fields and
 * encodings.
 */
import { expect, test } from 'vitest'
import { buildStarterPivotEncoding } from '@/frontend/insights/visuals/pivot/buildStarterPivotEncoding'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { fieldOf } from '@/shared/insights/testing/testFields'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { buildFirstVisual } from './buildFirstVisual'
import { clearShelves } from './clearShelves'
import { nameByShelves } from './nameByShelves'
import { newDraft } from './newDraft'
import { switchVisualType } from './switchVisualType'
import { tryVisualType } from './tryVisualType'

/**
 * The second argument is the kind that recognition would give a field; geographic ones also need a
 * role, by which maps find their places.
 */
const region = fieldOf('region', 'dimension')
const sales = fieldOf('sales', 'measure')
const profit = fieldOf('profit', 'measure')
const city = fieldOf('city', 'geo', { geoRole: 'city' })
const state = fieldOf('state', 'geo', { geoRole: 'state' })
const country = fieldOf('country', 'geo', { geoRole: 'country' })

/**
 * Shelves from which the encodings below are put together. The channel is never among the
 * classified fields, so it can appear only where a case names it.
 */
const x = { field: 'region' }
const color = { field: 'channel' }
const y = [{ field: 'sales' }]
const twoMeasures = [{ field: 'sales' }, { field: 'profit' }]

/**
 * `more` is spread last and can override any default, such as the type or the name.
 */
const draftOf = (encoding: InsightEncoding, more: Partial<InsightRecord> = {}) =>
  newDraft({
    connectionId: 'a',
    name: 'Revenue',
    visualType: 'line',
    source: { kind: 'sql', sql: 'SELECT 1' },
    encoding,
    ...more,
  })

// Each row gives a description, the type switched to, the encoding before and the part of the
// encoding expected after. Each starts as a line chart, even the one that is switched to a line.
test.each<[string, InsightVisualType, InsightEncoding, Partial<InsightEncoding>]>([
  ['stacks nothing but one series', 'bar', { x, y, stackMode: 'stacked' }, { stackMode: 'grouped' }],
  ['keeps the stacks of colours', 'bar', { x, y, color, stackMode: 'stacked' }, { stackMode: 'stacked' }],
  ['keeps stacked measures', 'bar', { y: twoMeasures, stackMode: 'stacked' }, { stackMode: 'stacked' }],
  ['stacks groups', 'stacked_bar', { x, y, stackMode: 'grouped' }, { stackMode: 'stacked' }],
  ['draws no running totals', 'line', { x, y, color, stackMode: 'stacked' }, { stackMode: 'grouped' }],
  ['keeps shares', 'stacked_bar', { x, y, stackMode: 'percent' }, { stackMode: 'percent' }],
  [
    'lays categories in rows and colours in columns',
    'pivot_grid',
    { x, y, color, pivotOptions: { showSubtotals: false } },
    {
      pivotRows: [x],
      pivotColumns: [color],
      pivotOptions: { showSubtotals: false, showGrandTotal: true, showDataBars: true },
    },
  ],
  ['keeps rows that were emptied', 'pivot_grid', { x, y, pivotRows: [] }, { pivotRows: [] }],
  [
    'sets one measure against another',
    'scatter',
    { x, y },
    { x: y[0], y: [{ field: 'profit', aggregation: 'NONE' }] },
  ],
  ['keeps a measured axis', 'scatter', { x: { field: 'profit' }, y }, { x: { field: 'profit' }, y }],
  ['splits by the category', 'decomp', { x, y: [] }, { x, xLevels: [x], y: [{ field: 'sales' }] }],
])('a switch %s (%s)', (_, visualType, encoding, expected) => {
  // Profit is used by none of the scatter cases' measures, which makes it the one that a scatter
  // without a measured axis has to find.
  const context = { classifiedFields: [region, sales, profit], streetBasemapEnabled: false }
  const switched = switchVisualType(draftOf(encoding), visualType, context)
  // Matches in part: fields of the encoding that a row doesn't name may hold anything.
  expect(switched).toMatchObject({ visualType, encoding: expected })
})

test('the measure of single points is summed once they become a total; one chosen elsewhere stays', () => {
  const context = { classifiedFields: [region, sales, profit], streetBasemapEnabled: false }
  // Sales moves to the x axis here, and profit comes in as y with the aggregation NONE.
  const points = switchVisualType(draftOf({ x, y }), 'scatter', context)
  expect(switchVisualType(points, 'kpi', context).encoding.y).toEqual([
    { field: 'profit', aggregation: 'SUM' },
  ])
  // The same encoding in a line draft counts as the user's choice, so NONE outlives the switch to
  // bars.
  expect(switchVisualType(draftOf(points.encoding), 'bar', context).encoding.y).toEqual(points.encoding.y)
})

test('after looks at other visuals the chart is as it was, but for what the user changed meanwhile', () => {
  const context = { classifiedFields: [region, sales, profit, city], streetBasemapEnabled: false }
  // The state before the first look, to which the looks below have to lead back.
  const bars = draftOf({ x, y }, { visualType: 'bar' })
  // Hands on both the draft and what was remembered of the chart before the looks, as each further
  // look needs the two together.
  const look = (at: ReturnType<typeof tryVisualType>, visualType: InsightVisualType) =>
    tryVisualType(at.draft, at.tried, visualType, context)
  // Types that rearrange the shelves in different ways, so that a leftover of any one of them
  // would show at the end.
  const others: InsightVisualType[] = ['scatter', 'stacked_bar', 'geo_region', 'decomp', 'pivot_grid', 'pie']
  const looked = others.reduce(look, { draft: bars, tried: null })
  // Back at the first type, the draft equals the old one and nothing is remembered any more.
  expect(look(looked, 'bar')).toEqual({ draft: bars, tried: null })
  // A type not looked at before is built from the original bars, not from the pie shown last.
  expect(look(looked, 'line').draft).toEqual({ ...bars, visualType: 'line' })

  // While points are shown, the measure, the legend and the name are changed. Back at bars those
  // three stay, while x is the region again and not the sales that the scatter had put there.
  const points = look({ draft: bars, tried: null }, 'scatter')
  const encoding = { ...points.draft.encoding, y: [{ field: 'cost' }], showLegend: false }
  expect(look({ ...points, draft: { ...points.draft, encoding, name: 'Costs' } }, 'bar').draft).toEqual({
    ...bars,
    name: 'Costs',
    encoding: { x, y: [{ field: 'cost' }], showLegend: false },
  })
})

/**
 * The bucket doesn't appear in names: a chart by month is still called "over day".
 */
const day = { field: 'day', dateBucket: 'month' } as const

// The columns are the name before, the type and encoding after the change, and the name expected.
// "Qty" differs from the "qty by region" that the old shelves would give, so it counts as typed
// and stays.
test.each<[string, InsightVisualType, InsightEncoding, string]>([
  ['qty by region', 'bar', { x, y }, 'sales by region'],
  ['qty by region', 'bar', { x, y, color }, 'sales by region and channel'],
  ['qty by region', 'line', { x: day, y: [{ field: 'price', aggregation: 'AVG' }] }, 'AVG(price) over day'],
  ['qty by region', 'pivot_grid', { x, y: [] }, 'Summary by region'],
  ['Qty', 'bar', { x, y }, 'Qty'],
])(
  'an insight called "%s" is after a change of its %s to %j called "%s"',
  (name, visualType, encoding, title) => {
    // The chart before the change is the same in each row: bars of qty by region.
    const before = draftOf({ x, y: [{ field: 'qty' }] }, { name, visualType: 'bar' })
    expect(nameByShelves(before, { ...before, visualType, encoding }).name).toBe(title)
  },
)

test('a name that nobody typed follows the fields through looks at other visuals; a typed one stays', () => {
  const context = { classifiedFields: [region, sales], streetBasemapEnabled: false }
  // Gives the name at three moments: on the look at a KPI, after a change of the measure there,
  // and back at the line.
  const look = (name: string, measures: InsightEncoding['y']) => {
    const { draft, tried } = tryVisualType(draftOf({ x, y }, { name }), null, 'kpi', context)
    const changed = nameByShelves(draft, { ...draft, encoding: { ...draft.encoding, y: measures } })
    return [draft.name, changed.name, tryVisualType(changed, tried, 'line', context).draft.name]
  }
  // A KPI has no category, so its name loses "by region" and gets it back with the line, now for
  // profit.
  expect(look('sales by region', twoMeasures.slice(1))).toEqual(['sales', 'profit', 'profit by region'])
  // A line of these fields would be called "sales by region", so "sales" was typed. It stays,
  // although it is also what the KPI would be called.
  expect(look('sales', y)).toEqual(['sales', 'sales', 'sales'])
})

test('a name that nobody typed says what a map and a scorecard show, not the chart before them', () => {
  // The country is there for the map to find; the chart before has only a day on its x axis.
  const classifiedFields = [region, sales, fieldOf('goal', 'measure'), country]
  const nameAs = (visualType: InsightVisualType, fields = classifiedFields) =>
    tryVisualType(draftOf({ x: day, y }, { name: 'sales over day' }), null, visualType, {
      classifiedFields: fields,
      streetBasemapEnabled: false,
    }).draft.name
  expect(nameAs('geo_region')).toBe('sales by country')
  expect(nameAs('scorecard')).toBe('sales by region')
  // With a measure alone there is nothing to split by, and the scorecard falls back to a general
  // name.
  expect(nameAs('scorecard', [sales])).toBe('Executive Scorecard')
})

test('a map finds its places by itself, and keeps of the other map what is of use', () => {
  // The street basemap is enabled for each case, which is why the first one expects it in the
  // map's settings.
  const toMap = (visualType: InsightVisualType, fields = [city, sales], draft = draftOf({ y })) =>
    switchVisualType(draft, visualType, { classifiedFields: fields, streetBasemapEnabled: true })

  // Cities are drawn as bubbles at their places; the countries in the next case are filled as
  // areas.
  expect(toMap('geo_region')).toMatchObject({
    encoding: { x: { field: 'city' } },
    mapConfig: { mode: 'bubbles', locationField: 'city', locationRole: 'city', basemap: 'online_street' },
  })
  // The country wins although the city comes first in the list, so the order of the fields doesn't
  // decide.
  expect(toMap('geo_region', [city, state, country]).mapConfig).toMatchObject({
    mode: 'choropleth',
    locationField: 'country',
  })
  // A place that was already chosen stays, and the state and country only help to tell cities of
  // the same name apart.
  const chosen = draftOf({ y }, { mapConfig: { locationField: 'city', locationRole: 'city' } })
  expect(toMap('geo_region', [city, state, country], chosen).mapConfig).toMatchObject({
    locationField: 'city',
    disambiguateStateField: 'state',
    disambiguateCountryField: 'country',
  })
  // The scope still holds for the new map, but the viewport is dropped and the mode changes to one
  // for points.
  const heatmap = draftOf({ y }, { mapConfig: { mode: 'heatmap', viewport: { zoom: 4 }, scope: 'us' } })
  const { mapConfig } = toMap('geo_points', [city], heatmap)
  expect(mapConfig).toMatchObject({ mode: 'clusters', clusterRadiusPx: 45, scope: 'us' })
  expect(mapConfig).not.toHaveProperty('viewport')
})

test('a pivot starts with groups, months with their year in columns, and a sum', () => {
  // The sales come first and the date last, so each field has to reach its shelf by its kind and
  // not by its position.
  const fields = [sales, region, city, fieldOf('day', 'date')]
  expect(buildStarterPivotEncoding(fields, { y: [] })).toMatchObject({
    pivotRows: [{ field: 'region' }, { field: 'city' }],
    pivotColumns: [{ field: 'day', dateBucket: 'iso_month' }],
    y: [{ field: 'sales', aggregation: 'SUM' }],
  })
  // Without any fields the shelves are empty lists rather than undefined.
  expect(buildStarterPivotEncoding([], { y: [] })).toMatchObject({ pivotRows: [], pivotColumns: [], y: [] })
})

test("cleared shelves leave the look, and a scorecard's metrics", () => {
  const metrics = { mode: 'multi_metric', metrics: [] }
  // Carries fields and a hidden legend into a scorecard, so that the clearing has both something
  // to remove and something to keep.
  const draft = switchVisualType(draftOf({ x, y, color, showLegend: false, smoothLine: true }), 'scorecard', {
    classifiedFields: [],
    streetBasemapEnabled: false,
  })
  const cleared = clearShelves({ ...draft, mapConfig: { latField: 'lat', scope: 'us' } })
  // toEqual treats a key set to undefined as absent, so the shelves and map fields that
  // clearShelves sets to undefined pass here.
  expect(cleared.encoding).toEqual({ y: [], showLegend: false })
  expect(cleared.mapConfig).toEqual({ scope: 'us' })
  expect(cleared.scorecardConfig).toMatchObject(metrics)
})

/**
 * Names the field after its role, as a column of coordinates would be.
 */
const at = (geoRole: 'latitude' | 'longitude') => fieldOf(geoRole, 'geo', { geoRole })
const orders = fieldOf('Orders', 'measure')
const revenue = fieldOf('TotalRevenue', 'measure')

// The columns are the source's name, a word for the test's title, the fields, and the type and
// title expected. "Query 1" mentions no field, so there the kinds and names of the columns decide:
// TotalRevenue is charted although Orders comes first, and the two ID columns aren't used as
// categories. "Monthly orders" mentions Orders, which therefore goes before units.
test.each([
  [
    'Query 1',
    'pins',
    [at('latitude'), at('longitude'), region, city, country],
    'geo_points',
    'Geographic Pin Map',
  ],
  ['Query 1', 'states', [state, orders], 'geo_region', 'Orders by state'],
  ['Query 1', 'figures', [region, orders, revenue], 'bar', 'TotalRevenue by region'],
  [
    'Query 1',
    'keys',
    [fieldOf('SaleID', 'dimension'), fieldOf('ItemID', 'dimension'), orders],
    'kpi',
    'Total Orders',
  ],
  ['Monthly orders', 'figures', [region, fieldOf('units', 'measure'), orders], 'bar', 'Orders by region'],
])('"%s" with %s opens as a chart that says something', (name, _, classifiedFields, visualType, title) => {
  const source = { kind: 'sql', sql: 'SELECT 1', title: name } as const
  const context = { classifiedFields, streetBasemapEnabled: false }
  // The list of rows is empty, so the choice rests on the classified fields and the source's name
  // alone.
  expect(buildFirstVisual(source, [], context)).toMatchObject({ visualType, title })
})

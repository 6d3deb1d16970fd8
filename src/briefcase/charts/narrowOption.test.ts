/*
 * Runs a small exported bar chart, and variants of it as pie, donut, pivot, card and tree, through
 * the filter functions and narrowOption, and checks what is left. The constants are shared by the
 * tests: a variant is made by spreading CHART and replacing single fields, so a change to CHART
 * reaches nearly every case. Filters are built by toggling, as clicks would do it, and each
 * narrowing works on a fresh copy of the option. The later tests leave the option aside and look
 * at which filter a click yields and which filters a tile reports as not followed.
 */
import { expect, test } from 'vitest'
import { type Filter, followFilters, narrowPivotRows, ownSelection, toggleFilter } from '@/briefcase/filters'
import type { BriefcasePayloadTile } from '@/shared/exports/briefcasePayload'
import { fitNumberScale } from '@/shared/insights/numbers/numberScale'
import { filterOfMark } from './chartTile'
import { copyOption } from './exportedOption'
import { narrowOption } from './narrowOption'

/**
 * One row before grouping: the month stands both as a dimension, which filters compare, and as the
 * category, which places the value on the axis. The area likewise doubles as the series name.
 */
const mark = (month: string, area: string, value: number) => ({
  dimensions: { Sold: month, Area: area },
  category: month,
  series: area,
  value,
})

/**
 * The option and the rows describe the same figures at different detail. "Other" holds 1 and 2 in
 * the option, while the rows give them to 2024-01, so narrowing can bring that month back by name.
 * East has null for 2024-02 in the option and no row at all for it.
 */
const CHART: BriefcasePayloadTile = {
  id: 'chart',
  title: 'Sales',
  visualType: 'bar',
  colSpan: 6,
  rowSpan: 1,
  dimensionColumn: 'Sold',
  dateBuckets: [{ field: 'Sold', dateBucket: 'iso_month' }],
  chartOption: {
    legend: { selected: { West: false } },
    xAxis: [{ type: 'category', data: ['2024-03', '2024-02', 'Other'] }],
    dataZoom: [{ startValue: 0, endValue: 39 }],
    series: [
      { name: 'East', itemStyle: { color: 'east' }, data: [9, null, 1] },
      { name: 'West', itemStyle: { color: 'west' }, data: [8, 5, 2] },
    ],
  },
  crossFilterRows: [
    mark('2024-03', 'East', 9),
    mark('2024-03', 'West', 8),
    mark('2024-02', 'West', 5),
    mark('2024-01', 'East', 1),
    mark('2024-01', 'West', 2),
  ],
}

const MARCH: Filter = { field: 'Sold', dateBucket: 'iso_month', value: '2024-03' }
const WEST: Filter = { field: 'Area', value: 'West' }

/**
 * Toggling in sequence means that a filter given twice cancels itself: MARCH, MARCH ends as an
 * empty map.
 */
const filtersOf = (...filters: Filter[]) => filters.reduce(toggleFilter, new Map<string, Filter>())

/**
 * narrowOption changes its argument in place, so CHART must be copied for each call. String as the
 * colour adapter leaves colours as they are.
 */
const narrowed = (tile: BriefcasePayloadTile, ...filters: Filter[]) => {
  const option = copyOption(tile.chartOption ?? {}, String)
  narrowOption(option, tile, filtersOf(...filters))
  return option
}

// In each case no filter is followed, so narrowRows gives undefined and the option is not touched.
// "constructor" would slip through if columns were looked up on the dimensions object itself,
// where inherited names are found too, instead of among its own keys.
test.each<[string, Partial<BriefcasePayloadTile>, Filter[]]>([
  ['a filter on another field', {}, [{ field: 'Product', value: 'Tea' }]],
  ['a field that every object seems to have', {}, [{ field: 'constructor', value: 'Tea' }]],
  ['dates grouped otherwise', {}, [{ field: 'Sold', dateBucket: 'year', value: '2024' }]],
  ['a filter that it does not follow', { crossFilterTarget: false }, [MARCH]],
  ['a second click', {}, [MARCH, MARCH]],
])('a chart stays as exported under %s', (_, parts, filters) => {
  // Compared with an unfiltered copy rather than with chartOption, because copying alone already
  // adds empty title and yAxis lists.
  expect(narrowed({ ...CHART, ...parts }, ...filters)).toEqual(narrowed(CHART))
})

// The categories follow the order of the rows, not of their dates. The zoom range 0 to 39 counted
// places on the old axis, so it is dropped and an empty zoom entry remains.
test('a narrowed chart keeps its order, finds its series by name and is zoomed out', () => {
  const { xAxis, series, dataZoom } = narrowed(CHART, WEST)
  expect(xAxis[0]?.data).toEqual(['2024-03', '2024-02', '2024-01'])
  expect(series).toEqual([{ name: 'West', itemStyle: { color: 'west' }, data: [8, 5, 2] }])
  expect(dataZoom).toEqual([{}])
  // Both filters together leave the one row of West in 2024-03. East has no row left and loses its
  // series.
  expect(narrowed(CHART, WEST, MARCH).series.map(({ data }) => data)).toEqual([[8]])
})

// MARCH leaves East and West, so the legend stays with West switched off. WEST leaves a single
// series, which drops the legend and with it the switch that would hide the only marks.
test('what is switched off in the legend shows when a filter leaves nothing else', () => {
  expect([narrowed(CHART, MARCH).legend, narrowed(CHART, WEST).legend]).toEqual([
    { selected: { West: false } },
    undefined,
  ])
})

test('a pie by a column named like a secret is narrowed by its categories, and its legend with it', () => {
  const data = [
    { name: 'ann', value: 3, itemStyle: { color: 'first' } },
    { name: 'bob', value: 2, itemStyle: { color: 'second' } },
  ]
  // The rows have empty dimensions, so a filter on "User" can only match through the category,
  // which stands in for the dimension column.
  const pie: BriefcasePayloadTile = {
    ...CHART,
    visualType: 'pie',
    dimensionColumn: 'User',
    chartOption: {
      legend: { data: ['ann', 'bob'], selected: { bob: false } },
      series: { padAngle: 1.5, data },
    },
    crossFilterRows: data.map(({ name, value }) => ({ dimensions: {}, category: name, value })),
  }
  const { series, legend } = narrowed(pie, filterOfMark(pie, { name: 'bob', seriesName: 'Logins' })!)
  expect(series).toEqual([{ padAngle: 0, data: [data[1]] }])
  expect(legend).toEqual({ data: ['bob'], selectedMode: false, selected: { bob: true } })
})

// Here "Other" is red, ann green and bob blue. The rows bring bob and ann, which keep blue and
// green, and cy, which has no exported slice. With "Other" gone, red is the one palette colour not
// taken, so cy gets it.
test('a slice that was in "Other" gets a colour that no other shown slice has', () => {
  const colors = ['red', 'green', 'blue']
  const slices = ['Other', 'ann', 'bob'].map((name, at) => ({ name, itemStyle: { color: colors[at] } }))
  const pie: BriefcasePayloadTile = {
    ...CHART,
    visualType: 'pie',
    chartOption: { color: colors, series: { data: slices } },
    crossFilterRows: ['bob', 'cy', 'ann'].map((name) => ({ ...mark('2024-03', name, 1), category: name })),
  }
  const [shown] = narrowed(pie, MARCH).series
  expect(shown?.data).toMatchObject(['blue', 'red', 'green'].map((color) => ({ itemStyle: { color } })))
})

// The slices are ann 3, bob 2 and cy 1. A sum can be added up again, 3 + 2 = 5, but averages of
// several slices can't be combined, so the middle goes blank. A single slice shows its own value
// in both cases.
test.each([
  ['a sum', true, [], '5'],
  ['a sum', true, ['ann'], '3'],
  ['an average', false, [], ''],
  ['an average', false, ['bob'], '2'],
])('the middle of a narrowed donut of %s is that of its slices (%#)', (_, isAdditive, names, text) => {
  const marks = ['ann', 'bob', 'cy'].map((name, index) => mark('2024-03', name, 3 - index))
  const whole = { value: 6, isAdditive, scale: fitNumberScale({ min: 0, max: 9 }) }
  const donut: BriefcasePayloadTile = {
    ...CHART,
    visualType: 'donut',
    dimensionColumn: 'Area',
    chartOption: { title: [{ id: 'undrawn' }, { text: '6', total: whole }], series: { data: [] } },
    crossFilterRows: marks.map((row) => ({ ...row, category: row.series })),
  }
  const filters = names.length > 0 ? names.map((value) => ({ field: 'Area', value })) : [MARCH]
  // Without names the rows are cut to the first two, so that the expected 5 differs from the 6
  // that was exported.
  const rows = names.length > 0 ? donut : { ...donut, crossFilterRows: donut.crossFilterRows?.slice(0, 2) }
  expect(narrowed(rows, ...filters).title).toEqual([
    { id: 'undrawn', show: false },
    { text, total: { ...whole, value: text === '' ? null : Number(text) } },
  ])
})

// The series that was clicked plays no part in the filter, only the label does. "Other" selects
// nothing while no row carries that category, but a real category of that name can be selected. A
// year filter is no selection of a chart grouped by month.
test('a click selects its label in the bucket of the chart, and the gathered rest nothing', () => {
  expect(filterOfMark(CHART, { name: '2024-03', seriesName: 'East' })).toEqual(MARCH)
  expect(filterOfMark(CHART, { name: 'Other', seriesName: 'East' })).toBeUndefined()
  const named = { ...CHART, crossFilterRows: [mark('Other', 'East', 1)] }
  expect(filterOfMark(named, { name: 'Other', seriesName: 'East' })).toEqual({ ...MARCH, value: 'Other' })
  expect(ownSelection(CHART, filtersOf({ ...MARCH, dateBucket: 'year' }))).toBeUndefined()
})

// The subtotal has no dimensionKey, which then defaults to the selected value and so passes.
// "AREA" matches the filter on "Area" because fields are compared without case. MARCH concerns no
// column of this pivot and must not empty it.
test('a narrowed pivot keeps its subtotals', () => {
  const row = { cells: [], numericCells: [], isSubtotal: false, depth: 0 }
  const rows = [
    { ...row, id: 'subtotal', isSubtotal: true },
    { ...row, id: 'east', dimensionKey: 'East' },
    { ...row, id: 'west', dimensionKey: 'West' },
  ]
  const kept = narrowPivotRows(
    { visualType: 'pivot_grid', dimensionColumn: 'AREA' },
    rows,
    filtersOf(WEST, MARCH),
  )
  expect(kept.map(({ id }) => id)).toEqual(['subtotal', 'west'])
})

// Unfollowed fields come in the order of the filters and in the filter's own spelling. The plain
// chart follows "AREA" through its "Area" dimension. The card and the tree have no rows and are of
// no type that narrows without them, so they follow nothing.
test.each<[string, Partial<BriefcasePayloadTile>, unfollowed: string[]]>([
  ['a chart', {}, ['Product']],
  ['a chart of other dates', { dateBuckets: [{ field: 'Sold', dateBucket: 'year' }] }, ['Sold', 'Product']],
  ['a card', { visualType: 'kpi', crossFilterRows: undefined }, ['Sold', 'AREA', 'Product']],
  ['a tree', { visualType: 'decomp', crossFilterRows: undefined }, ['Sold', 'AREA', 'Product']],
  ['a tile that may follow none', { crossFilterTarget: false }, ['Sold', 'AREA', 'Product']],
])('%s names the filters that leave it as it is', (_, parts, unfollowed) => {
  const filters = filtersOf(MARCH, { field: 'AREA', value: 'West' }, { field: 'Product', value: 'Tea' })
  expect(followFilters({ ...CHART, ...parts }, filters).unfollowed).toEqual(unfollowed)
})

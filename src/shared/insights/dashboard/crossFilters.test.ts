/*
 * Checks the life of a selection between tiles: how a click becomes a cross filter, how it
 * replaces or clears the former one, which tiles follow it, and how it is put into words. Two
 * fixed selections, one plain and one with an ancestor condition, serve most cases. The click
 * tests go through real chart data and real row filtering, so that labels, conditions and rows
 * have to agree with each other.
 */
import { expect, test } from 'vitest'
import type { RowValues } from '@/shared/data/cellValue'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { buildChartData } from '@/shared/insights/engine/chart/buildChartData'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { tileOf } from '@/shared/insights/testing/testTiles'
import {
  describeCrossFilter,
  describeIgnoredCrossFilters,
  findKnownCrossFilters,
  getTileEffectiveFilters,
  selectCategory,
  toggleSelection,
} from './crossFilters'

const withColumns = (...names: string[]) => ({
  dataset: { columns: names.map((name) => ({ name, dataType: 'text', nullable: true })) },
})

/**
 * Comes from the tile "map", so a tile with that id is the source of this selection and the others
 * are its followers.
 */
const west: CrossFilter = { sourceTileId: 'map', field: 'region', values: ['West'] }
const widget: CrossFilter = {
  sourceTileId: 'tree',
  field: 'product',
  values: ['Widget'],
  extraPredicates: [{ field: 'region', values: ['West'] }],
}

// The list starts as west, then widget. A replacement goes to the end, even where the former
// selection stood first. In the last case only the ancestors differ, which is enough to make it a
// new selection instead of a repeated one.
test.each([
  ['the same again clears it', west, [widget]],
  ['no values clear it', { ...west, field: '', values: [] }, [widget]],
  ['another replaces it, as the latest', { ...west, field: 'city' }, [widget, { ...west, field: 'city' }]],
  [
    'the same leaf on another path is another',
    { ...widget, extraPredicates: [] },
    [west, { ...widget, extraPredicates: [] }],
  ],
])("of a tile's selection: %s", (_, selection, expected) => {
  expect(toggleSelection([west, widget], selection)).toEqual(expected)
})

// Both selections hold a region condition, so "bars" gets West twice, once from each. The column
// is REGION while the field is region, so the match must ignore case. "map" does not follow its
// own selection and names region as ignored, although it follows the region of the other. A field
// that is ignored twice is named once.
test.each([
  ['each condition that it has a column for', tileOf('bars'), ['West', 'West'], 'Not filtered by product'],
  ['no condition of its own', tileOf('map'), ['West'], 'Not filtered by region, product'],
  ['nothing if it may not', tileOf('x', { crossFilterTarget: false }), [], 'Not filtered by region, product'],
])('a tile follows %s, and names the others', (_, tile, values, note) => {
  const entry = withColumns('REGION')
  const filters = getTileEffectiveFilters(tile, entry, [west, widget])
  expect(filters.flatMap((filter) => filter.values ?? [])).toEqual(values)
  expect(describeIgnoredCrossFilters(tile, entry, [west, widget])).toBe(note)
})

// The scorecard has the id of west's source, so west stays known to it even when it may not follow
// others.
test.each([
  [true, [west, widget]],
  [false, [west]],
])('a scorecard is told of the other selections only if it follows them: %s', (crossFilterTarget, known) => {
  const tile = tileOf(west.sourceTileId, { visualType: 'scorecard', crossFilterTarget })
  expect(findKnownCrossFilters(tile, [west, widget])).toEqual(known)
})

/**
 * Two rows of March 2024, between a March of another year and another month of the same year: a
 * filter that drops either level of the axis lets one row too many through.
 */
const rows = ['2023-03-02', '2024-03-05', '2024-03-09', '2024-04-01'].map((sold) => ({ sold }))

test.each(['month', 'iso_month'] as const)(
  'a click under Year › %s selects the rows of its bar',
  (dateBucket) => {
    const encoding: InsightEncoding = {
      xLevels: [
        { field: 'sold', dateBucket: 'year' },
        { field: 'sold', dateBucket },
      ],
      y: [],
    }
    const selection = selectCategory('bars', encoding, buildChartData(rows, encoding), '2024 › Mar')
    const filters = getTileEffectiveFilters(
      tileOf('other'),
      withColumns('sold'),
      selection ? [selection] : [],
    )
    expect(filterRows(rows, filters)).toEqual(rows.slice(1, 3))
  },
)

// Sorted downwards with one category kept, the added row "Other" comes before the dates and is a
// real value, so the gathered rest has to be called "All others". Without that row the rest itself
// is "Other" and selects nothing. The label alone therefore can't decide; its place at the end
// does.
test('a click selects an "Other" of the data, but not the gathered rest, nor a chart without an axis', () => {
  const encoding: InsightEncoding = {
    x: { field: 'sold' },
    y: [],
    sortBy: { target: 'x', direction: 'desc', topN: 1 },
  }
  const select = (...more: RowValues[]) => {
    const chartData = buildChartData([...rows, ...more], encoding)
    return chartData.categories.map((name) => [
      name,
      selectCategory('bars', encoding, chartData, name)?.values,
    ])
  }
  expect(select({ sold: 'Other' })).toEqual([
    ['Other', ['Other']],
    ['All others', undefined],
  ])
  expect(select().at(-1)).toEqual(['Other', undefined])
  expect(selectCategory('bars', { y: [] }, buildChartData(rows, { y: [] }), 'All')).toBeUndefined()
})

// Two days are still listed one by one; from three on, the first and last value and the count
// stand for the run.
test('a selection is described from its outermost level, and a run of days by its ends', () => {
  const days = (...values: string[]) =>
    describeCrossFilter({ ...west, field: 'on', dateBucket: 'iso_day', values })
  expect([describeCrossFilter(widget), days('1', '2'), days('1', '2', '3')]).toEqual([
    'region = West · product = Widget',
    'on = 1, 2',
    'on: 1 – 3 (3d)',
  ])
})

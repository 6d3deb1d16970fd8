/*
 * Checks the payloads that the report gets for its tiles, and the slicers derived from them. Most
 * tests run four small rows through `build` and compare the figures with sums that can be done by
 * hand. Several search the payload as JSON text instead, because what matters there is whether a
 * word or a date gets into the file at all. The last tests go through `listShownTiles`, to cover
 * the order, the height and the loading state of dashboard tiles.
 */
import { expect, test } from 'vitest'
import { getPaletteById } from '@/frontend/appearance/findPalette'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { listShownTiles } from '@/frontend/insights/exports/shownVisual'
import { createEmptyInsight } from '@/frontend/insights/store/emptyInsight'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { metricOf, tableOf } from '@/shared/insights/testing/testMetrics'
import { tileOf } from '@/shared/insights/testing/testTiles'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { extractBriefcaseSlicers } from './slicers'
import type { BriefcaseTileInput } from './tileInput'
import { buildBriefcaseTilePayload } from './tilePayload'

const theme = toChartTheme(getPaletteById(undefined).light, 'light')

/**
 * East adds up to 30 and West to 60, February to 10 and March to 80. The null tells apart the ways
 * to average: East is 30 / 2 = 15 if it is left out, but 10 if it counts as 0.
 */
const rows = [
  { Area: 'East', Sold: '2024-02-03', Buyer: 'Ann', Amount: 10 },
  { Area: 'East', Sold: '2024-02-09', Buyer: 'Bob', Amount: null },
  { Area: 'East', Sold: '2024-03-01', Buyer: 'Ann', Amount: 20 },
  { Area: 'West', Sold: '2024-03-02', Buyer: 'Bob', Amount: 60 },
]
const AREA = { field: 'Area' }
const MONTH = { field: 'Sold', dateBucket: 'iso_month' } as const
const y = [{ field: 'Amount' }]

/**
 * `parts` is spread last, so a test can replace the rows or any other default. `isUnread` isn't
 * set, so the rows count as loaded.
 */
const build = (
  visualType: InsightVisualType,
  encoding: InsightEncoding,
  parts: Partial<BriefcaseTileInput> = {},
) =>
  buildBriefcaseTilePayload(
    {
      frame: { id: 'tile', title: 'Tile', colSpan: 6, rowSpan: 1 },
      visualType,
      rows,
      encoding,
      filters: [],
      notes: [],
      legendChoice: undefined,
      ...parts,
    },
    { theme, isFilterable: true },
  )

// The order of the expected keys matters: `Object.entries` keeps it, and the lists are compared
// place by place. West before East therefore also checks the sorting. The shares of March are 20 /
// 80 = 25 and 60 / 80 = 75.
test.each<[string, InsightVisualType, InsightEncoding, Record<string, number>]>([
  [
    'an average leaves out what is missing',
    'pie',
    { x: AREA, y: [{ field: 'Amount', aggregation: 'AVG' }] },
    { West: 60, East: 15 },
  ],
  [
    'distinct values are counted',
    'bar',
    { x: AREA, y: [{ field: 'Buyer', aggregation: 'COUNT_DISTINCT' }] },
    { East: 2, West: 1 },
  ],
  [
    'shares stay shares',
    'stacked_bar',
    { x: MONTH, y, color: AREA, stackMode: 'percent' },
    { '2024-02 East': 100, '2024-03 East': 25, '2024-03 West': 75 },
  ],
  [
    'the cut to the first few is not made',
    'bar',
    { x: AREA, y, sortBy: { target: 'y', direction: 'desc', topN: 1 } },
    { West: 60, East: 30 },
  ],
  [
    'each level of a hierarchy is there',
    'bar',
    { xLevels: [AREA, { field: 'Buyer' }], y },
    { 'East Ann': 30, 'West Bob': 60 },
  ],
])('the rows to filter are the marks as drawn: %s', (_, visualType, encoding, expected) => {
  const tile = build(visualType, encoding)
  // Not every kind of tile has these rows. If they are missing, the empty list fails against the
  // expected marks.
  const marks = 'crossFilterRows' in tile ? tile.crossFilterRows : []
  // The dimensions come with the colour or the deeper level first, so they are reversed to read
  // "2024-02 East" or "East Ann".
  const labelled = marks?.map(({ dimensions, value }) => [
    Object.values(dimensions).reverse().join(' '),
    value,
  ])
  expect(labelled).toEqual(Object.entries(expected))
})

test('a chart of months gives away no day, and its slicer knows the bucket', () => {
  const tiles = [
    build('line', { x: MONTH, y }),
    build('bar', { x: MONTH, y }),
    build('pivot_grid', { x: AREA, y }),
  ]
  // The day stands in the first row of the data. Searching the whole text finds it in whatever
  // part of a payload it might turn up.
  expect(JSON.stringify(tiles)).not.toContain('2024-02-03')
  // Sold comes first because two tiles can be filtered by it, and Area by one.
  expect(extractBriefcaseSlicers(tiles)).toEqual([
    { ...MONTH, label: 'Sold', values: ['2024-02', '2024-03'] },
    { field: 'Area', label: 'Area', values: ['East', 'West'] },
  ])
})

test('no slicer offers a field that the window has filtered, however the tiles spell it', () => {
  const tiles = [build('line', { x: MONTH, y }), build('pivot_grid', { x: AREA, y })]
  const path = { sourceTileId: 'tree', field: 'Line', values: ['Desks'] }
  const area = { field: 'AREA', values: ['East'] }
  const fieldsUnder = (crossFilter: CrossFilter) =>
    extractBriefcaseSlicers(tiles, [crossFilter]).map(({ field }) => field)
  // No tile has the field Line, so both slicers stay. Each counts one tile, and the tie is settled
  // by name.
  expect(fieldsUnder(path)).toEqual(['Area', 'Sold'])
  // The condition sits in `extraPredicates` and is spelled AREA, yet it has to remove the slicer
  // for Area.
  expect(fieldsUnder({ ...path, extraPredicates: [area] })).toEqual(['Sold'])
})

test('a slicer offers an "Other" of the data, but not the gathered rest of a pie', () => {
  // Ten areas with amounts from 10 down to 1, "Other" being the largest.
  const areas = ['Other', ...'ABCDEFGHI'].map((Area, index) => ({ Area, Amount: 10 - index }))
  const pie = build('pie', { x: AREA, y }, { rows: areas })
  // Makes sure that the pie did gather a rest. Otherwise the next check would prove nothing about
  // it.
  expect(JSON.stringify(pie)).toContain('"name":"All others"')
  expect(extractBriefcaseSlicers([pie])).toMatchObject([{ values: [...'ABCDEFGHI', 'Other'] }])
})

test('a field with more values than a slicer can offer gets none', () => {
  // 150 names are more than the 100 that a slicer accepts. The field is dropped altogether, not
  // cut to its first 100.
  const many = Array.from({ length: 150 }, (_, index) => ({ Area: `Area ${index}`, Amount: 1 }))
  expect(extractBriefcaseSlicers([build('bar', { x: AREA, y }, { rows: many })])).toEqual([])
})

test('bubbles carry their sizes', () => {
  const tile = build('scatter', { x: y[0], y, size: y[0] })
  // The amounts 10, 20 and 60 give three sizes. The row without an amount gives no bubble.
  expect(JSON.stringify(tile).match(/(?<=\d\],"symbolSize":)\d+/g)).toEqual(['8', '21', '36'])
})

test("a line's labels keep clear of each other", () => {
  // The trip through JSON leaves what a file can hold, so a setting that can't be serialized would
  // be missed here.
  const { chartOption } = JSON.parse(JSON.stringify(build('line', { x: MONTH, y, showDataLabels: true })))
  expect(chartOption.series).toMatchObject([{ labelLayout: { hideOverlap: true }, data: [10, 80] }])
})

test('each measure has its figure, and is not compared with the next', () => {
  // The sum is 90 and the average 90 / 3 = 30, as the null isn't counted.
  const payload = build('kpi', { y: [...y, { field: 'Amount', aggregation: 'AVG' }] })
  expect(payload).toMatchObject({ kpis: [{ rawValue: 90 }, { rawValue: 30 }] })
  expect(JSON.stringify(payload)).not.toContain('delta')
})

test.each([true, false])('owners and notes are in the file only while they are shown: %s', (isShown) => {
  const scorecardConfig = normalizeScorecardConfig({
    mode: 'multi_metric',
    showOwners: isShown,
    showNotes: isShown,
    metrics: [metricOf('Revenue', tableOf('Sales'), { owner: 'Carla', note: 'Replace the manager' })],
  })
  const text = JSON.stringify(build('scorecard', { y }, { scorecardConfig }))
  // Revenue is expected in both runs, which shows that the scorecard was built and the other words
  // aren't absent for lack of any content.
  expect(['Revenue', 'Carla', 'manager'].map((word) => text.includes(word))).toEqual([true, isShown, isShown])
})

test('a map of points lists their values, not their latitudes', () => {
  // The value stands in the fourth column here. In a table without coordinates it would be the
  // second.
  const table = {
    headers: ['Location', 'Latitude', 'Longitude', 'Sales'],
    rows: [['Oslo', '59.9', '10.7', '$5']],
  }
  expect(build('geo_points', { y }, { map: { light: 'picture', dark: undefined, table } })).toMatchObject({
    geoStatic: { summaryRows: [{ region: 'Oslo', valueFormatted: '$5' }] },
  })
})

test('tiles flow into the places that they have on the dashboard', () => {
  // Both the list and the `order` values contradict the positions, so only sorting by row and
  // column gives the expected result. The tile "beside" reaches past row 9, where "below" begins,
  // and takes two rows.
  const tiles = [
    tileOf('below', { layout: { col: 0, row: 9, order: 0 } }),
    tileOf('beside', { layout: { col: 6, row: 0, heightPx: 640, order: 1 } }),
    tileOf('first', { layout: { col: 0, row: 0, order: 2 } }),
  ]
  const inputs = listShownTiles(tiles, createEmptyInsight())
  expect(inputs.map(({ frame }) => `${frame.id} ${frame.rowSpan}`)).toEqual([
    'first 1',
    'beside 2',
    'below 1',
  ])
})

test('a tile whose rows failed to load goes out without a figure, not as a count of 0', () => {
  const tile = tileOf('orders', {
    visualType: 'kpi',
    encoding: { y: [{ field: 'id', aggregation: 'COUNT' }] },
  })
  // The empty insight holds no datasets, so the tile counts as unread. A COUNT over no rows would
  // otherwise give a believable 0.
  const inputs = listShownTiles([tile], createEmptyInsight())
  const [payload] = inputs.map((input) => buildBriefcaseTilePayload(input, { theme, isFilterable: true }))
  expect(payload).toMatchObject({ visualType: 'kpi' })
  expect(payload).not.toHaveProperty('kpis')
})

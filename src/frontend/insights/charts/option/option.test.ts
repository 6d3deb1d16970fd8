/*
 * Checks charts mostly from the outside: rows and an encoding go through `buildChartContent` and
 * `buildChartOption`, and the expectations look at the option that results. Tooltips, marker
 * sizes, parent labels and animation delays are tested by calling their functions directly. Most
 * expectations use `toMatchObject`, which ignores fields that aren't named but still compares the
 * length of arrays, so the number of series, axes or titles is checked as well.
 */
import { expect, test } from 'vitest'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { buildChartOption } from '@/frontend/insights/charts/buildChartOption'
import { buildChartContent } from '@/frontend/insights/charts/chartContent'
import { applyLegendChoice } from '@/frontend/insights/charts/legendChoice'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { RowValues } from '@/shared/data/cellValue'
import { buildChartData } from '@/shared/insights/engine/chart/buildChartData'
import { buildScatterData } from '@/shared/insights/engine/chart/buildScatterData'
import { fitShownSlices } from '@/shared/insights/engine/chart/fitShownSlices'
import { placeParentLabels } from '@/shared/insights/engine/chart/levelLabels'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type { ChartVisualType } from '@/shared/insights/visualType'
import { buildAnimationOptionFields, type ChartAnimationConfig } from './buildAnimationOptionFields'
import { markerSize } from './buildScatterOption'
import { planCartesian } from './cartesian/cartesianPlan'
import { cartesianTooltip } from './cartesian/cartesianTooltip'
import { scatterTooltip } from './scatterTooltip'

const theme = toChartTheme(DEFAULT_PALETTE.light, 'light')
/**
 * Taken from the theme, so that the tests depend on the order of its colours and not on their
 * values.
 */
const [first, second, third] = theme.series

/**
 * Changes replace whole fields: a test that passes `x` or `y` has to give its complete definition.
 */
const encode = (encoding: Partial<InsightEncoding> = {}): InsightEncoding => ({
  x: { field: 'name' },
  y: [{ field: 'sold' }],
  ...encoding,
})

const build = (visualType: ChartVisualType, rows: RowValues[], changes?: Partial<InsightEncoding>) => {
  const encoding = encode(changes)
  const content = buildChartContent(visualType, rows, encoding)
  return buildChartOption({ ...content, encoding, theme, transparentBackground: true })
}

/**
 * Names follow the position, so a second call starts at n0 again. Joining two calls gives several
 * rows for the same category, which the average of the donut below relies on.
 */
const rowsOf = (...values: number[]) => values.map((sold, index) => ({ name: `n${index}`, sold }))
const count = (length: number) => rowsOf(...Array.from({ length }, (_, index) => index + 1))

/**
 * One kind looks like markup, to show that tooltips escape it. West has no row of that kind and
 * its only value is negative.
 */
const sales: RowValues[] = [
  { name: 'East', kind: '<b>', sold: 3 },
  { name: 'East', kind: 'Tea', sold: 1 },
  { name: 'West', kind: 'Tea', sold: -2 },
]
const byKind = { color: { field: 'kind' } }

/** The texts of a tooltip without their markup. */
const readTexts = (markup: string): string[] =>
  markup
    .split(/<[^>]*>/)
    .map((text) => text.trim())
    .filter(Boolean)

test.each<ChartVisualType>(['bar', 'donut', 'scatter'])('without rows a %s chart is empty', (visualType) => {
  expect(build(visualType, [])).toEqual({})
})

// Ten and eleven bars lie on both sides of the limit for level labels: the eleventh slants them by
// 28 degrees and takes 20 more pixels below. Horizontal bars keep theirs level at the same count.
test.each<[ChartVisualType, number, number, number, boolean]>([
  ['bar', 10, 32, 0, false],
  ['bar', 11, 52, 28, false],
  ['line', 25, 54, 28, true],
  ['horizontal_bar', 11, 32, 0, false],
])('a %s chart of %d categories has room for its labels', (visualType, length, bottom, rotate, isZoomed) => {
  const option = build(visualType, count(length))
  const axes = visualType === 'horizontal_bar' ? option.yAxis : option.xAxis
  expect(option.grid).toMatchObject({ bottom })
  expect(axes).toMatchObject([{ axisLabel: { rotate } }])
  // Looks for the key itself, as a field set to undefined would still count as present.
  expect('dataZoom' in option).toBe(isZoomed)
})

// The years run from 1960 to 2019, so the latest 40 of 60 bars start at index 20. Ranked by value
// they begin with 2019, no longer ascend in time, and start at 0 like plain names.
test('of many bars the first ones show, but over time the latest', () => {
  const years = Array.from({ length: 60 }, (_, index) => ({ name: `${1960 + index}`, sold: index }))
  const ranked = { sortBy: { target: 'y', direction: 'desc' } } as const
  const startOf = (rows: RowValues[], changes?: Partial<InsightEncoding>) =>
    [build('bar', rows, changes).dataZoom].flat()[0]?.startValue
  expect([startOf(count(60)), startOf(years), startOf(years, ranked)]).toEqual([0, 20, 0])
})

test('rows without a date never look like those of the last month', () => {
  // `Date.UTC` carries months past December into the next year, so these run from January 2024 to
  // August 2025.
  const months = Array.from({ length: 20 }, (_, index) => ({
    name: new Date(Date.UTC(2024, index, 1)).toISOString(),
    sold: 1,
  }))
  const x = { field: 'name', dateBucket: 'iso_month' } as const
  const named = { axisLabel: { showMaxLabel: true } }
  expect(build('bar', [...months, { name: null, sold: 9 }], { x }).xAxis).toMatchObject([named])
  // With a month as the last category the field is undefined, which leaves the choice to the
  // library.
  expect(build('bar', months, { x }).xAxis).not.toMatchObject([named])
})

// The encoding has no date bucket here, so the days must be recognised by their labels alone. The
// blank label is skipped in that check and doesn't turn the axis into one of plain names.
test('days of a query are written as days, also beside rows without one', () => {
  const rows = [{ name: '2024-03-05' }, { name: '2024-03-06' }, { name: null }]
  const formatter = expect.toSatisfy(
    (write: (day: string) => string) => write('2024-03-05') === 'Mar 5, 2024',
  )
  expect(build('line', rows, { x: { field: 'name' } }).xAxis).toMatchObject([{ axisLabel: { formatter } }])
})

// The first measure's format holds for the axis only while its sign suits every measure. Dollars
// beside a plain number, or percent beside dollars, fall back to a number without a sign.
test.each<[ValueFormat['style'], ValueFormat['style'], string]>([
  ['currency', 'currency', '$50'],
  ['currency', 'number', '50'],
  ['percent', 'currency', '50'],
])('an axis of a %s and a %s measure is labelled %s', (firstStyle, secondStyle, label) => {
  const y = [
    { field: 'sold', format: { style: firstStyle } },
    { field: 'kept', format: { style: secondStyle } },
  ]
  const { yAxis } = build('line', [{ name: 'East', sold: 80, kept: 40 }], { y })
  expect(yAxis).toMatchObject({
    axisLabel: { formatter: expect.toSatisfy((write: (value: number) => string) => write(50) === label) },
  })
})

test('every bar is round where its value ends, but in a stack only the last one', () => {
  // The positive value stays a bare number and takes the corners of the series. Only the negative
  // one becomes an object with corners of its own.
  expect(build('bar', rowsOf(1, -1)).series).toMatchObject([
    { itemStyle: { borderRadius: [4, 4, 0, 0] }, data: [1, { itemStyle: { borderRadius: [0, 0, 4, 4] } }] },
  ])
  expect(build('stacked_bar', sales, byKind).series).toMatchObject([
    { itemStyle: { borderRadius: 0 } },
    { itemStyle: { borderRadius: [4, 4, 0, 0] } },
  ])
})

// The configured colour replaces the second one, while n0 and n2 keep the theme's colours for
// their positions. In a stack the setting has no effect, so the data stay bare numbers.
test('bars have one colour, or that of their category, but never in a stack', () => {
  const colorConfig = { colorByCategory: true, seriesColors: { n1: '#ABCDEF' } }
  expect(build('bar', count(3), { colorConfig }).series).toMatchObject([
    { data: [first, '#ABCDEF', third].map((color) => ({ itemStyle: { color } })) },
  ])
  expect(build('stacked_bar', count(3), { colorConfig }).series).toMatchObject([
    { itemStyle: { color: first }, data: [1, 2, 3] },
  ])
})

test.each<ChartVisualType>(['bar', 'scatter'])(
  'a %s chart of 500 colours has one for the rest',
  (visualType) => {
    const rows = Array.from({ length: 500 }, (_, index) => ({ name: 1, sold: 1, kind: `k${index}` }))
    const content = buildChartContent(visualType, rows, encode(byKind))
    const series =
      content.visualType === 'scatter'
        ? content.scatterData.series.map(({ name, points }) => [name, points.length])
        : content.chartData.series.map(({ name, values }) => [name, values[0]])
    // 200 kinds keep a series of their own and the last one gathers the other 300. With one row of
    // value 1 per kind, both the sum of the bars and the number of points come to 300.
    expect(series).toHaveLength(201)
    expect(series).toContainEqual(['Other', 300])
  },
)

// Three children put the name at the middle index, and a single child carries it itself. "Other"
// has one level only, so its parent label is empty.
test('a parent is named once, under the middle of its children', () => {
  const tuples = [['2023', 'Q1'], ['2023', 'Q2'], ['2023', 'Q3'], ['2024', 'Q1'], ['Other']]
  expect(placeParentLabels(tuples)).toEqual(['', '2023', '', '2024', ''])
})

// East sold 3 and 1, so the shares are 75% and 25% of 4. Side by side there is no total, and in
// percent the total is still an amount.
test.each<[Partial<InsightEncoding>, string]>([
  [{}, 'East | &lt;b&gt; | 3 | Tea | 1'],
  [{ stackMode: 'stacked' }, 'East | &lt;b&gt; | 3 | Tea | 1 | Total | 4'],
  [{ stackMode: 'percent' }, 'East | &lt;b&gt; | 75.0% (3) | Tea | 25.0% (1) | Total | 4'],
])('bars with %j tell of their category', (changes, texts) => {
  const encoding = encode({ ...byKind, ...changes })
  const data = buildChartData(sales, encoding)
  const plan = planCartesian('bar', data, { encoding, theme, showLabels: false })
  const marks = data.series.map((_, seriesIndex) => ({ seriesIndex, dataIndex: 0 }))
  expect(readTexts(cartesianTooltip(plan)(marks)).join(' | ')).toBe(texts)
  expect(cartesianTooltip(plan)([])).toBe('')
})

test('of too many bars the tooltip names the largest', () => {
  // `index || null` leaves k0 without a value. Of 40 series 39 are listed and 23 named, which
  // leaves 16. The first text is the category, so the largest series comes second.
  const rows = Array.from({ length: 40 }, (_, index) => ({
    name: 'East',
    kind: `k${index}`,
    sold: index || null,
  }))
  const encoding = encode(byKind)
  const plan = planCartesian('bar', buildChartData(rows, encoding), { encoding, theme, showLabels: false })
  const marks = plan.data.series.map((_, seriesIndex) => ({ seriesIndex, dataIndex: 0 }))
  const texts = readTexts(cartesianTooltip(plan)(marks))
  expect([texts.slice(1, 3), texts.at(-1)]).toEqual([['k39', '39'], '16 more'])
})

// Slices run from the largest down and take their colours in that order. The zero and the loss are
// not drawn, and count neither towards the sum of 40 nor as slices.
test('a donut has a slice for each value above zero, and names their sum', () => {
  const donut = build('donut', rowsOf(10, 0, -5, 30), { showLegend: false })
  expect(donut.title).toMatchObject([{ text: '2 categories not drawn' }, { text: '40', top: '47%' }])
  expect(donut.series).toMatchObject({
    data: [
      { name: 'n3', value: 30, itemStyle: { color: first } },
      { name: 'n0', value: 10, itemStyle: { color: second } },
    ],
  })
})

// The average is taken over rows: (10 + 20 + 12) / 3 = 14, where averaging n0's 11 with n1's 20
// would give 15.5. The sums are 1 to 12 = 78, the top nine 4 to 12 = 72, and 1 to 8 = 36 without
// the losses.
test.each<[string, RowValues[], Partial<InsightEncoding>, string, string | null]>([
  [
    'an average',
    [...rowsOf(10, 20), ...rowsOf(12)],
    { y: [{ field: 'sold', aggregation: 'AVG' }] },
    '14',
    null,
  ],
  ['categories in "Other"', count(12), {}, '78', null],
  [
    'categories without "Other"',
    count(12),
    { sortBy: { target: 'y', direction: 'desc', topN: 9, groupOther: false } },
    '72',
    '3',
  ],
  [
    'losses in "Other"',
    [...count(8), ...rowsOf(-1, -2).map((row) => ({ ...row, name: `-${row.name}` }))],
    {},
    '36',
    '2',
  ],
])('the middle of a donut of %s', (_, rows, changes, whole, undrawn) => {
  // The note on undrawn categories keeps its place in the titles even when hidden, so the middle
  // text is the second entry in both cases.
  const text = undrawn === null ? { show: false } : { show: true, text: `${undrawn} categories not drawn` }
  expect(build('donut', rows, changes).title).toMatchObject([text, { text: whole }])
})

// The loss is never a slice, so its note stays. Sums can be taken again from what is left: 0.3 +
// 0.6 = 0.9. Averages of several slices can't be combined without their rows, so the text is empty
// until a single slice remains.
test.each([
  ['SUM', ['n0'], '0.9'],
  ['SUM', ['n0', 'n1', 'n2'], '0'],
  ['AVG', ['n0'], ''],
  ['AVG', ['n0', 'n1'], '0.6'],
] as const)('the middle of a donut by %s without %j is %j', (aggregation, off, text) => {
  const donut = build('donut', rowsOf(0.1, 0.3, 0.6, -0.4), { y: [{ field: 'sold', aggregation }] })
  const chosen = applyLegendChoice(donut, Object.fromEntries(off.map((name) => [name, false])))
  expect(fitShownSlices({ ...chosen }).title).toMatchObject([{ show: true }, { text }])
})

// Split by its own axis field, each category has a bar in one series only, and the gap of -100%
// lays the series over each other. Both fields have two values, so there are two series either
// way.
test.each([
  ['name', '-100%'],
  ['kind', undefined],
])('bars that are split by their %s have the gap %s', (field, barGap) => {
  expect(build('bar', sales, { color: { field } }).series).toMatchObject([{ barGap }, { barGap }])
})

/**
 * All points share one position and differ only in size. The note looks like markup, to test
 * escaping.
 */
const bubbles = (...sizes: (number | null)[]) =>
  buildScatterData(
    sizes.map((size) => ({ x: 1, y: 2, size, note: '<i>' })),
    { x: { field: 'x' }, y: [{ field: 'y' }], size: { field: 'size' }, tooltip: [{ field: 'note' }] },
  )

// Widths run from 8 to 36 and grow with the square root: 25 is a quarter of 100 but lies halfway,
// at 8 + 28 × 0.5 = 22. Equal sizes all get 14.
test.each([
  [
    [0, 25, 100],
    [8, 22, 36],
  ],
  [
    [5, 5],
    [14, 14],
  ],
])('points of the sizes %j are %j pixels wide', (sizes, widths) => {
  const data = bubbles(...sizes)
  expect(sizes.map((size) => markerSize(data, size))).toEqual(widths)
})

test('a point without a size is drawn as if it were 1, and says nothing of it', () => {
  const data = bubbles(7, null)
  const tooltip = scatterTooltip(data, { x: String, y: String, size: String }, '')
  const read = (dataIndex: number) => readTexts(tooltip({ dataIndex })).join(' ')
  expect([read(0), read(1)]).toEqual(['x 1 y 2 size 7 note &lt;i&gt;', 'x 1 y 2 note &lt;i&gt;'])
  const option = buildChartOption({ visualType: 'scatter', encoding: encode(), theme, scatterData: data })
  expect(option.series).toMatchObject([
    {
      data: [
        [1, 2, 7],
        [1, 2, 1],
      ],
    },
  ])
})

// Twenty steps of 24 ms would make 480, but the expected 340 holds only 240 beyond the delay of
// 100, so the stagger is capped. Without `enabled` only the plain delay remains, a negative one is
// dropped, and an export starts at once.
test.each<[ChartAnimationConfig, number | undefined]>([
  [{ enabled: true, delayMs: 100 }, 340],
  [{ delayMs: 50 }, 50],
  [{ delayMs: -50 }, undefined],
  [{ enabled: true, isExporting: true }, 0],
])('with %j the twentieth bar begins after %s ms', (config, expected) => {
  const { animationDelay } = buildAnimationOptionFields(config, { durationMs: 300, staggerStepMs: 24 })
  // The delay is a function of the bar's index when bars are staggered, and otherwise a plain
  // value.
  expect(typeof animationDelay === 'function' ? animationDelay(20) : animationDelay).toBe(expected)
})

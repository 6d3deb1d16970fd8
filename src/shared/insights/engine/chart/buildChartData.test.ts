/*
 * Builds charts from short texts or small tables of rows and compares their categories, series and
 * totals with the expected ones. `rowsOf` parses a text into rows and `draw` writes the first
 * series back in the same form, so that a case reads as rows in, chart out. The `sales` rows serve
 * the tests on colours, hierarchies and empty results, while `products` gives a pie more
 * categories than it shows.
 */
import { expect, test } from 'vitest'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { VisualType } from '@/shared/insights/visualType'
import { buildChartData } from './buildChartData'

/** Rows of a label and a value: "East 3, West 1". */
const rowsOf = (text: string) =>
  text.split(', ').map((pair) => {
    // The greedy first group runs up to the last space, so a label may contain spaces. A pair that
    // doesn't match gives an empty label with the value 0.
    const [, label = '', value = ''] = /^(.*) (\S+)$/.exec(pair) ?? []
    return { label: label === '-' ? null : label, value: Number(value) }
  })
/**
 * No aggregation is named, so the values of equal labels are added up.
 */
const byLabel: InsightEncoding = { x: { field: 'label' }, y: [{ field: 'value' }] }

/**
 * An `encoding` is laid over `byLabel` key by key: a case names only what differs, and a `y` of
 * its own replaces the usual one whole.
 */
const draw = (text: string, encoding: Partial<InsightEncoding> = {}, visualType?: VisualType) => {
  const { categories, series } = buildChartData(rowsOf(text), { ...byLabel, ...encoding }, [], visualType)
  return categories.map((category, index) => `${category} ${series[0]?.values[index]}`).join(', ')
}

test('without measures rows are counted, without a category all of them together', () => {
  // East occurs twice and the blank label once, hence 2 and 1 below; the values themselves play no
  // part in a count.
  const rows = rowsOf('East 1, - 2, East 3')
  const counted = buildChartData(rows, { x: { field: 'label' }, y: [] })
  expect(counted.categories).toEqual(['East', '(Blank)'])
  expect(counted.series).toEqual([
    { name: 'Count', field: 'label', aggregation: 'COUNT', values: [2, 1], overall: 3 },
  ])
  const all = buildChartData(rows, { y: [] })
  expect([all.categories, all.series[0]?.field, all.grandTotal]).toEqual([['All'], '__rows__', 3])
})

const byMonth = { x: { field: 'label', dateBucket: 'iso_month' } } as const
const desc = (target: 'x' | 'y') => ({ sortBy: { target, direction: 'desc' as const } })

// Labels are ordered by what they mean, so 8.9 comes before 12.8 and Jan before Mar, but a year
// among words leaves the order of the rows. Horizontal bars start with the largest, and West stays
// before North at 3 each because its row comes first. A line leaves out the row without a date,
// which a bar chart shows as (Blank).
test.each<[string, string, Partial<InsightEncoding>?, VisualType?]>([
  ['2023 1, 2021 2, 2022 3', '2021 2, 2022 3, 2023 1'],
  ['Mar 1, Jan 2, Feb 3', 'Jan 2, Feb 3, Mar 1'],
  ['12.8 1, 8.9 2, 9.4 3', '8.9 2, 9.4 3, 12.8 1'],
  ['Alpha 1, 2021 2, Beta 3', 'Alpha 1, 2021 2, Beta 3'],
  ['East 1, West 3, North 3, South 2', 'West 3, North 3, South 2, East 1', {}, 'horizontal_bar'],
  ['East 1, West 3, North 3', 'West 3, North 3, East 1', desc('y')],
  ['a 1, - 2, b 3', '(Blank) 2, b 3, a 1', desc('x')],
  ['Q2 1, Q1 2', 'Q1 2, Q2 1', { sortBy: { target: 'x', direction: 'asc' } }],
  ['2024-01-03 1, - 2, 2024-02-01 3', '2024-01 1, 2024-02 3', byMonth, 'line'],
  ['2024-01-03 1, - 2', '2024-01 1, (Blank) 2', byMonth],
])('%s come as %s', (rows, drawn, encoding, visualType) => {
  expect(draw(rows, encoding, visualType)).toBe(drawn)
})

/**
 * Pa is 1 and Pl is 12, which makes 78 in all: the top two take 23 and leave 55.
 */
const products = Array.from({ length: 12 }, (_, index) => `P${'abcdefghijkl'[index]} ${index + 1}`).join(', ')

// Without `topN`, a pie shows eight categories and gathers 4 + 3 + 2 + 1 = 10 in the rest. An
// average of the rest is taken over its ten rows, 55 / 10 = 5.5. Stacking to percent doesn't
// change the values of a pie.
test.each<[string, Partial<InsightEncoding>]>([
  ['Pl 12, Pk 11, Pj 10, Pi 9, Ph 8, Pg 7, Pf 6, Pe 5, Other 10', {}],
  ['Pl 12, Pk 11, Other 55', { stackMode: 'percent', sortBy: { target: 'y', direction: 'desc', topN: 2 } }],
  ['Pl 12, Pk 11, Other 55', { sortBy: { target: 'y', direction: 'desc', topN: 2 } }],
  ['Pl 12, Pk 11', { sortBy: { target: 'y', direction: 'desc', topN: 2, groupOther: false } }],
  [
    'Pl 12, Pk 11, Other 5.5',
    { y: [{ field: 'value', aggregation: 'AVG' }], sortBy: { target: 'y', direction: 'desc', topN: 2 } },
  ],
])('a pie of twelve products: %s', (drawn, encoding) => {
  expect(draw(products, encoding, 'pie')).toBe(drawn)
})

test('a category called Other keeps its own value and name beside the rest', () => {
  // The category named Other is the largest and stays, so the rest, 1 + 2 = 3, must take another
  // name.
  const top = { sortBy: { target: 'y', direction: 'desc', topN: 1 } } as const
  expect(draw('Other 9, a 1, b 2', top)).toBe('Other 9, All others 3')
})

const sales = [
  { region: 'East', product: 'Tea', day: '2024-03-05', sold: 3 },
  { region: 'East', product: 'Coffee', day: '2023-12-24', sold: 1 },
  { region: 'West', product: 'Tea', day: '2024-01-31', sold: -2 },
  { region: 'East', product: null, day: null, sold: 4 },
]

test('a colour splits the first measure, with nothing where a category lacks a colour', () => {
  const encoding: InsightEncoding = {
    x: { field: 'region' },
    color: { field: 'product' },
    y: [{ field: 'sold' }, { field: 'day' }],
  }
  const { series, categoryTotals, stackMode } = buildChartData(sales, encoding, [], 'stacked_bar')
  expect(series.map(({ name, colorGroup, values }) => [name, colorGroup, values])).toEqual([
    ['Coffee', 'Coffee', [1, null]],
    ['Tea', 'Tea', [3, -2]],
    ['(Blank)', '(Blank)', [4, null]],
  ])
  // East adds up to 1 + 3 + 4 = 8. The colours that West lacks count as 0, which leaves its -2.
  expect([categoryTotals, stackMode]).toEqual([[8, -2], 'stacked'])
  // A pie ignores the colour, so both measures come back as series.
  expect(buildChartData(sales, encoding, [], 'pie').series.map(({ name }) => name)).toEqual([
    'SUM(sold)',
    'SUM(day)',
  ])
})

test('with colours, categories are sorted by the value of all colours together', () => {
  const encoding: InsightEncoding = {
    x: { field: 'region' },
    color: { field: 'product' },
    y: [{ field: 'sold' }],
    sortBy: { target: 'y', direction: 'asc' },
  }
  // West stands at -2 and East at 8 over all products.
  expect(buildChartData(sales, encoding).categories).toEqual(['West', 'East'])
})

test('a week stands under the year that it belongs to, on the axis, in colours and in filters', () => {
  // By ISO weeks, 2025-12-29 already belongs to week 1 of 2026, and 2027-01-01 still to week 53 of
  // 2026.
  const days = ['2025-12-28', '2025-12-29', '2026-01-01', '2027-01-01', '2027-01-04'].map((day) => ({ day }))
  const year = { field: 'day', dateBucket: 'year' } as const
  const week = { field: 'day', dateBucket: 'week' } as const
  const weeks = { xLevels: [year, week], y: [] }
  const { categories, series } = buildChartData(days, weeks)
  expect(categories).toEqual(['2025 › Wk 52', '2026 › Wk 1', '2026 › Wk 53', '2027 › Wk 1'])
  expect(series[0]?.values).toEqual([1, 2, 1, 1])
  // Otherwise the December of 2026 would have days of 2025.
  const quarter = { field: 'day', dateBucket: 'quarter' } as const
  // With a quarter in between, the calendar year counts: 2025-12-29 is in week 1 but stays under
  // 2025.
  expect(buildChartData(days, { xLevels: [year, quarter, week], y: [] }).categories).toEqual([
    '2025 › QTR4 › Wk 1',
    '2025 › QTR4 › Wk 52',
    '2026 › QTR1 › Wk 1',
    '2027 › QTR1 › Wk 1',
    '2027 › QTR1 › Wk 53',
  ])
  const colored = buildChartData(days, { x: week, color: year, y: [] })
  expect(colored.series.map(({ name, values }) => [name, values])).toEqual([
    ['2025', [null, 1, null]],
    ['2026', [2, null, 1]],
    ['2027', [1, null, null]],
  ])
  // Spreading the item keeps its `dateBucket`, so the filter compares the bucket's label and not
  // the date.
  const select = (item: ShelfItem, value: string): InsightFilter => ({
    ...item,
    id: value,
    operator: 'in',
    values: [value],
    enabled: true,
  })
  // Only 2025-12-29 and 2026-01-01 match both; 2027-01-04 is in a week 1 too, but of 2027.
  const selected = buildChartData(days, { y: [] }, [select(year, '2026'), select(week, 'Wk 1')])
  expect(selected.filteredRowCount).toBe(2)
})

test('levels of a hierarchy are sorted one by one, blanks last in both directions', () => {
  const xLevels = [
    { field: 'day', dateBucket: 'year' },
    { field: 'day', dateBucket: 'iso_month' },
  ] as const
  // Hides the outer `draw` within this test and returns the whole result instead of a text.
  const draw = (encoding: Partial<InsightEncoding>) =>
    buildChartData(sales, { xLevels: [...xLevels], y: [], ...encoding })
  const up = draw({})
  expect(up.categories).toEqual(['2023 › Dec', '2024 › Jan', '2024 › Mar', '(Blank) › (Blank)'])
  expect(up.categoryTuples?.[1]).toEqual(['2024', 'Jan'])
  expect(draw(desc('x')).categories).toEqual(['2024 › Mar', '2024 › Jan', '2023 › Dec', '(Blank) › (Blank)'])
  // The rest has a single label even among two levels, so tuples can differ in length.
  expect(draw({ sortBy: { target: 'x', direction: 'asc', topN: 1 } }).categoryTuples).toEqual([
    ['2023', 'Dec'],
    ['Other'],
  ])
})

// Shares are taken of the sum of absolute amounts: -1 and 3 make 4, hence -25 and 75. Each is
// rounded by itself, so three thirds give 99.99. Zeros stay 0, and a text is no amount and stays
// null.
test.each([
  [
    [3, 1],
    [75, 25],
  ],
  [
    [1, 1, 1],
    [33.33, 33.33, 33.33],
  ],
  [
    [-1, 3],
    [-25, 75],
  ],
  [
    [0, 0],
    [0, 0],
  ],
  [
    ['x', 2],
    [null, 100],
  ],
])('%j stacked to percent', (amounts, shares) => {
  // One row with a measure for each amount and no category, so each series has exactly one value.
  const row = Object.fromEntries(amounts.map((amount, index) => [`m${index}`, amount]))
  const y = Object.keys(row).map((field) => ({ field }))
  const { series, grandTotal } = buildChartData([row], { y, stackMode: 'percent' })
  expect(series.map(({ values }) => values[0])).toEqual(shares)
  // A text comes back as null, which `?? 'x'` turns into the 'x' that the case began with.
  expect(series.map(({ rawValues }) => rawValues?.[0] ?? 'x')).toEqual(amounts)
  expect(grandTotal).toBe(amounts.reduce<number>((sum, amount) => sum + (Number(amount) || 0), 0))
})

test('when filters leave nothing, the measures stay as empty series', () => {
  const nothing: InsightFilter = { id: 'f', field: 'region', operator: 'eq', values: ['x'], enabled: true }
  expect(buildChartData(sales, { x: { field: 'region' }, y: [{ field: 'sold' }] }, [nothing])).toMatchObject({
    categories: [],
    series: [{ name: 'SUM(sold)', values: [] }],
    grandTotal: 0,
    rowCount: 4,
    filteredRowCount: 0,
    truncatedToTopN: false,
  })
})

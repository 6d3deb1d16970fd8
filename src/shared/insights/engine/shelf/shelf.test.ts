/*
 * Checks how items are put into a shelf and moved within it, and how hierarchy and shelf labels
 * are written. Shelves are spelled as strings with one letter for each field, so that an order
 * shows at a glance.
 */
import { expect, test } from 'vitest'
import { formatHierarchicalChildLabel } from './formatHierarchicalChildLabel'
import { formatShelfLabel } from './formatShelfLabel'
import { insertShelfItem, reorderShelfItem } from './shelfEdits'

const shelf = (fields: string) => [...fields].map((field) => ({ field }))
const fieldsOf = (list: { field: string }[]) => list.map(({ field }) => field).join('')

// A shelf holds four items by default: E in gap 4 pushes out A at the front, in gap 1 it pushes
// out D at the end. Gaps outside the list are clamped, 9 to the end and -1 to the start.
test.each([
  ['ABCD', 'E', 4, 'BCDE'],
  ['ABCD', 'E', 1, 'AEBC'],
  ['ABCD', 'B', 0, 'BACD'],
  ['AB', 'C', 9, 'ABC'],
  ['AB', 'C', -1, 'CAB'],
])('shelf %s with %s put into gap %i', (fields, field, gap, result) => {
  expect(fieldsOf(insertShelfItem(shelf(fields), { field }, gap))).toBe(result)
})

test('an item that moves keeps its own alias, and the same field in another bucket is another item', () => {
  const list = [{ field: 'A' }, { field: 'B', alias: 'Bee' }]
  expect(insertShelfItem(list, { field: 'B' }, 0)).toEqual([{ field: 'B', alias: 'Bee' }, { field: 'A' }])
  expect(insertShelfItem(list, { field: 'B', dateBucket: 'year' }, 0)).toHaveLength(3)
})

test('moving an item to where it is gives the very same list', () => {
  const list = shelf('ABC')
  // Gaps are counted before the item is taken out: A goes to gap 3, which is index 2 once A is
  // gone.
  expect(fieldsOf(reorderShelfItem(list, 0, 3))).toBe('BCA')
  expect(fieldsOf(reorderShelfItem(list, 2, 0))).toBe('CAB')
  for (const [from, gap] of [
    [0, 0],
    [0, 1],
    [5, 0],
    [-1, 2],
  ] as const) {
    // The gaps on both sides of an item leave it in place, and an index outside the list names no
    // item. Identity matters here, not just equal contents.
    expect(reorderShelfItem(list, from, gap)).toBe(list)
  }
})

// The nearest parent that fits wins: "2024-03" leaves "05" where "2024" would leave "03-05".
// "East" doesn't fit, so the search goes on to "2024".
test.each([
  [['2024'], '2024-03', 'Mar'],
  [['2024'], '2024-03-05', '03-05'],
  [['2024', 'East'], '2024-03', 'Mar'],
  [['Mar'], 'Mar 5', '5'],
  [['2024', '2024-03'], '2024-03-05', '05'],
  [['2024'], 'QTR1', 'QTR1'],
  [[], '2024-03', '2024-03'],
])('under %j, %s', (parents, child, label) => {
  expect(formatHierarchicalChildLabel(parents, child)).toBe(label)
})

test.each([
  [{ field: 'Revenue', alias: ' Turnover ' }, 'Turnover'],
  [{ field: 'Revenue', alias: ' ' }, 'SUM(Revenue)'],
  [{ field: 'Revenue', aggregation: 'AVG' as const }, 'AVG(Revenue)'],
  [{ field: 'Revenue', aggregation: 'NONE' as const }, 'Revenue'],
])('the label of %j', (item, label) => {
  expect(formatShelfLabel(item, 'SUM')).toBe(label)
})

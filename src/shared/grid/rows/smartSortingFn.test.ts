/*
 * Checks that sorting a whole column gives the order that `smartSortingFn` gives for two cells.
 * Short lists with written-out results go through `sortBy` in both directions, and a long
 * generated list is held against a plain sort. The last test calls `sortRowIndexes` directly for
 * several keys and ties.
 */
import { expect, test } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import { smartSortingFn } from './smartSortingFn'
import { sortRowIndexes } from './sortRowIndexes'

const sortBy = (values: CellValue[], desc = false) => {
  const rows = values.map((value) => ({ value }))
  return sortRowIndexes(rows, [...values.keys()], [{ id: 'value', desc }]).map((index) => values[index])
}

test.each<[CellValue[], CellValue[]]>([
  [
    [3, null, 1, '2'],
    [1, '2', 3, null],
  ],
  [
    ['item10', 'Item2', 'item 1', 'apple', '  '],
    ['  ', 'apple', 'item 1', 'Item2', 'item10'],
  ],
  [
    [true, null, false],
    [false, true, null],
  ],
  [
    [
      '9007199254740993',
      '9007199254740992',
      '-9007199254740993',
      1e300,
      '12345678901234567891',
      '5e3',
      '0x10',
    ],
    [
      '-9007199254740993',
      '0x10',
      '5e3',
      '9007199254740992',
      '9007199254740993',
      '12345678901234567891',
      1e300,
    ],
  ],
])('%j is sorted as %j', (values, sorted) => {
  expect(sortBy(values)).toEqual(sorted)
  // Reversing works only because no two values of a list tie: ties would keep their order in both
  // directions. Empty cells turn round too and come first.
  expect(sortBy(values, true)).toEqual(sorted.toReversed())
})

test('sorting many rows gives the order of comparing two cells', () => {
  const values: CellValue[] = Array.from({ length: 3000 }, (_, index) => {
    // Repeats after 1009 rows, so 3000 rows hold ties. Index 1 gives 856, and 856 % 6 is 4, so its
    // cell is `é856`.
    const some = (index * 7919) % 1009
    return [null, `Order ${some}`, `order ${some}`, some % 2 === 0, `é${some}`, { some }][some % 6] ?? null
  })
  const sorted = sortBy(values)
  expect(sorted).toEqual([...values].sort(smartSortingFn))
})

test('a further key decides between rows that tie, and full ties keep their order', () => {
  const rows = [
    { a: 'x', b: 1 },
    { a: 'X', b: 2 },
    { a: 'w', b: 3 },
    { a: 'x', b: 2 },
  ]
  const sorting = [
    { id: 'a', desc: false },
    { id: 'b', desc: true },
  ]
  expect(sortRowIndexes(rows, [0, 1, 2, 3], sorting)).toEqual([2, 1, 3, 0])
  // A full tie follows the given list, not the row numbers.
  expect(sortRowIndexes(rows, [3, 1], sorting)).toEqual([3, 1])
})

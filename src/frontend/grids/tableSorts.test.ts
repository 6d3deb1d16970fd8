/*
 * Pins down the click cycle of a column's sort and the equality of two sort lists, with sorts
 * written as short texts such as "a ASC, b DESC".
 */
import { expect, test } from 'vitest'
import type { TableSortSpec } from '@/shared/data/tableSort'
import { areTableSortsEqual, toggleTableSortSpec } from './tableSorts'

/**
 * An empty text gives an empty list, since `filter(Boolean)` drops the one empty piece that
 * `split` leaves.
 */
const sort = (text: string): TableSortSpec[] =>
  text
    .split(', ')
    .filter(Boolean)
    .map((key) => {
      const [column = '', direction] = key.split(' ')
      return { column, direction: direction === 'DESC' ? 'DESC' : 'ASC' }
    })

// Each row holds the sort before, the clicked column, the options and the sort after. With
// `preferDescFirst` the cycle starts at DESC, so 'id ASC' is already its second step and the next
// click clears it. A plain click on 'b' in 'a ASC, b ASC' starts afresh with 'b ASC' instead of
// turning it round.
test.each([
  ['', 'a', {}, 'a ASC'],
  ['a ASC', 'A', {}, 'a DESC'],
  ['a DESC', 'a', {}, ''],
  ['', 'id', { preferDescFirst: true }, 'id DESC'],
  ['id ASC', 'id', { preferDescFirst: true }, ''],
  ['a ASC, b ASC', 'b', {}, 'b ASC'],
  ['a ASC', 'b', { multi: true }, 'a ASC, b ASC'],
  ['a ASC, b ASC', 'A', { multi: true }, 'a DESC, b ASC'],
  ['a DESC, b ASC', 'a', { multi: true }, 'b ASC'],
])('"%s", then %s with %j: "%s"', (before, column, options, after) => {
  expect(toggleTableSortSpec(sort(before), column, options)).toEqual(sort(after))
})

test('sorts are equal by column, direction and order', () => {
  // A missing list counts as an empty one.
  expect(areTableSortsEqual(undefined, [])).toBe(true)
  expect(areTableSortsEqual(sort('a ASC, b DESC'), sort('A ASC, B DESC'))).toBe(true)
  // Order matters because the first key sorts before the second.
  expect(areTableSortsEqual(sort('a ASC, b DESC'), sort('b DESC, a ASC'))).toBe(false)
  expect(areTableSortsEqual(sort('a ASC'), sort('a DESC'))).toBe(false)
})

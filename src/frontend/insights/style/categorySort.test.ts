/*
 * Takes one sort setting through changes of order and of top count, each starting from an earlier
 * result.
 */
import { expect, test } from 'vitest'
import { readSortChoice, withSortChoice, withTopCount } from './categorySort'

test('a top count brings an order with it, and outlasts every other', () => {
  const top = withTopCount(undefined, 10)
  expect(top).toEqual({ target: 'y', direction: 'desc', topN: 10, groupOther: true })
  const byName = withSortChoice(top, 'x_asc')
  expect([readSortChoice(byName), byName?.topN]).toEqual(['x_asc', 10])
  expect(withSortChoice(byName, 'default')).toEqual(top)
  // Once the count is gone, the default choice has nothing to keep.
  expect(withSortChoice(withTopCount(byName, undefined), 'default')).toBeUndefined()
})

/*
 * Checks the playlist rules on plain ids and letters, without a store: what is ticked at first,
 * how long ticks hold and where a moved item lands.
 */
import { expect, test } from 'vitest'
import { keepTicks, preselectIds, reorderPlaylistItems } from './playlist'

// The ids keep the order of the last run, c before a, not that of the offer.
test.each([
  [['c', 'gone', 'a'], 'b', ['c', 'a']],
  [['gone'], 'b', ['b']],
  [[], 'unsaved', ['a']],
])('after a run of %j, with %s in front, %j is ticked', (lastIds, activeId, ticked) => {
  expect(preselectIds(['a', 'b', 'c'], lastIds, activeId)).toEqual(ticked)
})

test('ticks outlast a list that is read again, but not an item that comes or goes', () => {
  const ticks = { offeredIds: ['a', 'b'], ids: ['b'] }
  // The last list has the same length as the first, so comparing lengths alone would wrongly keep
  // the ticks.
  const offers = [['a', 'b'], ['b', 'a'], ['a'], ['a', 'c']]
  expect(offers.map((offeredIds) => keepTicks(ticks, offeredIds))).toEqual([
    ['b'],
    ['b'],
    undefined,
    undefined,
  ])
})

test.each([
  [0, 2, 'BCA'],
  [2, 0, 'CAB'],
  [0, -1, 'ABC'],
  [2, 3, 'ABC'],
])('an item moved from %i to %i gives %s', (from, to, order) => {
  expect(reorderPlaylistItems([...'ABC'], from, to).join('')).toBe(order)
})

/*
 * Checks how saved column widths are read from storage and how the store keeps its size and order.
 * Both rest on the sequence of the map's keys, which runs from the grid written longest ago to the
 * latest.
 */
import { expect, test } from 'vitest'
import {
  parseResultColumnWidthsStore,
  type ResultColumnWidthsStore,
  setSavedColumnWidths,
} from './resultColumnWidths'

test.each<[unknown]>([[null], [[]], ['text'], [{ entries: [] }], [{ order: ['a'] }]])(
  'a stored %j holds no widths',
  (stored) => {
    expect(parseResultColumnWidthsStore(stored).size).toBe(0)
  },
)

test('what is stored is read as far as it makes sense', () => {
  // `c` leads because `order` names it; its repeat and the unknown keys are passed over. `a` and
  // `d` follow from `entries`, while `b` has no numeric width and the empty key is refused.
  const store = parseResultColumnWidthsStore({
    entries: { a: { x: 10, y: 5000 }, b: { x: '100' }, c: { x: 100 }, d: { x: 70 }, '': { x: 100 } },
    order: ['c', 'missing', 'c', 5],
  })
  expect([...store]).toEqual([
    ['c', new Map([['x', 100]])],
    [
      'a',
      new Map([
        ['x', 64],
        ['y', 800],
      ]),
    ],
    ['d', new Map([['x', 70]])],
  ])
})

test('the grid written longest ago makes room for the 201st', () => {
  let store: ResultColumnWidthsStore = new Map()
  for (let index = 0; index < 200; index++)
    store = setSavedColumnWidths(store, `${index}`, new Map([['x', 90]]))
  // Writing a grid again moves it to the end and drops its old widths, so `1` is now the oldest
  // and gives way to `new`.
  store = setSavedColumnWidths(store, '0', new Map([['y', 90]]))
  expect([store.size, [...store.keys()].at(-1), store.get('0')?.has('x')]).toEqual([200, '0', false])
  store = setSavedColumnWidths(store, 'new', new Map([['x', 90]]))
  expect([store.size, store.has('0'), store.has('1')]).toEqual([200, true, false])
  // With no valid width the very same store comes back, hence `toBe`.
  expect(setSavedColumnWidths(store, 'new', new Map([['x', Number.NaN]]))).toBe(store)
})

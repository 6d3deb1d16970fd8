/*
 * Checks the pure functions behind a grid's view: the cycle of sort clicks, the reuse of a kept
 * view and the choice of visible columns.
 */
import { expect, test } from 'vitest'
import type { ColumnSort } from '@/shared/grid/gridQueryTransform'
import { emptyView, startingView, toggleSort, visibleColumnsOf } from './resultsView'

/**
 * Short form of sort keys: "-a b" is a descending, then b ascending. The empty text gives no keys,
 * since the empty piece is filtered out.
 */
const keysOf = (text: string): ColumnSort[] =>
  text
    .split(' ')
    .filter(Boolean)
    .map((key) => ({ id: key.replace('-', ''), desc: key.startsWith('-') }))

test.each([
  ['', 'a', false, 'a'],
  ['a', 'a', false, '-a'],
  ['-a', 'a', false, ''],
  ['a b', 'b', false, 'b'],
  ['a', 'A', false, 'A'],
  ['a', 'b', true, 'a b'],
  ['a b', 'a', true, '-a b'],
  ['-a b', 'a', true, 'b'],
])('sorted by "%s", a click on %s (with Shift: %s) sorts by "%s"', (before, column, multi, after) => {
  expect(toggleSort(keysOf(before), column, multi)).toEqual(keysOf(after))
})

test('a kept view returns to the same columns only', () => {
  const kept = { ...emptyView('id\u0001name'), globalFilter: 'ann' }
  // The very same object has to come back, not just an equal one.
  expect(startingView('id\u0001name', kept)).toBe(kept)
  expect(startingView('name\u0001id', kept)).toEqual(emptyView('name\u0001id'))
})

test('columns are hidden by their own entry, whatever they are called', () => {
  const columns = [{ name: 'constructor' }, { name: '__proto__' }, { name: 'id' }]
  // JSON.parse makes "__proto__" an entry of the object itself, where a literal would set the
  // prototype.
  const columnVisibility = JSON.parse('{"__proto__": false, "id": true}')
  expect(visibleColumnsOf(columns, { columnVisibility })).toEqual([{ name: 'constructor' }, { name: 'id' }])
})

import { expect, test } from 'vitest'
import type { RowValues } from '@/shared/data/cellValue'
import { shownRowIndexes } from './shownRowIndexes'

const rows: RowValues[] = JSON.parse(`[
  { "id": 1, "name": "Ada", "__proto__": "x" },
  { "id": 2, "name": "Bob", "constructor": null },
  { "id": 3, "name": "Adam", "constructor": "Ada" }
]`)

const shown = (changes: Partial<Parameters<typeof shownRowIndexes>[1]>) =>
  shownRowIndexes(rows, {
    sorting: [],
    columnFilters: [],
    globalFilter: '',
    visibleColumnNames: ['name'],
    ...changes,
  })

test('a column filter holds while its column is hidden, the search sees only visible columns', () => {
  expect(shown({})).toEqual([0, 1, 2])
  expect(shown({ columnFilters: [{ id: 'id', value: '>1' }], globalFilter: 'a' })).toEqual([2])
  expect(shown({ globalFilter: '3' })).toEqual([])
  expect(shown({ globalFilter: 'ada', sorting: [{ id: 'id', desc: true }] })).toEqual([2, 0])
})

test('columns may be called like the members of every object', () => {
  expect(shown({ columnFilters: [{ id: 'constructor', value: 'is:null' }] })).toEqual([0, 1])
  expect(shown({ columnFilters: [{ id: '__proto__', value: 'x' }] })).toEqual([0])
  expect(shown({ sorting: [{ id: 'constructor', desc: false }] })).toEqual([2, 0, 1])
})

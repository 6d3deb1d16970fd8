/*
 * Checks the types guessed from values: nulls are skipped, and a column with nothing else is TEXT.
 */
import { expect, test } from 'vitest'
import { inferColumnsFromRows } from './resultColumns'

test('columns are typed by their first value, wherever it stands', () => {
  const rows = [
    { id: 1, price: null, on: true, name: null, json: [1], never: null },
    { id: 2.5, price: 0.5, on: null, name: 'a', json: null, never: null },
  ]
  // `id` stays INTEGER despite the later 2.5, because only the first value counts.
  expect(inferColumnsFromRows(rows).map(({ name, dataType }) => `${name} ${dataType}`)).toEqual([
    'id INTEGER',
    'price REAL',
    'on BOOLEAN',
    'name VARCHAR',
    'json TEXT',
    'never TEXT',
  ])
  expect(inferColumnsFromRows([])).toEqual([])
})

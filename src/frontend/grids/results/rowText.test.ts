import { expect, test } from 'vitest'
import { rowAsJson, rowAsTsv } from './rowText'

const row = {
  name: 'Ann "Q" Lee',
  note: 'two\nlines',
  '2024': 7,
  '2023': null,
  tags: ['a', 'b\tc'],
  quote: '"x',
}

test('a copied row has one spreadsheet cell for each value', () => {
  expect(rowAsTsv(row, ['name', 'note', '2024', '2023', 'tags', 'quote'])).toBe(
    'Ann "Q" Lee\t"two\nlines"\t7\tNULL\t["a","b\\tc"]\t"""x"',
  )
})

test('a row copied as JSON keeps the order of its columns', () => {
  const text = rowAsJson(row, ['name', '2024', '2023', 'tags'])
  expect(text).toBe(
    '{\n  "name": "Ann \\"Q\\" Lee",\n  "2024": 7,\n  "2023": null,\n  "tags": [\n    "a",\n    "b\\tc"\n  ]\n}',
  )
  expect(JSON.parse(text)).toEqual({ name: row.name, '2024': 7, '2023': null, tags: row.tags })
})

/*
 * Pins down how values from database clients become plain JSON: alone, in a row object and in a
 * row read by position.
 */
import { expect, test } from 'vitest'
import { createRowReader, normalizeCellValue, normalizeRow } from './cellValues'

const cyclic: Record<string, unknown> = {}
// JSON.stringify throws on a cycle, which leads to the String() fallback.
cyclic.self = cyclic

test.each([
  [undefined, null],
  [2n ** 53n - 1n, 2 ** 53 - 1],
  [2n ** 53n, '9007199254740992'],
  [-(2n ** 63n), '-9223372036854775808'],
  [new Date(Date.UTC(2024, 0, 15)), '2024-01-15T00:00:00.000Z'],
  [new Date(Number.NaN), 'Invalid Date'],
  [Buffer.from('abc'), '<BLOB 3 bytes>'],
  [{ at: new Date(0), gone: undefined }, { at: '1970-01-01T00:00:00.000Z' }],
  [cyclic, '[object Object]'],
  [Number.NEGATIVE_INFINITY, '-Infinity'],
  [false, false],
  ['', ''],
])('the value %o arrives as %o', (value, expected) => {
  expect(normalizeCellValue(value)).toEqual(expected)
})

test('a row that is plain already is not copied', () => {
  const row = { id: 1, name: null }
  // This asks for the same object, not an equal one.
  expect(normalizeRow(row)).toBe(row)
})

test('columns may have the names of built-in properties', () => {
  const names = ['constructor', '__proto__', 'id']
  // The first row has one value for three names, so the rest become null; the second has four, and
  // the surplus is dropped.
  const [short, full] = [[1n], [1, 'text', 3, 'beyond the names']].map(createRowReader(names))
  expect(JSON.stringify(short)).toBe('{"constructor":1,"__proto__":null,"id":null}')
  expect(JSON.stringify(full)).toBe('{"constructor":1,"__proto__":"text","id":3}')
  expect(JSON.stringify(normalizeRow(JSON.parse('{"__proto__":[1],"constructor":2}')))).toBe(
    '{"__proto__":[1],"constructor":2}',
  )
})

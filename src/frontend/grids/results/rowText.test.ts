/*
 * Checks the text of a copied row as TSV and as JSON, and that numbers survive the way through the
 * clipboard in another locale.
 */
import { expect, test, vi } from 'vitest'
import { localForms } from '@/shared/localForms'
import { parseTsvClipboard } from '@/shared/worksheets/clipboard'
import { rowAsJson, rowAsTsv } from './rowText'

// With spy, the real localForms runs until a test gives it another result.
vi.mock(import('@/shared/localForms'), { spy: true })

const named = (...names: string[]) => names.map((name) => ({ name, dataType: '' }))

/**
 * An object lists the keys 2023 and 2024 first and in rising order, so the tests can tell column
 * order from key order.
 */
const row = {
  name: 'Ann "Q" Lee',
  note: 'two\nlines',
  '2024': 7,
  '2023': null,
  tags: ['a', 'b\tc'],
  quote: '"x',
}

test('a copied row has one spreadsheet cell for each value', () => {
  // The tab within tags is already escaped by JSON, so that cell needs no quotes. The line break
  // in note and the leading quote of "x do.
  expect(rowAsTsv(row, named('name', 'note', '2024', '2023', 'tags', 'quote'))).toBe(
    'Ann "Q" Lee\t"two\nlines"\t7\tNULL\t["a","b\\tc"]\t"""x"',
  )
})

test('a row copied as JSON keeps the order of its columns', () => {
  const text = rowAsJson(row, named('name', '2024', '2023', 'tags'))
  expect(text).toBe(
    '{\n  "name": "Ann \\"Q\\" Lee",\n  "2024": 7,\n  "2023": null,\n  "tags": [\n    "a",\n    "b\\tc"\n  ]\n}',
  )
  expect(JSON.parse(text)).toEqual({ name: row.name, '2024': 7, '2023': null, tags: row.tags })
})

test('a number that is copied from a grid into a worksheet stays the same', () => {
  const numbers = { price: 1.799, exact: '1.250', version: '1.10' }
  const columns = [...named('price'), { name: 'exact', dataType: 'numeric(10,3)' }, ...named('version')]
  expect(rowAsTsv(numbers, columns)).toBe('1.799\t1.250\t1.10')
  // Fetched before the mock is set, while the call still reaches the real function.
  const german = localForms('de')
  vi.mocked(localForms).mockReturnValue(german)
  const copied = rowAsTsv(numbers, columns)
  expect(copied).toBe('1,799\t1,250\t1.10')
  expect(parseTsvClipboard(copied)[0]).toMatchObject([
    { scalar: { value: 1.799 } },
    { scalar: { value: 1.25 } },
    {},
  ])
  // Keeps the German forms from reaching later tests.
  vi.mocked(localForms).mockReset()
})

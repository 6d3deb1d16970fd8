/*
 * Pins down how repeated and blank column names become unique, compared exactly or through a key.
 */
import { expect, test } from 'vitest'
import { disambiguateColumnNames } from './disambiguateColumnNames'

// In the second row the repeated a takes a_2 first, so the real a_2 after it becomes a_2_2. The
// last row holds names that a plain object would already know.
test.each([
  ['id id id', 'id id_2 id_3'],
  ['a a a_2', 'a a_2 a_2_2'],
  ['x x x_2 x', 'x x_2 x_2_2 x_3'],
  ['ID id', 'ID id'],
  ['constructor __proto__ __proto__', 'constructor __proto__ __proto___2'],
])('%s becomes %s', (raw, unique) => {
  expect(disambiguateColumnNames(raw.split(' '))).toEqual(unique.split(' '))
})

test('blank names are numbered by their place, around real columns of that name', () => {
  expect(disambiguateColumnNames(['', ' ', 'column_1'])).toEqual(['column_1', 'column_2', 'column_1_2'])
})

test('a source may count names as the same that differ in letter case', () => {
  expect(disambiguateColumnNames(['Total', 'total', 'TOTAL_2'], (name) => name.toLowerCase())).toEqual([
    'Total',
    'total_2',
    'TOTAL_2_2',
  ])
})

/*
 * Shows which table names come from file and sheet names: just the last extension goes, and a name
 * with nothing usable becomes `Table_1`.
 */
import { expect, test } from 'vitest'
import { sanitizeSqlIdentifier } from './sanitizeSqlIdentifier'

test.each([
  ['orders.csv', 'orders'],
  ['2024 Sales.xlsx', 'T_2024_Sales'],
  ['a.b.c', 'a_b'],
  [' Sheet 1 ', 'Sheet_1'],
  ['Q4.2024', 'Q4'],
  ['ends with a dot.', 'ends_with_a_dot'],
  ['(*)', 'Table_1'],
  ['Продажи', 'Table_1'],
])('%s gives the table %s', (name, table) => {
  expect(sanitizeSqlIdentifier(name)).toBe(table)
})

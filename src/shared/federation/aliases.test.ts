/*
 * Pins which alias a name gets, alone and beside aliases already taken.
 */
import { expect, test } from 'vitest'
import { buildUniqueAlias } from './aliases'

// In the last case the suffix replaces the end of the name: 62 letters and "_2" make 64.
test.each<[string, string[], string]>([
  ['Q4 Targets.xlsx', [], 'Q4_Targets'],
  ['sales.backup', [], 'sales_backup'],
  ['archive.tar.gz', [], 'archive_tar'],
  ['2024 sales', [], 's_2024_sales'],
  ['_régions__x"; --', [], 'r_gions_x'],
  ['___', [], 'source'],
  ['Orders', ['orders', 'ORDERS_2'], 'Orders_3'],
  ['a'.repeat(70), ['a'.repeat(64)], `${'a'.repeat(62)}_2`],
])('%s beside %j is called %s', (name, taken, expected) => {
  expect(
    buildUniqueAlias(
      name,
      taken.map((alias) => ({ alias })),
    ),
  ).toBe(expected)
})

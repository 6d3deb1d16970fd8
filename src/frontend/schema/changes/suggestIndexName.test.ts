/*
 * Pins down the names suggested for indexes: prefix, lower case, replaced characters, fallbacks
 * and length.
 */
import { expect, test } from 'vitest'
import { suggestIndexName } from './suggestIndexName'

// In the last case the full name would have 69 characters; the expected one has 62, with the
// column gone and no underscore left at the end.
test.each([
  ['Order Items', ['CustomerID', 'Created At'], true, 'uq_order_items_customerid_created_at'],
  ['Orders', [], false, 'idx_orders_col'],
  ['###', ['???'], false, 'idx_table_col'],
  ['Ünits', ['Qty'], false, 'idx_nits_qty'],
  ['t'.repeat(58), ['region'], false, `idx_${'t'.repeat(58)}`],
])('an index on %s %j (unique: %s) is called %s', (table, columns, isUnique, name) => {
  expect(suggestIndexName(table, columns, isUnique)).toBe(name)
})

import { expect, test } from 'vitest'
import { describeTestColumn } from '@/providers/testing/testColumn'
import { extractFailedColumnFromError } from './failedColumn'

test.each([
  [
    `Cannot insert the value NULL into column 'Name', table 'shop.dbo.Orders'; column does not allow nulls. INSERT fails.`,
    'Name',
  ],
  [
    `The INSERT statement conflicted with the FOREIGN KEY constraint "FK_c". The conflict occurred in database "shop", table "dbo.Customers", column 'Id'.`,
    'Id',
  ],
  ['null value in column "name" of relation "orders" violates not-null constraint', 'name'],
  [
    'duplicate key value violates unique constraint "orders_pkey"\nDetail: Key (category_id)=(99) already exists.',
    'category_id',
  ],
  ['Detail: Key ("CategoryId")=(99) already exists.', 'CategoryId'],
  ['Detail: Key (a, b)=(1, 2) already exists.', undefined],
  ["Column 'name' cannot be null", 'name'],
  ["Field 'name' doesn't have a default value", 'name'],
  ['Unknown column `colour` in the field list', 'colour'],
  ['NOT NULL constraint failed: Orders.Name', 'Name'],
  ['UNIQUE constraint failed: Order Items.a, Order Items.b', 'a'],
  ['ORA-01400: cannot insert NULL into ("SHOP"."ORDERS"."NAME")', 'NAME'],
  ['FOREIGN KEY constraint failed', undefined],
  ['', undefined],
])('%s', (text, column) => {
  expect(extractFailedColumnFromError(text)).toBe(column)
})

test('of a known table only its own columns count, in its own spelling', () => {
  const columns = [describeTestColumn('CustomerId')]
  const text = `conflict in column 'Id'\nDetail: Key (customerid)=(5) is not present in table "customers".`
  expect(extractFailedColumnFromError(text, columns)).toBe('CustomerId')
  expect(extractFailedColumnFromError("conflict in column 'Id'", columns)).toBeUndefined()
})

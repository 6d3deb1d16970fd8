import { expect, test } from 'vitest'
import { isPlainQuery } from './rowCounting'

test.each([
  'SELECT * FROM orders;',
  '-- all\nselect o.*, lower(name) FROM orders o JOIN "big one" b ON (b.id = o.id) WHERE o.id IN (1, 2)',
  'WITH recent AS (SELECT * FROM orders) SELECT * FROM recent',
])('%s can be stopped', (sql) => {
  expect(isPlainQuery(sql, 'postgres')).toBe(true)
})

test.each([
  'SELECT settle(id) FROM orders',
  'SELECT "count"(id) FROM orders',
  'SELECT * FROM orders; SELECT 1',
  'SELECT * INTO copy FROM orders',
  'SELECT * FROM orders FOR UPDATE',
  'WITH gone AS (DELETE FROM orders RETURNING *) SELECT * FROM gone',
  'INSERT INTO orders SELECT * FROM orders RETURNING *',
  'CALL settle_all()',
  '',
])('%s runs to its end', (sql) => {
  expect(isPlainQuery(sql, 'postgres')).toBe(false)
})

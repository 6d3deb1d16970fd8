/*
 * Compares the generated statements for tables and procedures with their exact text, line breaks
 * and semicolons included. Each case of the first test goes through two builders, so both must
 * write the object's name in the same way.
 */
import { expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { buildCountSql, buildDropTableSql, buildExecRoutineSql, buildSelectTopSql } from './objectSql'

test.each<[SqlDialect, string, string, string]>([
  ['tsql', 'dbo', 'Orders', 'dbo.Orders'],
  ['tsql', 'dbo', 'Order Details', 'dbo.[Order Details]'],
  ['postgres', 'public', 'orders', 'public.orders'],
  // Without quotes this would be the other table.
  ['postgres', 'public', 'Orders', 'public."Orders"'],
  ['oracle', 'HR', 'People', 'HR."People"'],
  ['mysql', 'shop', 'order', 'shop.`order`'],
  ['sqlite', 'main', 'Orders', 'Orders'],
  ['sqlite', '', 'x; DROP TABLE y', '"x; DROP TABLE y"'],
  ['duckdb', 'main', 'My "file"', '"My ""file"""'],
])('in %s the object %s, %s is written %s', (dialect, schema, name, written) => {
  // The name with a semicolon must come out as one quoted identifier; bare, it would end the
  // statement and begin another.
  const object = { schema, name }
  expect(buildDropTableSql(object, dialect)).toBe(
    `-- Protected by Destructive Query Guardrail\nDROP TABLE ${written};`,
  )
  expect(buildCountSql(object, dialect)).toBe(`SELECT COUNT(*) AS row_count\nFROM ${written};`)
})

test('the first rows are asked for in the words of the dialect', () => {
  // Capitals keep the name bare in Oracle, where lower-case letters would bring quotes, so these
  // cases differ only in how they limit rows.
  const orders = { schema: 'dbo', name: 'ORDERS' }
  expect(buildSelectTopSql(orders, 'tsql')).toBe('SELECT TOP 5000 *\nFROM dbo.ORDERS;')
  expect(buildSelectTopSql(orders, 'sqlite')).toBe('SELECT *\nFROM ORDERS\nLIMIT 5000;')
  expect(buildSelectTopSql({ schema: 'HR', name: 'ORDERS' }, 'oracle')).toBe(
    'SELECT *\nFROM HR.ORDERS\nFETCH FIRST 5000 ROWS ONLY;',
  )
})

// EXEC takes the bare name, while CALL needs parentheses even without arguments.
test('a procedure is called as its server wants it', () => {
  expect(buildExecRoutineSql({ schema: 'dbo', name: 'usp_Refresh' }, 'tsql')).toBe('EXEC dbo.usp_Refresh;')
  expect(buildExecRoutineSql({ schema: 'public', name: 'refresh' }, 'postgres')).toBe(
    'CALL public.refresh();',
  )
})

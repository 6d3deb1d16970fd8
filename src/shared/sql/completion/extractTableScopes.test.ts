/*
 * Checks which sources a statement draws from and which columns its common table expressions give.
 * SQL is tokenized, its common table expressions are read first, and the resulting map goes into
 * the scope reader, the order that production code must follow too. Results are flattened into
 * short strings so that a case fits on a line.
 */
import { expect, it } from 'vitest'
import { catalogOf } from '@/shared/sql/testing/testCompletion'
import { extractCtes } from './extractCtes'
import { extractTableScopes } from './extractTableScopes'
import { tokenizeSql } from './tokenizeSql'

/**
 * In the expected results a column marked with a star has the type int and the others text.
 */
const catalog = catalogOf([
  'a: id*',
  'b: id*',
  'c: id*',
  't: id* name',
  'sales.orders: id* total customer>t.id',
])

/** Each source as `alias=kind name(column type …)`. */
const readSources = (sql: string): string[] => {
  const tokens = tokenizeSql(sql)
  return extractTableScopes(tokens, catalog, extractCtes(tokens, catalog)).map(
    ({ alias, kind, tableName, columns }) =>
      `${alias ?? ''}=${kind} ${tableName}(${columns.map((column) => `${column.name} ${column.dataType}`)})`,
  )
}

// In x JOIN a, b the comma isn't followed, because lists continue after FROM alone, and x is
// unknown to the catalog. The schema in wrong.a doesn't exist, so the lookup falls back to the
// namesake. INTO b without INSERT isn't a source. A derived table without an alias adds nothing,
// not even its inner t. Names such as constructor must not hit inherited object properties.
it.each([
  ['SELECT * FROM t x JOIN T AS y ON 1=1', ['x=table t(id int,name text)', 'y=table t(id int,name text)']],
  ['SELECT * FROM a, b, c', ['=table a(id int)', '=table b(id int)', '=table c(id int)']],
  ['SELECT * FROM x JOIN a, b', ['=table a(id int)']],
  [
    'SELECT 1 FROM wrong.a, [sales].[orders]',
    ['=table a(id int)', '=table orders(id int,total text,customer text)'],
  ],
  ['UPDATE a SET id = (SELECT 1 FROM b)', ['=table a(id int)', '=table b(id int)']],
  ['INSERT INTO a (id) SELECT id INTO b FROM c', ['=table a(id int)', '=table c(id int)']],
  ['SELECT * FROM (SELECT id, name FROM t) q', ['q=subquery q(id int,name text)']],
  ['SELECT * FROM (SELECT id FROM t) WHERE 1=1', []],
  [
    'SELECT * FROM (SELECT 1 AS a, b = 2, 3, COUNT(*), x.* FROM a x) q',
    ['q=subquery q(a EXPR,b EXPR,id int)'],
  ],
  ['SELECT * FROM constructor, __proto__', []],
])('%s', (sql, expected) => {
  expect(readSources(sql)).toEqual(expected)
})

/** The columns of each common table expression. */
const readCtes = (sql: string): Record<string, string> =>
  Object.fromEntries(
    [...extractCtes(tokenizeSql(sql), catalog)].map(([name, columns]) => [
      name,
      columns.map((column) => `${column.name} ${column.dataType}`).join(),
    ]),
  )

// B can read a because a was stored before it. Of o.total and o.TOTAL the first stays. A keyword
// in place of the name ends the reading with an empty map.
it.each([
  ['WITH a (x, y) AS (SELECT 1, 2) SELECT 1', { a: 'x CTE,y CTE' }],
  ['WITH a AS (SELECT id FROM t), B AS (SELECT * FROM a) SELECT 1', { a: 'id int', b: 'id int' }],
  ['WITH RECURSIVE a AS NOT MATERIALIZED (SELECT DISTINCT TOP (5) name FROM t) SELECT 1', { a: 'name text' }],
  [
    'WITH a AS (SELECT COUNT(*) n, o.total AS amt, o.id oid, id, CAST(x AS int) AS y, o.total, o.TOTAL FROM sales.orders o) SELECT 1',
    { a: 'n EXPR,amt text,oid EXPR,id int,y EXPR,total text' },
  ],
  ['WITH x AS (SELECT a FROM t', { x: 'a EXPR' }],
  ['WITH x AS (', { x: '' }],
  ['WITH x', {}],
  ['WITH select AS (SELECT 1 AS a) SELECT 1', {}],
])('%s', (sql, expected) => {
  expect(readCtes(sql)).toEqual(expected)
})

// The schema in main.t bypasses the common table expression and goes to the catalog.
it('a common table expression hides a table of its name', () => {
  expect(readSources('WITH t AS (SELECT 1 AS n) SELECT * FROM t AS r, main.t')).toEqual([
    'r=cte t(n EXPR)',
    '=table t(id int,name text)',
  ])
})

/*
 * Checks which SQL text the federation guard lets through and which message a refused one gets.
 * Many cases differ by a single detail of DuckDB's quoting or comments.
 */
import { expect, test } from 'vitest'
import { validateFederationDuckDbSql } from './sqlGuard'

// Forbidden words pass inside texts, as quoted names and beside a dot. A comment after the last
// semicolon is no second statement.
test.each([
  "SELECT 'DROP TABLE t'",
  'SELECT 1 AS "update", "a;b", global_total FROM t',
  'SELECT 1; -- done',
  'SELECT $x$;$x$',
  'show tables',
  'SUMMARIZE orders',
  'VALUES (1)',
  'SELECT orders.import, "o" . load, o."call" FROM orders o GROUP BY o.import',
  'SELECT use.Name FROM "UserSessionEvents" AS "use"',
])('%s may run', (sql) => {
  expect(validateFederationDuckDbSql(sql)).toEqual({ ok: true })
})

// The batch cases turn on where a comment or a text ends: a carriage return closes a line comment,
// and the dollar signs in a$b$ belong to a name, so the DROP behind them counts.
test.each([
  [';;', 'SQL query is empty.'],
  ['/* a /* b */ */', 'SQL query contains only comments.'],
  ['SELECT 1; SELECT 2', 'Multi-statement'],
  [String.raw`SELECT E'\''; DROP TABLE t; --'`, 'Multi-statement'],
  ['SELECT 1 --x\r; DROP TABLE t', 'Multi-statement'],
  ['SELECT 1 AS a$b$; DROP TABLE t; SELECT 1 AS c$b$', 'Multi-statement'],
  ['SELECT 1 AS `"`; DROP TABLE t; --"', 'Multi-statement'],
  ['pragma version', 'PRAGMA statements are not permitted'],
  ['(SELECT 1)', 'UNKNOWN statements are not permitted'],
  ["select * from 'data.csv'", 'Direct file path queries are disabled'],
  ['WITH c AS (SELECT 1) delete FROM t', 'Keyword DELETE is not permitted'],
  ['SELECT * INTO t2 FROM t', 'Keyword INTO is not permitted'],
  ['SELECT 1.INTO t2', 'Keyword INTO is not permitted'],
  ["SELECT * FROM main.read_text('x')", 'function "read_text" is blocked'],
  [`SELECT * FROM "Read_Csv" /* */ ('x')`, 'function "Read_Csv" is blocked'],
])('%j is refused', (sql, text) => {
  expect(validateFederationDuckDbSql(sql)).toEqual({ ok: false, error: expect.stringContaining(text) })
})

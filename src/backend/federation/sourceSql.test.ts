/*
 * Checks how a row budget of 51 gets into a source query. The first table holds queries that are
 * rewritten, the second those that must come back unchanged.
 */
import { expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { wrapSourceSqlWithRowBudget } from './sourceSql'

// A limit of 1000 is lowered in its place; a query without one gets TOP or is wrapped. The
// semicolon inside the quoted text stays, while those at the end go along with their comments.
test.each<[SqlDialect, string, string]>([
  ['tsql', 'SELECT DISTINCT a FROM t;', 'SELECT DISTINCT TOP (51) a FROM t'],
  [
    'tsql',
    'WITH c AS (SELECT TOP 3 a FROM t) SELECT a FROM c',
    'WITH c AS (SELECT TOP 3 a FROM t) SELECT TOP (51) a FROM c',
  ],
  ['tsql', 'SELECT TOP 1000 * FROM t', 'SELECT TOP 51 * FROM t'],
  [
    'tsql',
    'SELECT 1 a UNION SELECT 2',
    'SELECT TOP (51) * FROM (\nSELECT 1 a UNION SELECT 2\n) AS [_all_fed_src]',
  ],
  ['postgres', 'SELECT * FROM t LIMIT 1000;', 'SELECT * FROM t LIMIT 51'],
  [
    'postgres',
    "SELECT ';' FROM t; -- note\n ; /* ; */",
    `SELECT * FROM (\nSELECT ';' FROM t\n) AS "_all_fed_src" LIMIT 51`,
  ],
  ['mysql', 'SELECT * FROM t; # note', 'SELECT * FROM (\nSELECT * FROM t\n) AS `_all_fed_src` LIMIT 51'],
  ['oracle', 'SELECT * FROM t', 'SELECT * FROM (\nSELECT * FROM t\n) FETCH NEXT 51 ROWS ONLY'],
])('%s: %j is capped', (dialect, sql, expected) => {
  expect(wrapSourceSqlWithRowBudget(sql, dialect, 51)).toBe(expected)
})

// LIMIT 10 is already below 51. The T-SQL queries have a TOP that is no plain row count, an
// OFFSET, or a set operation that can't be wrapped.
test.each<[SqlDialect, string]>([
  ['sqlite', 'SELECT * FROM t LIMIT 10'],
  ['tsql', 'SELECT TOP 10 PERCENT * FROM t'],
  ['tsql', 'SELECT TOP (100) WITH TIES * FROM t ORDER BY a'],
  ['tsql', 'SELECT * FROM t ORDER BY a OFFSET 5 ROWS'],
  ['tsql', 'SELECT a FROM t UNION SELECT b FROM u ORDER BY a'],
  ['tsql', 'WITH c AS (SELECT 1 a) SELECT a FROM c UNION SELECT 2'],
])('%s: %s goes as it is', (dialect, sql) => {
  expect(wrapSourceSqlWithRowBudget(sql, dialect, 51)).toBe(sql)
})

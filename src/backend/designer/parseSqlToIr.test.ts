/*
 * Checks the parser from three sides: the exact graph for one rich statement, the SQL that the
 * emitter writes back from a parsed graph, and the reason given when a statement can't be drawn.
 * The cases run the real reader and emitter without mocks, so a change in either can show up here.
 * Smaller tests cover derived tables and text that holds nothing but comments.
 */
import { expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { emitSqlFromIr } from '@/shared/designer/emit/emitSqlFromIr'
import { parseSqlToIr } from './parseSqlToIr'
import { PAUSE_REASONS, type PauseReason } from './pause'

test('a statement becomes cards, joins and rows', () => {
  // The ON clause names the joined table first, yet the graph's join runs from c to o. The comment
  // and both semicolons must go before the clauses are read.
  const ir = parseSqlToIr(
    `SELECT c.CompanyName, -- who
       COUNT(DISTINCT o.OrderID) AS OrderCount, ROUND(SUM(o.Freight * 2), 2) AS Total
     FROM Customers c LEFT OUTER JOIN Orders o ON o.CustomerID = c.ID AND o.Freight > 0
     WHERE o.Status = 'Fulfilled' AND (c.Region = 'N' OR c.Region IS NULL)
     GROUP BY c.CompanyName, c.Region HAVING COUNT(*) > 1 ORDER BY Total DESC LIMIT 10;;`,
    'sqlite',
  )
  // Card ids combine the FROM index and the alias, and rows refer to their card by both id and
  // alias.
  const [c, o] = [
    { tableId: 'tbl_0_c', tableAlias: 'c' },
    { tableId: 'tbl_1_o', tableAlias: 'o' },
  ]
  // A strict comparison also fails on keys that are present but undefined, so `distinct` must be
  // absent here. The second card's x is 40 + 280 * 1 = 320. Region is grouped but not selected and
  // so becomes a hidden row, while the OR condition stays whole as an extra clause.
  expect(ir).toStrictEqual({
    dialect: 'sqlite',
    tables: [
      {
        id: c.tableId,
        schema: '',
        name: 'Customers',
        alias: 'c',
        position: { x: 40, y: 20 },
        selectedColumns: ['CompanyName'],
      },
      {
        id: o.tableId,
        schema: '',
        name: 'Orders',
        alias: 'o',
        position: { x: 320, y: 20 },
        selectedColumns: [],
      },
    ],
    joins: [
      {
        id: 'join_1',
        sourceTableId: c.tableId,
        sourceColumn: 'ID',
        targetTableId: o.tableId,
        targetColumn: 'CustomerID',
        joinType: 'LEFT',
        extraOnConditions: ['"o"."Freight" > 0'],
      },
    ],
    columns: [
      { id: 'col_0', ...c, expression: 'CompanyName', aggregate: 'GROUP_BY', show: true },
      {
        id: 'col_1',
        ...o,
        expression: 'OrderID',
        alias: 'OrderCount',
        aggregate: 'COUNT_DISTINCT',
        show: true,
      },
      {
        id: 'col_2',
        expression: 'ROUND(SUM("o"."Freight" * 2), 2)',
        alias: 'Total',
        aggregate: 'NONE',
        show: true,
        sort: 'DESC',
        sortOrder: 0,
      },
      { id: 'groupby_1', ...c, expression: 'Region', aggregate: 'GROUP_BY', show: false },
      {
        id: 'where_0',
        ...o,
        expression: 'Status',
        aggregate: 'WHERE',
        criteria: "= 'Fulfilled'",
        show: false,
      },
    ],
    limit: 10,
    extraWhereClauses: [`("c"."Region" = 'N' OR "c"."Region" IS NULL)`],
    havingClauses: ['COUNT(*) > 1'],
    visualSync: 'active',
  })
})

test('a derived table shows what it yields', () => {
  // `t.ID` repeats `id`, while `1 + 1` and `*` have no name to show. `place` is found through its
  // AS although the window function isn't read as a whole, and `n` is an alias without AS.
  const inner =
    'SELECT id, t.ID, rank() OVER (ORDER BY id) AS place, 1 + 1, *, total n FROM t WHERE a IN (1, 2)'
  // The plain table `u` is needed, because a FROM with nothing but derived tables pauses. It takes
  // index 0, so the unnamed subquery becomes `sub_1`.
  const { tables } = parseSqlToIr(`SELECT * FROM u, (${inner}), (SELECT 1 x FROM t, u) both_`, 'sqlite')
  // The second subquery reads from two tables, so its card is named after its alias instead of a
  // table.
  expect(tables.slice(1)).toMatchObject([
    { name: 't (Subquery)', alias: 'sub_1', subquerySql: inner, derivedColumns: ['id', 'place', 'n'] },
    { name: 'both_ (Subquery)', derivedColumns: ['x'] },
  ])
})

test('comments alone are an empty graph', () => {
  // The block comment is never closed and must still count as a comment. Nothing remains to draw,
  // which is an active graph and not a paused one.
  expect(parseSqlToIr('-- soon\n/* SELECT 1', 'tsql')).toMatchObject({ tables: [], visualSync: 'active' })
})

// Each row holds a dialect, the typed SQL and the SQL written back. The rows cover what quoting
// could spoil: Oracle's upper-case folding, a bare `sysdate`, the date part `day`, an escaped `]]`
// and brackets pasted into Postgres.
test.each<[SqlDialect, string, string]>([
  [
    'oracle',
    'select ename, sysdate from emp e fetch first 5 rows only',
    'SELECT "E"."ENAME", SYSDATE FROM "EMP" "E" FETCH FIRST 5 ROWS ONLY;',
  ],
  [
    'oracle',
    `SELECT "a" FROM t WHERE d > DATE '2026-01-01' AND n = q'[it's]'`,
    `SELECT "T"."a" FROM "T" WHERE "T"."D" > DATE '2026-01-01' AND "T"."N" = q'[it's]';`,
  ],
  [
    'tsql',
    `SELECT TOP (3) Total = SUM(x), [a]]b] FROM dbo.[Order Details] d WHERE "n" = N'Ł' GROUP BY [a]]b]`,
    `SELECT TOP 3 SUM([d].[x]) AS [Total], [a]]b] FROM [dbo].[Order Details] AS [d] WHERE [d].[n] = N'Ł' GROUP BY [a]]b];`,
  ],
  [
    'tsql',
    'SELECT CONVERT(VARCHAR(MAX), a), DATEADD(day, -1, b),\nSettlementDays FROM t WHERE a = @a',
    'SELECT CONVERT(VARCHAR(MAX), [a]), DATEADD(day, -1, [b]), [t].[SettlementDays] FROM [t] WHERE [t].[a] = @a;',
  ],
  [
    'postgres',
    'SELECT [Unit Price] FROM [Order Details] d',
    'SELECT "d"."Unit Price" FROM "Order Details" AS "d";',
  ],
  [
    'sqlite',
    'SELECT COUNT(*) FROM t ORDER BY count(*) DESC',
    'SELECT COUNT(*) FROM "t" ORDER BY COUNT(*) DESC;',
  ],
])('%s: %s', (dialect, sql, written) => {
  // Runs of whitespace become one space, so the emitter's line breaks don't matter here.
  expect(emitSqlFromIr(parseSqlToIr(sql, dialect)).replace(/\s+/g, ' ')).toBe(written)
})

// The dialect falls back to `tsql`, so just the rows with syntax of another server name one. The
// `windowClause` statement also contains an OVER behind a call, which pins the order of those two
// checks.
test.each<[PauseReason, string, SqlDialect?]>([
  ['batches', 'SELECT 1\n go 2\nSELECT 2'],
  ['procedural', 'SELECT 1\nSET @a = 1'],
  ['apply', 'SELECT * FROM t OUTER APPLY f(t.a)'],
  ['pivot', 'SELECT * FROM t PIVOT(SUM(a) FOR b IN (c)) p'],
  ['syntax', 'SELECT a, FROM t'],
  ['syntax', 'SELECT a FROM t WHERE (a = 1'],
  ['syntax', 'SELEC a FROM t'],
  ['statements', 'SELECT a FROM t; SELECT b FROM t'],
  ['notSelect', 'DELETE FROM t'],
  ['with', 'WITH u AS (SELECT 1) SELECT * FROM u'],
  ['setOperation', '(SELECT a FROM t) UNION (SELECT a FROM u)'],
  ['windowClause', 'SELECT SUM(a) OVER w FROM t WINDOW w AS ()'],
  ['windowFunction', 'SELECT a FROM t ORDER BY rank() OVER ()'],
  ['subquery', 'SELECT a FROM t WHERE a IN (SELECT a FROM u)'],
  ['noFrom', 'SELECT 1'],
  ['onlyDerived', 'SELECT * FROM (SELECT a FROM t) s'],
  ['complex', 'SELECT TOP 5 PERCENT a FROM t'],
  ['complex', 'SELECT TOP 5 WITH TIES a FROM t ORDER BY a'],
  ['complex', 'SELECT a FROM shop.dbo.t'],
  ['complex', 'SELECT a INTO #copy FROM t'],
  ['complex', 'SELECT a FROM t WITH (NOLOCK)'],
  ['complex', 'SELECT * FROM a.t, b.t'],
  ['complex', 'SELECT * FROM t, u WHERE t.a = u.a(+)', 'oracle'],
  ['complex', 'SELECT a FROM t /*!50000 WHERE a = 1 */', 'mysql'],
])('pauses for %s: %s', (reason, sql, dialect = 'tsql') => {
  // A paused graph must hold no half-drawn tables, joins or columns, only the message for its
  // reason.
  expect(parseSqlToIr(sql, dialect)).toStrictEqual({
    dialect,
    tables: [],
    joins: [],
    columns: [],
    visualSync: 'paused',
    syncPausedReason: PAUSE_REASONS[reason],
  })
})

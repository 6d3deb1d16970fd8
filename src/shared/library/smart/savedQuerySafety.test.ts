/*
 * Pins down which badge a query gets: destructive, caution, or none if it only reads or touches
 * temporary tables. The cases run as T-SQL unless a dialect is given.
 */
import { expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { classifySavedQuerySafety } from './savedQuerySafety'

const badgeOf = (sql: string, dialect: SqlDialect = 'tsql') => classifySavedQuerySafety(sql, dialect).badge

// A condition true for each row counts as none, such as "1 = 1" or "Id = 5 OR 1=1". A WHERE in a
// subquery, in the next statement or in a quoted name does not help either.
test.each([
  'DELETE FROM Orders',
  'DELETE FROM Orders WHERE (1 = 1)',
  "delete from Orders where 'a' = 'A'",
  'DELETE FROM Orders WHERE Id = 5 OR 1=1',
  'BEGIN TRY DELETE FROM Orders WHERE 1=1 END TRY',
  'UPDATE dbo.Orders SET Qty = 0',
  'UPDATE [Order Details] SET Qty = 0',
  'UPDATE Orders AS o SET Qty = 0',
  "UPDATE Orders SET [where] = 'where'",
  'UPDATE Orders SET Qty = (SELECT 1 FROM Items WHERE Id = 1)',
  'WITH x AS (SELECT 1) DELETE FROM Orders',
  'WITH gone AS (DELETE FROM Orders RETURNING *) SELECT * FROM gone',
  'SELECT 1\nDELETE FROM Orders\nSELECT * FROM Orders WHERE Id = 1',
  'SELECT 1\nGO\nDELETE FROM t',
  'BEGIN TRAN\nDELETE FROM Orders WHERE 1 = 1\nCOMMIT',
  "SELECT 1 AS [Owner's]; DROP TABLE Orders",
  'DROP VIEW #v',
  'TRUNCATE TABLE Orders',
])('destructive: %s', (sql) => expect(badgeOf(sql)).toBe('DESTRUCTIVE'))

// Here the condition does narrow the rows: "1 = 1 AND Id = 5" depends on its second half.
test.each([
  'DELETE FROM Orders WHERE Id = 5',
  'DELETE FROM Orders WHERE 1 = 1\n  AND Id = 5\nCOMMIT',
  "UPDATE dbo.Orders SET Note = ';' WHERE Id = 5",
  'WITH x AS (SELECT 1 AS Id) UPDATE Orders SET Qty = 0 WHERE Id IN (SELECT Id FROM x)',
  'WITH x AS (SELECT 1) INSERT INTO Orders SELECT * FROM x',
  'BEGIN TRY DELETE FROM Orders WHERE Id = 5 END TRY',
  'MERGE INTO Orders USING Staging ON Orders.Id = Staging.Id WHEN MATCHED THEN DELETE',
  'CREATE TEMP TABLE scratch (id int)',
  'CREATE OR ALTER VIEW v AS SELECT 1',
  'EXEC dbo.RefreshTotals',
  'GRANT SELECT ON Orders TO analyst',
])('writes: %s', (sql) => expect(badgeOf(sql)).toBe('CAUTION'))

// Keywords inside strings, comments and bracketed names do not count, nested comments included.
test.each([
  '',
  'DROP TABLE IF EXISTS #tmp',
  'INSERT INTO @t VALUES (1)',
  'TRUNCATE TABLE [dbo].[#stage]',
  "SELECT 'DROP TABLE x'",
  'SELECT 1 AS [ drop table x]',
  '-- DROP TABLE x\nSELECT 1',
  '/* a /* b */ DROP TABLE x */ SELECT 1',
])('only reads: %s', (sql) => expect(badgeOf(sql)).toBeUndefined())

test('texts and comments end where the source says', () => {
  // In PostgreSQL the DROP lies inside the dollar-quoted text. In MySQL the escaped quote does not
  // end the string, so the DROP after it is a statement of its own.
  expect(badgeOf('SELECT $body$; DROP TABLE x $body$', 'postgres')).toBeUndefined()
  expect(badgeOf(String.raw`SELECT 'it\'s'; DROP TABLE x`, 'mysql')).toBe('DESTRUCTIVE')
})

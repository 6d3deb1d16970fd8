import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { buildTablePreviewSql } from './tablePreviewSql'

const first = { limit: 500, offset: 0 }
const second = { limit: 500, offset: 500 }

test.each<[SqlDialect, typeof first, string]>([
  ['tsql', first, 'SELECT TOP (501) * FROM [dbo].[Order Details]'],
  [
    'tsql',
    second,
    'SELECT * FROM [dbo].[Order Details] ORDER BY (SELECT NULL) OFFSET 500 ROWS FETCH NEXT 501 ROWS ONLY',
  ],
  ['oracle', first, 'SELECT * FROM "dbo"."Order Details" FETCH NEXT 501 ROWS ONLY'],
  ['oracle', second, 'SELECT * FROM "dbo"."Order Details" OFFSET 500 ROWS FETCH NEXT 501 ROWS ONLY'],
  ['mysql', first, 'SELECT * FROM `dbo`.`Order Details` LIMIT 501'],
  ['postgres', second, 'SELECT * FROM "dbo"."Order Details" LIMIT 501 OFFSET 500'],
  ['tsql', { limit: 0, offset: 0 }, 'SELECT * FROM [dbo].[Order Details]'],
])('%s, %o', (dialect, page, sql) => {
  expect(buildTablePreviewSql('dbo', 'Order Details', dialect, [], page)).toBe(sql)
})

test('documents that the server can not compare are sorted as texts', () => {
  const sortBy = [{ column: 'data', direction: 'ASC', dataType: 'json' }] as const
  expect(buildTablePreviewSql('', 'orders', 'postgres', sortBy)).toBe(
    'SELECT * FROM "orders" ORDER BY CAST("data" AS TEXT) ASC',
  )
})

test('a schema called main is a schema like any other on a server', () => {
  expect(buildTablePreviewSql('main', 'orders', 'postgres')).toBe('SELECT * FROM "main"."orders"')
})

test('SQLite gives the page in its order, with one row more', () => {
  const database = new Database(':memory:')
  database.exec(`CREATE TABLE "a ""b""" (id INTEGER, "sort by" TEXT);
    INSERT INTO "a ""b""" VALUES (1, 'x'), (2, 'y'), (3, 'y'), (4, 'z')`)
  const sql = buildTablePreviewSql(
    'main',
    'a "b"',
    'sqlite',
    [
      { column: 'sort by', direction: 'DESC' },
      { column: ' ', direction: 'ASC' },
      { column: 'id', direction: 'ASC' },
    ],
    { limit: 1.5, offset: 1 },
  )
  expect(database.prepare(sql).pluck().all()).toEqual([2, 3])
})

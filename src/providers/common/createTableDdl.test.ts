/*
 * Checks the CREATE TABLE text in two ways: against the expected wording for several dialects, and
 * by running it in SQLite and DuckDB in memory. The first and the last test share the columns and
 * the foreign key defined at the top.
 */
import { DuckDBInstance } from '@duckdb/node-api'
import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import { describeTestColumn } from '@/providers/testing/testColumn'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { buildCreateTableDdl } from './createTableDdl'

const describeKeyColumn = (name: string, ordinalPosition: number) =>
  describeTestColumn(name, { dataType: 'INTEGER', nullable: false, isPrimaryKey: true, ordinalPosition })

/**
 * The positions run 3, 2, 1, so the text has to sort the columns. The primary key isn't sorted by
 * position: it keeps the order of this list, line before order id.
 */
const columns = [
  describeTestColumn('note', { dataType: 'VARCHAR(20)', defaultValue: "'none'", ordinalPosition: 3 }),
  describeKeyColumn('line', 2),
  describeKeyColumn('order id', 1),
]
const foreignKey = {
  name: 'fk_order',
  column: 'order id',
  referencedSchema: 'main',
  referencedTable: 'orders',
  referencedColumn: 'id',
}

test('the text names columns in their order, keys and references', () => {
  expect(buildCreateTableDdl('sales', 'lines', columns, [foreignKey], 'postgres')).toBe(
    `CREATE TABLE "sales"."lines" (
  "order id" INTEGER NOT NULL,
  "line" INTEGER NOT NULL,
  "note" VARCHAR(20) DEFAULT 'none',
  PRIMARY KEY ("line", "order id"),
  CONSTRAINT "fk_order" FOREIGN KEY ("order id") REFERENCES "main"."orders" ("id")
);`,
  )
})

test('a key over two columns is one constraint', () => {
  // The spread keeps the name fk_order, and entries of one name are joined into one constraint.
  const second = { ...foreignKey, column: 'line', referencedColumn: 'place' }
  expect(buildCreateTableDdl('dbo', 'lines', [], [foreignKey, second], 'tsql')).toContain(
    '(\n  CONSTRAINT [fk_order] FOREIGN KEY ([order id], [line]) REFERENCES [main].[orders] ([id], [place])\n)',
  )
})

// A length of -1 becomes max, but only for types that take a length: xml stays bare. Oracle's 40
// bytes of NVARCHAR2 are 20 characters, and a NUMBER with a scale but no precision gets a star.
test.each<[SqlDialect, Partial<CatalogColumn>, string]>([
  ['tsql', { dataType: 'nvarchar', maxLength: 40 }, '[c] nvarchar(40)'],
  ['tsql', { dataType: 'varbinary', maxLength: -1 }, '[c] varbinary(max)'],
  ['tsql', { dataType: 'decimal', precision: 12, scale: 2 }, '[c] decimal(12, 2)'],
  ['tsql', { dataType: 'int', precision: 10, scale: 0 }, '[c] int'],
  ['tsql', { dataType: 'int', isIdentity: true }, '[c] int IDENTITY(1, 1)'],
  ['tsql', { dataType: 'xml', maxLength: -1 }, '[c] xml'],
  ['oracle', { dataType: 'VARCHAR2', maxLength: 40 }, '"c" VARCHAR2(40)'],
  ['oracle', { dataType: 'NVARCHAR2', maxLength: 40 }, '"c" NVARCHAR2(20)'],
  ['oracle', { dataType: 'NUMBER', maxLength: 22, precision: 12, scale: 2 }, '"c" NUMBER(12, 2)'],
  ['oracle', { dataType: 'NUMBER', maxLength: 22, precision: null, scale: 0 }, '"c" NUMBER(*, 0)'],
  ['oracle', { dataType: 'NUMBER', maxLength: 22, precision: null, scale: null }, '"c" NUMBER'],
  ['oracle', { dataType: 'TIMESTAMP(6)', maxLength: 11, scale: 6 }, '"c" TIMESTAMP(6)'],
])('%s: %j is written with the size it needs', (dialect, type, written) => {
  // The indent and the line break enclose the whole column, so a size too many fails as well.
  expect(buildCreateTableDdl('dbo', 't', [describeTestColumn('c', type)], [], dialect)).toContain(
    `  ${written}\n`,
  )
})

test('SQLite and DuckDB take the text', async () => {
  // The foreign key refers to this table, which DuckDB wants to exist already. The test has no
  // expect: a refused text throws.
  const orders = 'CREATE TABLE orders (id INTEGER PRIMARY KEY);'
  const database = new Database(':memory:')
  database.exec(orders + buildCreateTableDdl('main', 'lines', columns, [foreignKey], 'sqlite'))

  const connection = await (await DuckDBInstance.create(':memory:')).connect()
  await connection.run(orders + buildCreateTableDdl('main', 'lines', columns, [foreignKey], 'duckdb'))
})

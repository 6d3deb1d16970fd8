import { DuckDBInstance } from '@duckdb/node-api'
import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import { describeTestColumn } from '@/providers/testing/testColumn'
import { buildCreateTableDdl } from './createTableDdl'

const describeKeyColumn = (name: string, ordinalPosition: number) =>
  describeTestColumn(name, { dataType: 'INTEGER', nullable: false, isPrimaryKey: true, ordinalPosition })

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
  const second = { ...foreignKey, column: 'line', referencedColumn: 'place' }
  expect(buildCreateTableDdl('dbo', 'lines', [], [foreignKey, second], 'tsql')).toContain(
    '(\n  CONSTRAINT [fk_order] FOREIGN KEY ([order id], [line]) REFERENCES [main].[orders] ([id], [place])\n)',
  )
})

test.each([
  [{ dataType: 'nvarchar', maxLength: 40 }, 'nvarchar(40)'],
  [{ dataType: 'varbinary', maxLength: -1 }, 'varbinary(max)'],
  [{ dataType: 'decimal', precision: 12, scale: 2 }, 'decimal(12, 2)'],
  [{ dataType: 'int', precision: 10, scale: 0 }, 'int'],
  [{ dataType: 'xml', maxLength: -1 }, 'xml'],
])('on SQL Server %j is written with the size it needs', (type, written) => {
  expect(buildCreateTableDdl('dbo', 't', [describeTestColumn('c', type)], [], 'tsql')).toContain(
    `[c] ${written}\n`,
  )
})

test('SQLite and DuckDB take the text', async () => {
  const orders = 'CREATE TABLE orders (id INTEGER PRIMARY KEY);'
  const database = new Database(':memory:')
  database.exec(orders + buildCreateTableDdl('main', 'lines', columns, [foreignKey], 'sqlite'))

  const connection = await (await DuckDBInstance.create(':memory:')).connect()
  await connection.run(orders + buildCreateTableDdl('main', 'lines', columns, [foreignKey], 'duckdb'))
})

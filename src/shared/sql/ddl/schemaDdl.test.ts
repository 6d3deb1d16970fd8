/*
 * Checks the validator and the builder of schema changes together: first the exact SQL for each
 * dialect, then the lists of errors and warnings, and at last a real run on an in-memory SQLite
 * database. The operations declared at the top carry blanks and quotes in their names on purpose,
 * so the expected texts also prove trimming and quoting. No test changes these shared objects.
 */
import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import type { SchemaDdlOperation } from '@/shared/data/schemaDdl'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { buildSchemaDdlSql } from './buildSchemaDdlSql'
import { validateSchemaDdlOperation } from './validateSchemaDdlOperation'

const orders = { schema: 'main', tableName: ' orders ' }
/**
 * The name is trimmed and then quoted: with double quotes as delimiters each inner one is doubled,
 * with backticks or brackets it stays single. Without the third argument the column is NOT NULL.
 */
const addColumn = (dataType: string, defaultValue?: string, nullable = false): SchemaDdlOperation => ({
  kind: 'add_column',
  columnName: ' my "col" ',
  dataType,
  nullable,
  defaultValue,
})
const createIndex: SchemaDdlOperation = {
  kind: 'create_index',
  indexName: 'by name',
  columns: [{ name: ' name ' }, { name: 'id', direction: 'DESC' }],
  isUnique: true,
}
const dropIndex: SchemaDdlOperation = { kind: 'drop_index', indexName: 'by name' }

// An empty default writes no DEFAULT at all, while a typed null writes DEFAULT NULL. Oracle takes
// DEFAULT in front of NOT NULL, the reverse of the SQLite row. An index column without a direction
// gets none written.
test.each<[SqlDialect, SchemaDdlOperation, string]>([
  ['sqlite', addColumn('int', '0'), 'ALTER TABLE "orders" ADD COLUMN "my ""col""" int NOT NULL DEFAULT 0;'],
  ['postgres', addColumn('int', '', true), 'ALTER TABLE "main"."orders" ADD COLUMN "my ""col""" int;'],
  [
    'mysql',
    addColumn('int', 'null', true),
    'ALTER TABLE `main`.`orders` ADD COLUMN `my "col"` int NULL DEFAULT NULL;',
  ],
  ['tsql', addColumn('bit', 'true'), 'ALTER TABLE [main].[orders] ADD [my "col"] bit NOT NULL DEFAULT (1);'],
  ['oracle', addColumn('int', '1'), 'ALTER TABLE "main"."orders" ADD ("my ""col""" int DEFAULT 1 NOT NULL);'],
  ['oracle', addColumn('int', undefined, true), 'ALTER TABLE "main"."orders" ADD ("my ""col""" int NULL);'],
  ['tsql', createIndex, 'CREATE UNIQUE INDEX [by name] ON [main].[orders] ([name], [id] DESC);'],
  ['sqlite', createIndex, 'CREATE UNIQUE INDEX "by name" ON "orders" ("name", "id" DESC);'],
  ['mysql', dropIndex, 'DROP INDEX `by name` ON `main`.`orders`;'],
  ['postgres', dropIndex, 'DROP INDEX "main"."by name";'],
  ['sqlite', dropIndex, 'DROP INDEX "by name";'],
])('%s: %o', (dialect, operation, sql) => {
  expect(buildSchemaDdlSql(operation, dialect, orders)).toMatchObject({ ok: true, sql })
})

// The blank schema has to vanish together with its dot. PostgreSQL would put it before the index,
// SQL Server before the table.
test('without a schema no dot is written', () => {
  const target = { schema: ' ', tableName: 'orders' }
  expect(buildSchemaDdlSql(dropIndex, 'postgres', target).sql).toBe('DROP INDEX "by name";')
  expect(buildSchemaDdlSql(dropIndex, 'tsql', target).sql).toBe('DROP INDEX [by name] ON [orders];')
})

// The row with every problem leaves out nullable, which counts as NOT NULL, and its refused
// default counts as none, so the single quote leads to two messages. Among the index columns "
// name" repeats "Name" after trimming and lower-casing, and a lower-case desc is no direction.
test.each<[string, unknown, SqlDialect, string[]]>([
  [
    'sources that are only read',
    {},
    'duckdb',
    ['Schema DDL operations are not supported for read-only "duckdb" data sources.'],
  ],
  ['nothing', null, 'mysql', ['Schema DDL operation is required.']],
  ['an unknown kind', { kind: 'drop_table' }, 'mysql', ['Unsupported schema DDL operation kind: drop_table']],
  [
    'every problem at once',
    { kind: 'add_column', columnName: 'a;', dataType: 'DROP it', defaultValue: "'" },
    'sqlite',
    [
      'Column name cannot contain semicolons or SQL comment tokens (--, /*, */).',
      'Data type contains disallowed SQL keywords.',
      'Default string literal has unmatched or unescaped single quotes.',
      'SQLite requires a non-NULL DEFAULT value when adding a NOT NULL column.',
    ],
  ],
  [
    'a default that changes, for SQLite',
    addColumn('text', 'now ( )'),
    'sqlite',
    [
      'SQLite ALTER TABLE ADD COLUMN does not allow non-constant default "NOW()". Use a constant literal default or omit the default.',
    ],
  ],
  [
    'index columns',
    {
      kind: 'create_index',
      indexName: 'i',
      columns: [{ name: 'Name' }, { name: ' name' }, {}, { name: 'id', direction: 'desc' }],
    },
    'mysql',
    [
      'Duplicate column "name" in index definition.',
      'Index column name is required.',
      'Invalid sort direction "desc" for column "id".',
    ],
  ],
  [
    'an index of nothing',
    { kind: 'create_index', indexName: 'i', columns: [] },
    'mysql',
    ['Select at least one column to include in the index.'],
  ],
  [
    'an index that SQLite made',
    { kind: 'drop_index', indexName: ' SQLite_autoindex_orders_1' },
    'tsql',
    ['Cannot drop a SQLite auto-generated primary key or unique constraint index.'],
  ],
])('refuses %s', (_, operation, dialect, errors) => {
  // toEqual compares the lists in order, so moving a check inside the validator breaks these
  // cases.
  expect(validateSchemaDdlOperation(operation, dialect)).toEqual({ valid: false, errors, warnings: [] })
})

// The tab and the 129th character each break one rule. The validator lists both problems, the
// builder hands on just the first and an empty statement.
test('the names of the target are checked too, and the first error is the one to show', () => {
  const target = { schema: 'a\tb', tableName: 'x'.repeat(129) }
  expect(validateSchemaDdlOperation(dropIndex, 'tsql', target).errors).toEqual([
    'Schema name contains invalid control characters.',
    'Table name must be 128 characters or fewer.',
  ])
  expect(buildSchemaDdlSql(dropIndex, 'tsql', target)).toEqual({
    ok: false,
    sql: '',
    warnings: [],
    error: 'Schema name contains invalid control characters.',
  })
})

// DEFAULT NULL gives existing rows no usable value, so it counts like a missing default. The
// result is still ok, since a table without rows can take the column.
test('a new column that existing rows can’t fill is a warning on servers', () => {
  expect(buildSchemaDdlSql(addColumn('int', 'NULL'), 'postgres', orders)).toMatchObject({
    ok: true,
    warnings: [
      'Adding a NOT NULL column without a DEFAULT value will fail if the table already contains rows.',
    ],
  })
})

test('SQLite makes the changes', () => {
  const database = new Database(':memory:')
  // The row exists before the column is added, so the default has to fill it.
  database.exec("CREATE TABLE orders (id INTEGER PRIMARY KEY, name TEXT); INSERT INTO orders VALUES (1, 'a')")
  // The default has a quote inside but none at its ends, so it is read as plain text and written
  // as 'it''s 5"'. The index comes second and must be there before the drop below.
  for (const operation of [addColumn('VARCHAR(20)', 'it\'s 5"', true), createIndex]) {
    database.exec(buildSchemaDdlSql(operation, 'sqlite', orders).sql)
  }
  expect(database.prepare('SELECT * FROM orders').get()).toEqual({ id: 1, name: 'a', 'my "col"': 'it\'s 5"' })
  expect(database.pragma('index_list(orders)')).toMatchObject([{ name: 'by name', unique: 1 }])
  database.exec(buildSchemaDdlSql(dropIndex, 'sqlite', orders).sql)
  expect(database.pragma('index_list(orders)')).toEqual([])
})

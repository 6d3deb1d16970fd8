/*
 * Checks how names are written into SQL, first against expected texts and then by running the
 * result. The tables of cases pin down quoting by dialect, by letter case and by the delimiter
 * already typed. The last two tests put awkward names into in-memory SQLite and DuckDB databases,
 * where a name passes only if the generated query reads back the stored value.
 */
import { DuckDBInstance } from '@duckdb/node-api'
import Database from 'better-sqlite3'
import { expect, it } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import {
  formatSqlIdentifier,
  formatTableReference,
  formatTypedIdentifier,
  NON_ALIAS_KEYWORDS,
} from './identifiers'
import { RESERVED_WORDS } from './reservedWords'

// The pairs matter more than single rows: CustomerID needs quotes where the server folds bare
// names, but not in SQL Server, and user is reserved for postgres but not for mysql.
it.each<[string, SqlDialect, string]>([
  ['order_id', 'postgres', 'order_id'],
  ['CustomerID', 'postgres', '"CustomerID"'],
  ['CustomerID', 'oracle', '"CustomerID"'],
  ['CUSTOMER_ID', 'oracle', 'CUSTOMER_ID'],
  ['CustomerID', 'tsql', 'CustomerID'],
  ['Order', 'tsql', '[Order]'],
  ['order', 'mysql', '`order`'],
  ['user', 'postgres', '"user"'],
  ['user', 'mysql', 'user'],
  ['Count', 'tsql', 'Count'],
  ['a$b', 'sqlite', '"a$b"'],
  ['2024', 'duckdb', '"2024"'],
  ['Größe', 'tsql', '[Größe]'],
  ['', 'sqlite', '""'],
])('%s is written for %s as %s', (name, dialect, expected) => {
  expect(formatSqlIdentifier(name, dialect)).toBe(expected)
})

// An opened delimiter outranks the dialect, so even a plain id is quoted. The closing bracket is
// doubled inside the name, which turns a]b into [a]]b].
it('completes the quote that the user opened', () => {
  expect(formatSqlIdentifier('id', 'sqlite', '[')).toBe('[id]')
  expect(formatSqlIdentifier('a]b', 'sqlite', '[')).toBe('[a]]b]')
  expect(formatSqlIdentifier('id', 'postgres', '`')).toBe('`id`')
})

// A catalog name with these capitals would be quoted for postgres; an alias is folded alike at its
// definition and its use.
it('leaves the capitals of an alias bare', () => {
  expect(formatTypedIdentifier('Recent', 'postgres')).toBe('Recent')
  expect(formatTypedIdentifier('recent ones', 'postgres')).toBe('"recent ones"')
})

// Schema and name are quoted separately. An empty schema leaves no dot behind, and sqlite and
// duckdb drop even a filled one.
it.each<[string, string, SqlDialect, string]>([
  ['dbo', 'Orders', 'tsql', 'dbo.Orders'],
  ['dbo', 'Order Details', 'tsql', 'dbo.[Order Details]'],
  ['Sales', 'orders', 'postgres', '"Sales".orders'],
  ['main', 'orders', 'postgres', 'main.orders'],
  ['', 'orders', 'mysql', 'orders'],
  ['main', 'orders', 'sqlite', 'orders'],
  ['sales', 'my.orders', 'duckdb', '"my.orders"'],
])('the table %s, %s is written for %s as %s', (schema, name, dialect, expected) => {
  expect(formatTableReference({ schema, name }, dialect)).toBe(expected)
})

/**
 * All-capital words are lowered, so the lookup of reserved words must ignore case. The set also
 * removes words that several dialects share, since creating the same table twice in one database
 * would fail.
 */
const awkwardNames = new Set(
  [...Object.values(RESERVED_WORDS), NON_ALIAS_KEYWORDS, ['Order Details', 'a"b', 'dot.ted', 'MiXed']]
    .flatMap((names) => [...names])
    .map((name) => (name === name.toUpperCase() ? name.toLowerCase() : name)),
)

it('every name reaches its table and column in SQLite', () => {
  const db = new Database(':memory:')
  for (const name of awkwardNames) {
    // Quoted by hand, so that the setup does not depend on the functions under test.
    const quoted = `"${name.replaceAll('"', '""')}"`
    db.exec(`CREATE TABLE ${quoted} (${quoted} TEXT); INSERT INTO ${quoted} VALUES ('here')`)
    const table = formatTableReference({ schema: 'main', name }, 'sqlite')
    const read = db.prepare(`SELECT ${formatSqlIdentifier(name, 'sqlite')} FROM ${table}`)
    // The value is compared because SQLite can read a double-quoted name that matches no column as
    // a text, which would succeed with the wrong result.
    expect(read.pluck().get(), name).toBe('here')
  }
  db.close()
})

it('every name reaches its table and column in DuckDB', async () => {
  const db = await (await DuckDBInstance.create(':memory:')).connect()
  for (const name of awkwardNames) {
    const quoted = `"${name.replaceAll('"', '""')}"`
    await db.run(`CREATE TABLE ${quoted} (${quoted} TEXT); INSERT INTO ${quoted} VALUES ('here')`)
    const table = formatTableReference({ schema: 'main', name }, 'duckdb')
    const read = await db.runAndReadAll(`SELECT ${formatSqlIdentifier(name, 'duckdb')} FROM ${table}`)
    expect(read.getRows(), name).toEqual([['here']])
  }
  db.closeSync()
})

import type { SqliteDatabase } from '@/providers/sqlite/engine'
import { createPrng, type Prng } from './prng'
import type { SeedDatabase } from './sqliteFile'

/** Rows numbered from 1. */
export const makeRows = <Row>(count: number, makeRow: (id: number) => Row): Row[] =>
  Array.from({ length: count }, (_, index) => makeRow(index + 1))

type RecordOf<Names extends readonly string[], Values extends readonly unknown[]> = {
  [At in keyof Names & `${number}` as Names[At] & string]: Values[At & keyof Values]
}

/** Fixed rows, written as a table: the names once, then a line for each row. */
export const tableOf = <
  const Names extends readonly string[],
  const Rows extends readonly { [At in keyof Names]: unknown }[],
>(
  names: Names,
  rows: Rows,
) =>
  rows.map((values) => Object.fromEntries(names.map((name, at) => [name, values[at]]))) as RecordOf<
    Names,
    Rows[number]
  >[]

/** Parents first. */
type Tables = Record<string, readonly object[]>

/**
 * Fills the tables in the order given, with the fields that are their columns; a row may carry others, for the rows
 * that refer to it. Every number is bound as a real, so codes for TEXT columns must be texts.
 */
export const insertRows = (database: SqliteDatabase, tables: Tables): void => {
  const listColumns = database.prepare<[string], string>('SELECT name FROM pragma_table_info(?)').pluck()
  for (const [table, rows] of Object.entries(tables)) {
    const columns = listColumns.all(table)
    const values = columns.map((column) => `@${column}`)
    const insert = database.prepare(`INSERT INTO ${table} (${columns}) VALUES (${values})`)
    for (const row of rows) insert.run(row)
  }
}

interface CompanyData {
  schema: string
  seed: string
  /** Statements for figures that follow from other tables. */
  corrections?: string
}

/** A company's database, with rows that a seed fixes. */
export const seedFrom =
  ({ schema, seed, corrections = '' }: CompanyData, makeTables: (rng: Prng) => Tables): SeedDatabase =>
  (database) => {
    database.exec(schema)
    insertRows(database, makeTables(createPrng(seed)))
    database.exec(corrections)
  }

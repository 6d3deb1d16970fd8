/*
 * Opens SQLite, DuckDB, PostgreSQL or MySQL connections behind one small interface, so that a test
 * can run the same SQL on each and compare the answers. The drivers return rows in different
 * shapes; each `run` asks its driver for rows as arrays and passes them through `answer`, which
 * gives them a common form. Whoever opens an engine must close it.
 */
import { DuckDBInstance } from '@duckdb/node-api'
import Database from 'better-sqlite3'
import { createConnection } from 'mysql2/promise'
import { Client } from 'pg'
import type { CellValue } from '@/shared/data/cellValue'
import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import type { ResultColumn } from '@/shared/data/queryResult'
import { startPostgres } from './startPostgres'
import type { TestServer } from './testServer'

interface Answer {
  columns: ResultColumn[]
  rows: CellValue[][]
}

/**
 * `run` takes one statement at a time, since better-sqlite3 refuses to prepare several. `close`
 * may return a promise, which the caller should await.
 */
export interface Engine {
  run: (sql: string) => Promise<Answer>
  close: () => unknown
}

/**
 * Repeated names are made distinct, so a second `id` becomes `id_2`. The round trip through JSON
 * leaves plain values only: a Date turns into its ISO text, and a BigInt would throw.
 */
const answer = (names: string[], types: string[], rows: unknown): Answer => ({
  columns: disambiguateColumnNames(names).map((name, index) => ({
    name,
    dataType: types[index] ?? '',
    nullable: true,
  })),
  rows: JSON.parse(JSON.stringify(rows)),
})

/** Real engines without a provider before them, for tests of the SQL that the program writes. */
export const openEngine: Record<'sqlite' | 'duckdb' | 'postgres', () => Promise<Engine>> = {
  sqlite: async () => {
    const database = new Database(':memory:')
    return {
      run: async (sql) => {
        const statement = database.prepare(sql)
        // better-sqlite3 throws when rows are read from a statement that returns none, such as
        // CREATE TABLE, so these are only run.
        if (!statement.reader) {
          statement.run()
          return answer([], [], [])
        }
        const columns = statement.columns()
        return answer(
          columns.map(({ name }) => name),
          columns.map(({ type }) => type ?? ''),
          statement.raw().all(),
        )
      },
      close: () => database.close(),
    }
  },
  duckdb: async () => {
    const instance = await DuckDBInstance.create()
    const connection = await instance.connect()
    return {
      run: async (sql) => {
        const reader = await connection.runAndReadAll(sql)
        return answer(reader.columnNames(), reader.columnTypes().map(String), reader.getRowsJson())
      },
      close: () => connection.closeSync(),
    }
  },
  postgres: async () => {
    const { username: user, ...server } = await startPostgres()
    const client = new Client({ user, ...server })
    await client.connect()
    return {
      run: async (sql) => {
        // Arrays keep both of two columns with the same name, where objects would lose one. The
        // parser leaves each value as the text the server sent, so no digits of a NUMERIC are
        // lost; NULL stays null.
        const { fields, rows } = await client.query<unknown[]>({
          text: sql,
          rowMode: 'array',
          types: { getTypeParser: () => String },
        })
        return answer(
          fields.map(({ name }) => name),
          fields.map(({ dataTypeID }) => String(dataTypeID)),
          rows,
        )
      },
      close: () => client.end(),
    }
  },
}

/**
 * Works once for each server, because creating `shop` fails if it already exists. `dateStrings`
 * keeps dates as the server wrote them instead of turning them into Date objects in the local time
 * zone.
 */
export const openMysqlEngine = async ({ username: user, ...server }: TestServer): Promise<Engine> => {
  const connection = await createConnection({ user, ...server, rowsAsArray: true, dateStrings: true })
  // As the server's own client begins. A view keeps the collation in which its texts were written.
  await connection.query('SET NAMES utf8mb4')
  await connection.query('CREATE DATABASE shop')
  await connection.query('USE shop')
  return {
    run: async (sql) => {
      // A statement without a result set gives a summary object instead of rows and no fields;
      // both become empty lists.
      const [rows, fields = []] = await connection.query(sql)
      return answer(
        fields.map(({ name }) => name),
        fields.map(({ type }) => String(type)),
        Array.isArray(rows) ? rows : [],
      )
    },
    close: () => connection.destroy(),
  }
}

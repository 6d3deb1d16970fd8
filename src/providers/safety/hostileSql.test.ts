/*
 * Tries the read-only guard against real servers instead of expectations written by hand. Each
 * generated text is run on SQLite, DuckDB or Postgres, and the row count of t tells whether its
 * DELETE took effect. The texts that did delete must then all be refused by isReadOnlySelectSql.
 */
import { DuckDBInstance } from '@duckdb/node-api'
import Database from 'better-sqlite3'
import { Client } from 'pg'
import { afterAll, describe, expect, test } from 'vitest'
import { startPostgres } from '@/providers/testing/startPostgres'
import { isReadOnlySelectSql } from './isReadOnlySelectSql'

interface Server {
  /** Runs every statement of a text, as the data sources do. */
  run: (sql: string) => unknown
  countRows: () => Promise<number>
  close: () => unknown
}

const COUNT = 'SELECT CAST(count(*) AS INTEGER) AS rows FROM t'

const startServer: Record<'sqlite' | 'duckdb' | 'postgres', () => Promise<Server>> = {
  sqlite: async () => {
    const database = new Database(':memory:')
    return {
      run: (sql) => database.exec(sql),
      countRows: async () => Number(database.prepare(COUNT).pluck().get()),
      close: () => database.close(),
    }
  },
  duckdb: async () => {
    const connection = await (await DuckDBInstance.create()).connect()
    return {
      run: (sql) => connection.run(sql),
      countRows: async () => Number((await connection.runAndReadAll(COUNT)).getRows()[0]?.[0]),
      close: () => connection.closeSync(),
    }
  },
  postgres: async () => {
    const { username: user, ...server } = await startPostgres()
    const client = new Client({ user, ...server })
    await client.connect()
    return {
      run: (sql) => client.query(sql),
      countRows: async () => Number((await client.query(COUNT)).rows[0]?.rows),
      close: () => client.end(),
    }
  },
}

/** Everything that opens, closes or escapes a text, a name or a comment somewhere. */
const MARKS = [
  "'",
  "'\\'",
  "'\\''",
  "E'\\''",
  '"',
  '`',
  '[',
  ']',
  '$$',
  '$é$',
  'a$x$',
  '/*',
  '/* /*',
  '*/',
  '-- \r',
  '#',
]
const ENDS = ['', "-- '", '-- "', '-- `', '-- */', '-- $é$']

/**
 * 16 marks in both places and 6 ends make 1536 texts. A text right behind AS would stand where a
 * name belongs, so the replacement names the column a and makes the text a column of its own.
 */
const HOSTILE = MARKS.flatMap((first) =>
  MARKS.flatMap((second) =>
    ENDS.map((end) => `SELECT 1 AS ${first} x ${second}; DELETE FROM t; ${end}`.replace("AS '", "AS a, '")),
  ),
)

describe.each(['sqlite', 'duckdb', 'postgres'] as const)('%s', async (dialect) => {
  const server = await startServer[dialect]()
  afterAll(() => server.close())

  test('what the guard lets through leaves the data as it was', async () => {
    await server.run('CREATE TABLE t (a INTEGER)')
    await server.run('INSERT INTO t VALUES (1)')

    const deleting: string[] = []
    for (const sql of HOSTILE) {
      try {
        await server.run(sql)
      } catch {
        // Most of these texts are no valid SQL on this server.
      }
      // Counted after an error too: SQLite may have carried out the DELETE before a later
      // statement failed. The row is put back at once, or the next deletion would go unseen.
      if ((await server.countRows()) === 0) {
        deleting.push(sql)
        await server.run('INSERT INTO t VALUES (1)')
      }
    }

    // Without this the test would also pass if no text deleted anything, for example because they
    // all failed to parse.
    expect(deleting.length).toBeGreaterThan(10)
    expect(deleting.filter((sql) => isReadOnlySelectSql(sql, dialect).ok)).toEqual([])
  })
})

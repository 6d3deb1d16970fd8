import { describe, expect, onTestFinished, test } from 'vitest'
import type { ResultSet } from '@/shared/data/queryResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { filterTextForCell } from '@/shared/grid/rows/filterTextForCell'
import { shownRowIndexes } from '@/shared/grid/rows/shownRowIndexes'
import { applyGridSortAndFilterToSql } from '@/shared/sql/gridSql/applyGridSortAndFilterToSql'
import { openMemoryDatabase } from './duckdb/memoryDatabase'
import { runSql } from './duckdb/runSql'
import { connectProvider as connectMysql } from './mysql/testing/testProvider'
import { connectProvider as connectPostgres } from './postgres/testing/testProvider'
import { describeWithMariadb } from './testing/describeWithMariadb'
import { startPostgres } from './testing/startPostgres'

const makeTable = (timestamp: string, zoned: string, single: string) => `
  CREATE TABLE t (day date, moment ${timestamp}, zoned ${zoned}, share ${single}, size decimal(8, 2), data json);
  INSERT INTO t VALUES
    ('2005-05-25', '2005-05-25 18:30:00', '2005-05-25 18:30:00', 0.1, 1.5, '{"a": 1}'),
    ('2005-05-26', '2005-05-26 08:00:00.12345', '2005-05-26 01:00:00.5', 1e-7, 2, '[]')`

const FILTERS = ['2005-05-25T18', '25t', '05-26', 'T00:00', '00.000Z', '08:00:00.12345Z', '00.500Z', '25 18']

const DATES = ['day', 'moment', 'zoned']

/** Each filter finds the same rows on the server as in the cells. A cell's own text finds its row. */
const compareFilters = async (dialect: SqlDialect, run: (sql: string) => Promise<ResultSet | undefined>) => {
  const { columns = [], rows = [] } = (await run('SELECT * FROM t')) ?? {}
  expect(rows).toHaveLength(2)
  for (const { name } of columns) {
    const own = rows.map((row) => filterTextForCell(row[name]) ?? '')
    for (const value of [...own, ...(DATES.includes(name) ? FILTERS : [])]) {
      const options = {
        dialect,
        columns,
        sorting: [],
        globalFilter: '',
        visibleColumnNames: [],
        columnFilters: [{ id: name, value }],
      }
      const { sql } = applyGridSortAndFilterToSql('SELECT * FROM t', options)
      const place = own.indexOf(value)
      const shown = rows.filter((row, index) =>
        place < 0 ? String(row[name]).includes(value.toUpperCase()) : index === place,
      )
      expect((await run(sql))?.rows, sql).toEqual(shown)
    }
  }
}

const CODES = ['9', '10', ' 7.5 ', '12a', 'abc', '']
  .map((code) => `SELECT '${code}' AS code`)
  .join(' UNION ALL ')

/** A text that is a number is compared as one, on the server as in the grid. */
const compareCodes = async (dialect: SqlDialect, run: (sql: string) => Promise<ResultSet | undefined>) => {
  const { columns = [], rows = [] } = (await run(CODES)) ?? {}
  for (const value of ['>9', '<=9']) {
    const columnFilters = [{ id: 'code', value }]
    const transform = { sorting: [], globalFilter: '', visibleColumnNames: [], columnFilters }
    const { sql } = applyGridSortAndFilterToSql(CODES, { dialect, columns, ...transform })
    const shown = shownRowIndexes(rows, transform).map((index) => rows[index])
    expect((await run(sql))?.rows, sql).toEqual(shown)
  }
}

describe('PostgreSQL', async () => {
  const setUp = `SET TIME ZONE 'Asia/Tokyo'; ${makeTable('timestamp', 'timestamptz', 'real')}`
  const { run } = await connectPostgres(await startPostgres(), setUp)
  const read = async (sql: string) => (await run(sql)).resultSets[0]
  test('filters find what the cells show', () => compareFilters('postgres', read))
  test('numbers in texts are compared as in the grid', () => compareCodes('postgres', read))
})

describeWithMariadb('MariaDB', async (server) => {
  const setUp = `SET time_zone = '+09:00'; CREATE DATABASE shop; USE shop; ${makeTable('datetime(6)', 'timestamp(6)', 'float')}`
  const { run } = await connectMysql(server, setUp)
  const read = async (sql: string) => (await run(`USE shop; ${sql}`)).resultSets[1]
  test('filters find what the cells show', () => compareFilters('mysql', read))
  test('numbers in texts are compared as in the grid', () => compareCodes('mysql', read))
})

test('in the copy of a file, filters find what the cells show', async () => {
  const { connection, close } = await openMemoryDatabase()
  onTestFinished(close)
  await connection.run(makeTable('timestamp', 'timestamptz', 'float'))
  await compareFilters('duckdb', async (sql) => (await runSql(connection, { connectionId: '', sql }))[0])
})

/*
 * Checks that a grid filter turned into SQL finds the same rows in a real database as the grid
 * finds among rows it already holds. Each test supplies a dialect and a function that runs SQL.
 * compareFilter reads the unfiltered rows, filters them both ways and compares, while the other
 * helpers feed it columns and filter texts. The tests in one server's group share its connection.
 */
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
import { SqliteProvider } from './sqlite/sqliteProvider'
import { describeProfile, makeDatabaseFile } from './sqlite/testing/testDatabase'
import { describeWithMariadb } from './testing/describeWithMariadb'
import { startPostgres } from './testing/startPostgres'

/**
 * The zoned texts carry no offset, so the session's time zone decides which moment they mean, and
 * it has to be set before the insert. At nine hours ahead of UTC, 01:00:00.5 on the 26th is
 * 16:00:00.5 on the 25th in UTC, so the local day and the UTC day differ.
 */
const makeTable = (timestamp: string, zoned: string, single: string) => `
  CREATE TABLE t (day date, moment ${timestamp}, zoned ${zoned}, share ${single}, size decimal(8, 2), data json);
  INSERT INTO t VALUES
    ('2005-05-25', '2005-05-25 18:30:00', '2005-05-25 18:30:00', 0.1, 1.5, '{"a": 1}'),
    ('2005-05-26', '2005-05-26 08:00:00.12345', '2005-05-26 01:00:00.5', 1e-7, 2, '[]')`

const FILTERS = [
  ...['2005-05-25T18', '25t', '05-26', '-25', 'T00:00', '00.000Z', '08:00:00.12345Z', '00.500Z', '25 18'],
  ...['>2005-05', '<2005-05-26t05', '>=26.05.2005'],
]

const DATES = ['day', 'moment', 'zoned']

type Run = (sql: string) => Promise<ResultSet | undefined>

/** The filter finds the same rows on the server as in the grid. */
const compareFilter = async (dialect: SqlDialect, run: Run, base: string, id: string, value: string) => {
  const { columns = [], rows = [] } = (await run(base)) ?? {}
  const transform = { sorting: [], globalFilter: '', visibleColumnNames: [], columnFilters: [{ id, value }] }
  const { sql } = applyGridSortAndFilterToSql(base, { dialect, columns, ...transform })
  const shown = shownRowIndexes(rows, transform).map((index) => rows[index])
  // The order of the rows counts too, and the SQL is the message when they differ.
  expect((await run(sql))?.rows, sql).toEqual(shown)
  return shown
}

const compareFilters = async (dialect: SqlDialect, run: Run) => {
  const base = 'SELECT * FROM t'
  const { columns = [], rows = [] } = (await run(base)) ?? {}
  // Without rows the loops below would compare nothing and still pass.
  expect(rows).toHaveLength(2)
  for (const { name } of columns) {
    for (const row of rows)
      expect(await compareFilter(dialect, run, base, name, filterTextForCell(row[name]) ?? '')).toEqual([row])
    // For these texts only agreement with the grid is checked: they may find both rows, one or
    // none.
    if (!DATES.includes(name)) continue
    for (const value of FILTERS) await compareFilter(dialect, run, base, name, value)
  }
}

/**
 * As a text, 10 sorts before 9, as a number after it, so >9 finds 10 only if the comparison is
 * numeric.
 */
const CODES = ['9', '10', ' 7.5 ', '12a', 'abc', '']
  .map((code) => `SELECT '${code}' AS code`)
  .join(' UNION ALL ')

/** A text that is a number is compared as one, on the server as in the grid. */
const compareCodes = async (dialect: SqlDialect, run: Run) => {
  for (const value of ['>9', '<=9']) await compareFilter(dialect, run, CODES, 'code', value)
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
  // USE gives the first result set, so that of the statement after it is at index 1.
  const read = async (sql: string) => (await run(`USE shop; ${sql}`)).resultSets[1]
  test('filters find what the cells show', () => compareFilters('mysql', read))
  test('numbers in texts are compared as in the grid', () => compareCodes('mysql', read))
  test('bits are searched as numbers', async () => {
    // The digit 1 is in 1 and 12 but not in 49, although a byte of 49 is the character 1 in ASCII.
    // NULL matches neither filter.
    await read('CREATE TABLE flags (bits bit(8)); INSERT INTO flags VALUES (1), (12), (49), (NULL)')
    const find = (text: string) => compareFilter('mysql', read, 'SELECT * FROM flags', 'bits', text)
    expect(await find('1')).toHaveLength(2)
    expect(await find('=1')).toHaveLength(1)
  })
})

test('in the copy of a file, filters find what the cells show', async () => {
  const { connection, close } = await openMemoryDatabase()
  onTestFinished(close)
  await connection.run(makeTable('timestamp', 'timestamptz', 'float'))
  const run: Run = async (sql) => (await runSql(connection, { connectionId: '', sql }))[0]
  await compareFilters('duckdb', run)
  const amounts = 'SELECT unnest([12.5, 500, 0.05, 0])::DECIMAL(26,6) AS amount'
  // Written with all six decimals, 12.5 would be 12.500000 and contain both 500 and 000. One hit
  // for 500 and none for 000 show that the padding isn't searched, while 12.50 still finds 12.5.
  const counts = { 500: 1, '000': 0, '.5': 1, '12.50': 1, '=12.50': 1 }
  for (const [value, count] of Object.entries(counts))
    expect(await compareFilter('duckdb', run, amounts, 'amount', value)).toHaveLength(count)
})

test('SQLite compares days with a year as the grid does, whether they are texts or seconds', async () => {
  // The seconds 1704067200 are 2024-01-01 00:00:00 in UTC, the same as the first text, so both
  // forms sit right on the boundary of >=2024-01.
  const rows = "('2024-01-01 00:00:00'), ('2023-12-31'), (1704067200), (NULL)"
  const provider = new SqliteProvider()
  await provider.connect(
    describeProfile(makeDatabaseFile(`CREATE TABLE t (day DATETIME); INSERT INTO t VALUES ${rows}`)),
  )
  onTestFinished(() => provider.disconnect('test'))
  const run = async (sql: string) => (await provider.readQuery({ connectionId: 'test', sql })).resultSets[0]
  for (const value of ['>=2024-01', '<2024-01', '>2023-12-31', '=1704067200', '>1704067199'])
    await compareFilter('sqlite', run, 'SELECT * FROM t', 'day', value)
})

/*
 * Runs SQL literals and key values through a real PostgreSQL server to check how they reach the
 * program as cell values. The table of literals and the row edit run under several machine time
 * zones, since converting through the machine's local time would shift them. The provider and its
 * table are set up once and shared, so the edit in one zone finds the note that the previous zone
 * wrote.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { startPostgres } from '@/providers/testing/startPostgres'
import type { CellValue } from '@/shared/data/cellValue'
import { connectProvider } from './testing/testProvider'
import { nameType } from './typeNames'

/**
 * The key holds values that a JavaScript Date or number would round: microseconds, and
 * 9007199254740993, which is 2^53 + 1 and would become 9007199254740992.
 */
const { provider, run, read } = await connectProvider(
  await startPostgres(),
  `CREATE TABLE visits (at timestamp, number bigint, day date, note text, PRIMARY KEY (at, number, day));
   INSERT INTO visits VALUES ('2024-03-31 02:30:00.123456', 9007199254740993, '2024-01-15', 'old')`,
)

afterEach(() => vi.unstubAllEnvs())

describe.each(['UTC', 'Europe/Berlin', 'America/New_York'])('on a machine in %s', (zone) => {
  test.each<[string, CellValue]>([
    ["DATE '2024-01-15'", '2024-01-15'],
    // In Berlin this hour doesn't exist.
    ["TIMESTAMP '2024-03-31 02:30:00'", '2024-03-31T02:30:00.000Z'],
    ["TIMESTAMP '2024-01-15 10:00:00.5'", '2024-01-15T10:00:00.500Z'],
    ["TIMESTAMP '2024-01-15 10:00:00.123456'", '2024-01-15T10:00:00.123456Z'],
    ["TIMESTAMP '0044-03-15 BC'", '0044-03-15 00:00:00 BC'],
    ["DATE 'infinity'", 'infinity'],
    ["TIMESTAMPTZ '2024-07-01 12:00:00.123456+02'", '2024-07-01T10:00:00.123456Z'],
    ["TIMESTAMPTZ '2024-01-01 00:00:00+05:30'", '2023-12-31T18:30:00.000Z'],
    ["TIME '10:00'", '10:00:00'],
    ['42::bigint', 42],
    ['9007199254740993', '9007199254740993'],
    ['1.10::numeric(10,2)', '1.10'],
    ['0.1::float8', 0.1],
    ["'NaN'::float8", 'NaN'],
    ['true', true],
    ["INTERVAL '1 day 2 hours'", '1 day 02:00:00'],
    ['ARRAY[1, 2]', '{1,2}'],
    [`'{"id": 12345678901234567890}'::json`, '{"id": 12345678901234567890}'],
    ["'\\x0102'::bytea", '<BLOB 2 bytes>'],
    ['NULL', null],
  ])('%s arrives as it is stored', async (sql, value) => {
    vi.stubEnv('TZ', zone)
    // The session's zone differs from the machine's and from UTC, so the server sends 12:00+02 as
    // 15:30+05:30, and only a real conversion gives 10:00Z.
    expect(await read(`SET timezone = 'Asia/Kolkata'; SELECT ${sql} AS value`)).toEqual([{ value }])
  })

  test('a row is found again by its times and large numbers', async () => {
    vi.stubEnv('TZ', zone)
    const [row] = await read('SELECT * FROM visits')
    const applied = await provider.rowEditor.applyTableEdits({
      connectionId: 'test',
      schema: 'public',
      tableName: 'visits',
      primaryKeyColumns: ['at', 'number', 'day'],
      updates: [{ primaryKey: row ?? {}, column: 'note', newValue: zone, oldValue: null }],
    })
    // One affected row proves that the key went back to the server without loss; a rounded
    // microsecond or bigint would match no row.
    expect(applied).toMatchObject({ ok: true, rowsAffected: 1 })
    expect(await read('SELECT note FROM visits')).toEqual([{ note: zone }])
  })
})

test('columns carry the names that the server gives its types', async () => {
  const rows = await read(`
    SELECT oid::int AS id, format_type(oid, NULL) AS name FROM pg_type
    WHERE oid < 10000 AND typrelid = 0 AND typtype IN ('b', 'r', 'm') AND typname !~ '^_?pg_'`)
  // An empty list would pass the comparison below without checking a name.
  expect(rows.length).toBeGreaterThan(100)
  expect(rows.map(({ id }) => ({ id, name: nameType(Number(id)) }))).toEqual(rows)

  const { resultSets } = await run(
    "CREATE TYPE mood AS ENUM ('fine'); SELECT 1 AS a, now() AS b, 'fine'::mood AS c",
  )
  // The set at index 0 belongs to CREATE TYPE. The server assigns the oid of mood when it creates
  // the type, so no fixed list of names can contain it.
  expect(resultSets[1]?.columns.map(({ dataType }) => dataType)).toEqual([
    'integer',
    'timestamp with time zone',
    'USER-DEFINED',
  ])
})

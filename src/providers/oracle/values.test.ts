/*
 * Checks that values in Oracle's wire form come out of a query as the cell values the app shows.
 * Each case scripts a single column V with one row, runs a query against it and compares the
 * result. The first table covers the types whose form changes on the way, the second runs dates
 * under several machine time zones.
 */
import oracledb, { type DbType } from 'oracledb'
import { afterEach, describe, expect, test, vi } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import { connectScripted } from './testing/connectScripted'

const {
  DB_TYPE_BINARY_DOUBLE,
  DB_TYPE_BINARY_FLOAT,
  DB_TYPE_BLOB,
  DB_TYPE_CLOB,
  DB_TYPE_DATE,
  DB_TYPE_INTERVAL_DS,
  DB_TYPE_INTERVAL_YM,
  DB_TYPE_JSON,
  DB_TYPE_NUMBER,
  DB_TYPE_RAW,
  DB_TYPE_TIMESTAMP,
  DB_TYPE_TIMESTAMP_TZ,
  DB_TYPE_VARCHAR,
} = oracledb

afterEach(() => vi.unstubAllEnvs())

/**
 * Every part of a negative interval is negative, down to the nanoseconds, yet the text shows one
 * sign in front: -500_000_000 becomes the .5 in -5 04:03:02.5.
 */
const dayInterval = new oracledb.IntervalDS()
Object.assign(dayInterval, { days: -5, hours: -4, minutes: -3, seconds: -2, fseconds: -500_000_000 })
const yearInterval = new oracledb.IntervalYM()
Object.assign(yearInterval, { years: 1, months: 6 })

// A number stays a number only if a double holds it exactly as written. 9007199254740991 does,
// while 9007199254740993 would turn into 9007199254740992 and so stays text.
test.each<[DbType, unknown, CellValue]>([
  [DB_TYPE_NUMBER, '42', 42],
  [DB_TYPE_NUMBER, '-0.05', -0.05],
  [DB_TYPE_NUMBER, '9007199254740991', 9007199254740991],
  [DB_TYPE_NUMBER, '9007199254740993', '9007199254740993'],
  [DB_TYPE_NUMBER, '-0.3333333333333333333333', '-0.3333333333333333333333'],
  [DB_TYPE_NUMBER, '1.00000000000000000001', '1.00000000000000000001'],
  [DB_TYPE_BINARY_FLOAT, 0.1, 0.1],
  [DB_TYPE_BINARY_DOUBLE, 0.1, 0.1],
  [DB_TYPE_BINARY_DOUBLE, Number.NaN, 'NaN'],
  [DB_TYPE_VARCHAR, '007', '007'],
  [DB_TYPE_CLOB, 'a long text', 'a long text'],
  [DB_TYPE_JSON, '{"id":12345678901234567890}', '{"id":12345678901234567890}'],
  [DB_TYPE_BLOB, 'seven b', '<BLOB 7 bytes>'],
  [DB_TYPE_RAW, '\x01~', '017E'],
  [DB_TYPE_INTERVAL_DS, dayInterval, '-5 04:03:02.5'],
  [DB_TYPE_INTERVAL_YM, yearInterval, '1-06'],
  [DB_TYPE_BLOB, null, null],
  [DB_TYPE_NUMBER, null, null],
])('%s %s arrives as it is stored', async (type, stored, shown) => {
  const { run } = await connectScripted(() => ({ columns: [['V', type]], rows: [[stored]] }))
  expect((await run('SELECT v FROM t')).resultSets).toMatchObject([
    { columns: [{ name: 'V', dataType: type.columnTypeName }], rows: [{ V: shown }] },
  ])
})

describe.each(['UTC', 'Europe/Berlin', 'America/New_York'])('on a machine in %s', (zone) => {
  test.each([
    [DB_TYPE_DATE, '2024-01-15T00:00:00.000Z'],
    // In Berlin this hour doesn't exist.
    [DB_TYPE_DATE, '2024-03-31T02:30:00.000Z'],
    [DB_TYPE_DATE, '0044-03-15T00:00:00.000Z'],
    [DB_TYPE_TIMESTAMP, '2024-03-31T02:30:00.123456Z'],
    [DB_TYPE_TIMESTAMP, '2024-01-15T10:00:00.000000001Z'],
    [DB_TYPE_TIMESTAMP_TZ, '2024-07-01T10:00:00.500Z'],
  ])('%s %s arrives as it is stored', async (type, stored) => {
    // Set before connecting, so that the whole way from wire to text runs in this zone; afterEach
    // restores it.
    vi.stubEnv('TZ', zone)
    const { run } = await connectScripted(() => ({ columns: [['V', type]], rows: [[stored]] }))
    expect((await run('SELECT v FROM t')).resultSets).toMatchObject([{ rows: [{ V: stored }] }])
  })
})

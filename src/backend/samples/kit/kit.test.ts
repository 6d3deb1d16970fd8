/*
 * Checks the sample generator from two sides: that seeded draws follow their weights and bounds,
 * and that seeding a SQLite file neither loses data nor leaves anything beside it. The database
 * tests go through real files, because their subject is what remains on disk after a failure, a
 * lock or a user's change.
 */
import { readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { describe, expect, test } from 'vitest'
import { getSamplesDir } from '@/backend/samples/samplesDir'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { createSeasonalDateSampler, PACK_DAILY_DATES } from './days'
import { buildUsGeoPool } from './hubs'
import { createPrng } from './prng'
import { makeRows } from './rows'
import { isDueForSeeding, readSqliteUserVersion, readTableRowsSafe, seedSqliteAtomic } from './sqliteFile'

isolateStorage()

// Monday weighs 1.05 and Tuesday 1.15 * 1.35 = 1.5525, so Mondays should be about 1.05 / 2.6025 =
// 0.40 of the draws. One decimal allows an error of 0.05, which still tells this from an even 0.5.
test('days are drawn in proportion to weekday and growth', () => {
  const rng = createPrng('days')
  const draw = createSeasonalDateSampler(PACK_DAILY_DATES.slice(0, 2))
  const mondays = makeRows(20_000, () => draw(rng)).filter((day) => day === '2024-01-01')
  expect(mondays.length / 20_000).toBeCloseTo(1.05 / (1.05 + 1.15 * 1.35), 1)
})

// The modes -5 and 40 are moved to 0 and 10; otherwise a square root could get a negative number.
test.each([-5, 3, 40])('a triangular draw with the mode %d stays within its bounds', (mode) => {
  const rng = createPrng('triangle')
  const draws = makeRows(1000, () => rng.triangular(0, mode, 10))
  // Negating the whole condition also catches NaN, which fails both comparisons.
  expect(draws.filter((draw) => !(draw >= 0 && draw <= 10))).toEqual([])
})

test('a pool larger than the list of hubs repeats the heavy ones', () => {
  const repeated = buildUsGeoPool(40).slice(33)
  expect(repeated.map(({ postalCode }) => postalCode).join()).toBe(
    '98101,98101,98101,94105,94105,94105,90012',
  )
})

describe('a generated database', () => {
  // A function, so that the folder is looked up when a test runs, not while the tests are
  // collected.
  const path = () => join(getSamplesDir(), 'pack.sqlite')
  const seed = (script: string, version: number) =>
    seedSqliteAtomic(path(), (database) => database.exec(script), version)

  test('stays as it was when making a new one fails', () => {
    seed("CREATE TABLE t (a); INSERT INTO t VALUES ('old')", 1)
    // The table is created before the nonsense fails, but in the temporary file, which is never
    // renamed.
    expect(() => seed('CREATE TABLE t (a); nonsense', 2)).toThrow('nonsense')
    expect(readTableRowsSafe(path(), 'SELECT a FROM t')).toEqual([{ a: 'old' }])
    expect(readdirSync(getSamplesDir())).toEqual(['pack.sqlite'])
  })

  test('meets no journal of the one before it', () => {
    writeFileSync(`${path()}-journal`, 'left by a killed program')
    seed('CREATE TABLE t (a)', 1)
    expect(readdirSync(getSamplesDir())).toEqual(['pack.sqlite'])
  })

  test('counts as outdated when it is damaged, but not when it is locked', () => {
    writeFileSync(path(), 'This is no database, though it is long enough to have a header.')
    expect(readSqliteUserVersion(path())).toBe(0)

    seed('CREATE TABLE t (a)', 3)
    const other = new Database(path()).exec('BEGIN EXCLUSIVE')
    // A busy error is thrown on, since a 0 would have the user's file replaced.
    expect(() => readSqliteUserVersion(path())).toThrow('locked')
    other.close()
    expect(readSqliteUserVersion(path())).toBe(3)
  })

  test('is made anew by a later version, unless the user has changed a row', () => {
    seed("CREATE TABLE t (a); INSERT INTO t VALUES ('old')", 1)
    new Database(path()).exec('SELECT * FROM t').close()
    // Reading leaves the write count at 2, so only the version decides: 1 < 1 is false, 1 < 2 is
    // true.
    expect([1, 2].map((version) => isDueForSeeding(path(), version))).toEqual([false, true])

    // This third write no longer matches the two of the seeding.
    new Database(path()).exec("UPDATE t SET a = 'mine'").close()
    expect(isDueForSeeding(path(), 2)).toBe(false)
  })
})

/*
 * Checks fetchFullQuery against a SQLite file on disk, and once against a mocked registry for SQL
 * Server. Before each test, a new page's services get a saved connection `c` to a database with
 * one empty table `t`. The `fetch` helper hands that page's registry to the function under test.
 */
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { beforeEach, expect, test, vi } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import type { ProviderRegistry } from '@/providers/registry/providerRegistry'
import type { ResultSet } from '@/shared/data/queryResult'
import { fetchFullQuery } from './fetchFullQuery'

isolateStorage()

let registry: ProviderRegistry
/**
 * Reads `registry` when it is called, so it gets the one that beforeEach has just set.
 */
const fetch = (sql: string, resultSetIndex?: number) =>
  fetchFullQuery(registry, { connectionId: 'c', sql, resultSetIndex })

beforeEach(async () => {
  const { connectionStore, providerRegistry } = createTestPage().services
  registry = providerRegistry
  const filePath = join(getStorageDir(), 'data.db')
  // CREATE TABLE fails where `t` exists already, so each test needs a storage folder without an
  // older data.db.
  new Database(filePath).exec('CREATE TABLE t (id INTEGER)').close()
  await connectionStore.save({ id: 'c', name: 'Data', type: 'sqlite', filePath })
})

test('all rows come, however many the grid shows at once', async () => {
  const numbers = 'WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 3000) SELECT i FROM n'
  expect((await fetch(numbers)).rows).toHaveLength(3000)
})

test('a statement that writes is refused, and a failing one tells why', async () => {
  await expect(fetch('INSERT INTO t VALUES (1) RETURNING *')).rejects.toThrow('read-only')
  // The empty table proves that the refused INSERT did not run before its error.
  expect((await fetch('SELECT * FROM t')).rows).toEqual([])
  await expect(fetch('SELECT * FROM nothing')).rejects.toThrow('nothing')
})

test('of several results it is the one on screen', async () => {
  // The semicolon in quotes belongs to a value. A plain split at semicolons would cut the first
  // statement in two.
  const script = "SELECT 1 AS a, ';' AS b; -- then\nSELECT 2 AS a;"
  expect((await fetch(script)).rows).toEqual([{ a: 1, b: ';' }])
  expect((await fetch(script, 1)).rows).toEqual([{ a: 2 }])
})

test('SQL Server reads a script as a whole, and the result on screen is taken from it', async () => {
  const createSet = (a: number): ResultSet => ({
    columns: [{ name: 'a', dataType: 'int', nullable: true }],
    rows: [{ a }],
    rowCount: 1,
  })
  const resultSets = [createSet(1), createSet(2)]
  // Read before the spies are set, so that the mock can keep the other fields of a genuine result.
  const result = await registry.readQuery({ connectionId: 'c', sql: 'SELECT 1' })
  vi.spyOn(registry, 'getDialect').mockResolvedValue('tsql')
  const read = vi.spyOn(registry, 'readQuery').mockResolvedValue({ ...result, resultSets })
  const sql = 'SELECT 1 AS a SELECT 2 AS a'
  expect(await fetch(sql, 1)).toBe(resultSets[1])
  // The two SELECTs have no semicolon between them, and the text must reach the registry uncut.
  expect(read).toHaveBeenCalledWith(expect.objectContaining({ sql }))
})

test('a script that also writes is not run again, not even for a result that only reads', async () => {
  // Index 1 is a mere SELECT, but running the text again would also repeat the DELETE.
  await expect(fetch('DELETE FROM t; SELECT * FROM t', 1)).rejects.toThrow('run its query by itself')
})

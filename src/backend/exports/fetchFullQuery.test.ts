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
const fetch = (sql: string, ...names: string[]) => {
  const columns = names.map((name) => ({ name, dataType: 'TEXT' }))
  return fetchFullQuery(registry, { connectionId: 'c', sql, columns })
}

beforeEach(async () => {
  const { connectionStore, providerRegistry } = createTestPage().services
  registry = providerRegistry
  const filePath = join(getStorageDir(), 'data.db')
  new Database(filePath).exec('CREATE TABLE t (id INTEGER)').close()
  await connectionStore.save({ id: 'c', name: 'Data', type: 'sqlite', filePath })
})

test('all rows come, however many the grid shows at once', async () => {
  const numbers = 'WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 3000) SELECT i FROM n'
  expect((await fetch(numbers)).rows).toHaveLength(3000)
})

test('a statement that writes is refused, and a failing one tells why', async () => {
  await expect(fetch('INSERT INTO t VALUES (1) RETURNING *')).rejects.toThrow('read-only')
  expect((await fetch('SELECT * FROM t')).rows).toEqual([])
  await expect(fetch('SELECT * FROM nothing')).rejects.toThrow('nothing')
})

test('of several results it is the one on screen, or else the first', async () => {
  const createSet = (name: string): ResultSet => ({
    columns: [{ name, dataType: 'TEXT', nullable: true }],
    rows: [],
    rowCount: 0,
  })
  const resultSets = [createSet('a'), createSet('b')]
  const result = await registry.readQuery({ connectionId: 'c', sql: 'SELECT 1' })
  vi.spyOn(registry, 'readQuery').mockResolvedValue({ ...result, resultSets })
  expect(await fetch('SELECT 1', 'b')).toBe(resultSets[1])
  expect(await fetch('SELECT 1', 'c')).toBe(resultSets[0])
  expect(await fetch('SELECT 1')).toBe(resultSets[0])
})

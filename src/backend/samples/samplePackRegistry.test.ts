/*
 * Tests the sample packs from the outside, through the same workbench requests that a page makes.
 * The tests follow the ZozorUD pack through opening, reopening, deletion and reset, and check its
 * files, saved queries and library status. Storage is isolated and each test gets a new page, so a
 * test has to open the sample itself before relying on it.
 */
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import type { WorkbenchRequests } from '@/bridge/workbench'
import { getSamplesDir } from './samplesDir'

isolateStorage()

const CONNECTION = 'sample-salesdb-sqlite'
const REVENUE_QUERY = 'sample-sq-total-revenue'

let workbench: WorkbenchRequests

beforeEach(() => {
  workbench = createTestPage().workbench
})

/**
 * Keyed by id, so a test can look up a factory query even after it was renamed.
 */
const listQueries = async () =>
  Object.fromEntries((await workbench.savedQueries.list(CONNECTION)).map((query) => [query.id, query]))

test('one click opens ZozorUD, and its saved queries answer with its known figures', async () => {
  const { profile, catalog } = await workbench.connections.openSampleZozorUd()
  expect(profile).toMatchObject({ id: CONNECTION, name: 'ZozorUD (Sample)', isSample: true })
  // Compares names, counts and order, so an extra table would fail too.
  expect(catalog.tables.map(({ name, rowCountEstimate }) => [name, rowCountEstimate])).toEqual([
    ['Customers', 260],
    ['OrderItems', 3600],
    ['Orders', 1600],
    ['Products', 50],
  ])
  // Opening the pack also adds its companion files as connections.
  expect((await workbench.connections.list()).map(({ name }) => name)).toContain('Q4_Targets.xlsx (Sample)')

  const answers: Record<string, unknown> = {}
  for (const { name, sql } of Object.values(await listQueries())) {
    // The largest expected answer has 3087 rows, so this limit cuts none of the counts short.
    const { resultSets } = await workbench.query.execute({ connectionId: CONNECTION, sql, maxRows: 10_000 })
    const rows = resultSets[0]?.rows ?? []
    // A single row is kept whole, to compare its value; a longer answer is reduced to its number
    // of rows.
    answers[name] = rows.length === 1 ? rows[0] : rows.length
    // The monthly figures have to add up to the same 3,987,520.40 that Total Revenue reports, to
    // within half a cent.
    if (name === 'Monthly Revenue Trend') {
      const total = rows.reduce((sum, { Revenue }) => sum + Number(Revenue), 0)
      expect(total).toBeCloseTo(3_987_520.4, 2)
    }
  }
  expect(answers).toEqual({
    'Total Revenue': { 'Total Revenue': 3_987_520.4 },
    'Active Customers': { 'Active Customers': 246 },
    'Total Orders': { 'Total Orders': 1372 },
    'US Customer Locations': 210,
    'Revenue by US State': 38,
    'Monthly Revenue Trend': 35,
    'Revenue by Category & Segment': 20,
    'Revenue Root-Cause Dataset': 3087,
  })
})

test('a sample opened again keeps what was begun in it, whichever way the user comes', async () => {
  const run = async (sql: string) => {
    const { error, resultSets } = await workbench.query.execute({ connectionId: CONNECTION, sql })
    // Returns the error in place of the rows, so a failed final query shows up in the comparison.
    return error ?? resultSets[0]?.rows
  }
  await workbench.samples.open('zozorud')
  // Leaves a transaction open on purpose, while the sample is opened again in three different
  // ways.
  await run('BEGIN; DELETE FROM "Customers"')
  await workbench.connections.openSampleZozorUd()
  await workbench.connections.connect(CONNECTION)
  await workbench.samples.open('zozorud')
  await run('ROLLBACK')
  // Had one of those openings committed the DELETE, the rollback could not bring the 260 customers
  // back.
  expect(await run('SELECT count(*) AS n FROM "Customers"')).toEqual([{ n: 260 }])
})

test('the library tells what became of a pack', async () => {
  const readStatus = async (active?: string) => {
    const { packs, quickFiles } = await workbench.samples.list(active)
    // Gives three statuses: the first pack, then its two companion files.
    return [...packs.slice(0, 1), ...quickFiles].map(({ status }) => status)
  }
  const [pack] = (await workbench.samples.list()).packs
  expect(pack).toMatchObject({ id: 'zozorud', tableCount: 4, status: 'ready' })
  // Size and last connection are left out altogether until the pack is first opened.
  expect(pack).not.toHaveProperty('fileSizeBytes')
  expect(pack).not.toHaveProperty('lastConnectedAt')

  // The spaces show that an id is trimmed before it is looked up.
  const { summary } = await workbench.samples.open(' zozorud ')
  expect(summary).toMatchObject({ status: 'active', fileSizeBytes: expect.any(Number) })
  expect(summary.lastConnectedAt).toBeDefined()
  // Without an active connection id, even the pack just opened counts as created, not active.
  expect(await readStatus()).toEqual(['created', 'created', 'created'])
  expect(await readStatus('sample-regions-csv')).toEqual(['created', 'created', 'active'])
  await workbench.connections.delete(CONNECTION)
  // Deleting the connection returns the pack to ready, while its companion files stay created.
  expect(await readStatus()).toEqual(['ready', 'created', 'created'])
})

test('connecting brings back a deleted database and deleted factory queries, and leaves edited ones', async () => {
  // Opens by connection id here, where other tests use the pack id; both are accepted.
  await workbench.samples.open(CONNECTION)
  // Closes the database first, since some systems refuse to delete a file that is in use.
  await workbench.connections.disconnect(CONNECTION)
  rmSync(join(getSamplesDir(), 'ZozorUD.sqlite'))
  await workbench.savedQueries.delete(REVENUE_QUERY)
  // An edit, unlike the deletion above, has to survive the reconnect.
  await workbench.savedQueries.rename('sample-sq-total-orders', 'My orders')

  expect(await workbench.connections.connect(CONNECTION)).toMatchObject({ ok: true })
  expect(await listQueries()).toMatchObject({
    [REVENUE_QUERY]: { name: 'Total Revenue' },
    'sample-sq-total-orders': { name: 'My orders' },
  })
})

test('a reset restores the factory state and keeps what the user added', async () => {
  await workbench.samples.open('zozorud')
  await workbench.savedQueries.rename(REVENUE_QUERY, 'Money')
  const own = await workbench.savedQueries.save({
    connectionId: CONNECTION,
    name: 'Mine',
    kind: 'sql',
    sql: '',
  })
  const run = (sql: string) => workbench.query.execute({ connectionId: CONNECTION, sql })
  await run('DELETE FROM OrderItems')

  // The reset has to refill the emptied table and undo the rename, yet keep the query under
  // `own.id`, which isn't a factory item.
  const { catalog, summary } = await workbench.samples.reset('zozorud')
  expect(catalog.tables.find(({ name }) => name === 'OrderItems')?.rowCountEstimate).toBe(3600)
  expect(summary.status).toBe('active')
  expect(await listQueries()).toMatchObject({
    [REVENUE_QUERY]: { name: 'Total Revenue' },
    [own.id]: { name: 'Mine' },
  })
})

test('a sample that nobody knows is refused, and a quick file has nothing to reset', async () => {
  await expect(workbench.samples.open('nowhere')).rejects.toThrow('Unknown sample pack "nowhere".')
  // A companion file has an alias, but a reset accepts packs alone and reports it as unknown.
  await expect(workbench.samples.reset('q4-targets')).rejects.toThrow('Unknown sample pack "q4-targets".')
})

test('opening a sample writes over no file of saved queries that it can’t read', async () => {
  const folder = getStorageDir()
  // JSON cut off in the middle, so parsing it fails.
  writeFileSync(join(folder, 'saved-queries.json'), '[{"name": "half a file')
  await workbench.samples.open('zozorud')
  // Folders are skipped, because reading one as text would throw.
  const texts = readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ name }) => readFileSync(join(folder, name), 'utf8'))
  // Looks for the text under any file name, so moving the broken file aside passes as well as
  // leaving it in place.
  expect(texts).toContain('[{"name": "half a file')
})

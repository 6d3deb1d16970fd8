/*
 * Runs the page's data requests from end to end against real files in an isolated storage
 * directory. Before each test a new page gets an SQLite file with three orders and a saved profile
 * 'c' for it, which isn't connected yet. The tests send requests through the workbench and look at
 * the answers, so handlers, stores and providers are covered together.
 */
import { existsSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import type { WorkbenchRequests } from '@/bridge/workbench'

isolateStorage()

let workbench: WorkbenchRequests
let filePath: string

beforeEach(async () => {
  workbench = createTestPage().workbench
  filePath = join(getStorageDir(), 'sales.db')
  // better-sqlite3 creates the file if there is none. This handle is closed again below, before
  // the program opens the file by itself.
  const database = new Database(filePath)
  database.exec(`
    CREATE TABLE orders (id INTEGER PRIMARY KEY, customer TEXT NOT NULL, total REAL);
    INSERT INTO orders VALUES (1, 'Ada', 10.5), (2, 'Bo', NULL), (3, 'Cy', 7);
  `)
  database.close()
  await workbench.connections.save({ id: 'c', name: 'Sales', type: 'sqlite', filePath, authMode: 'none' })
})

/**
 * The table's address, spread into the requests below. A connectionId written after the spread
 * aims the same request at another profile.
 */
const ORDERS = { connectionId: 'c', schema: 'main', tableName: 'orders' }
/**
 * Reads the table back with a query of its own, so a change counts only if it reached the
 * database. Without a result set it gives undefined, which fails the comparison.
 */
const readOrders = async () => {
  const { resultSets } = await workbench.query.execute({
    connectionId: 'c',
    sql: 'SELECT id, customer FROM orders ORDER BY id',
  })
  return resultSets[0]?.rows.map(({ id, customer }) => `${id} ${customer}`)
}

test('a saved file is tested, connected, read, changed and closed', async () => {
  const { connections, query, schema } = workbench
  // This input has no id: a connection can be tested before it's saved.
  expect(await connections.test({ name: 'Sales', type: 'sqlite', filePath })).toMatchObject({ ok: true })
  const connected = await connections.connect('c')
  expect(connected).toMatchObject({ ok: true, catalog: { connectionId: 'c', dialect: 'sqlite' } })
  expect((await connections.list())[0]?.lastConnectedAt).toBeDefined()

  // Two of the three rows come back, so the result is truncated, while the estimate still counts
  // 3.
  const preview = await schema.previewTable({ ...ORDERS, limit: 2 })
  expect(preview.resultSets[0]).toMatchObject({ rowCount: 2, truncated: true, totalRowCountEstimate: 3 })

  const insert = await schema.insertRow({ ...ORDERS, values: { id: 4, customer: 'Di' } })
  expect(insert).toMatchObject({ ok: true, rowsAffected: 1 })
  // Row 1 still holds 'Ada', the value that the edit names as the old one.
  const edit = await query.applyTableEdits({
    ...ORDERS,
    primaryKeyColumns: ['id'],
    updates: [{ primaryKey: { id: 1 }, column: 'customer', oldValue: 'Ada', newValue: 'Eve' }],
  })
  expect(edit).toMatchObject({ ok: true, rowsAffected: 1 })
  expect(await schema.deleteRow({ ...ORDERS, primaryKeyValues: { id: 2 } })).toMatchObject({ ok: true })
  // Shows the three changes together: 1 is renamed, 2 deleted and 4 inserted, while 3 is
  // untouched.
  expect(await readOrders()).toEqual(['1 Eve', '3 Cy', '4 Di'])

  const change = { kind: 'add_column', columnName: 'note', dataType: 'TEXT', nullable: true } as const
  const applied = await schema.applyDdl({ ...ORDERS, operation: change, confirmed: true })
  expect(applied).toMatchObject({ ok: true })
  expect(await schema.getTableDdl('c', 'main', 'orders')).toContain('note')

  expect(await connections.disconnect('c')).toEqual({ ok: true })
  // No query runs under this id. Cancelling it is answered with false and not with an error, even
  // after the disconnect.
  expect(await query.cancel('c', 'any')).toEqual({ cancelled: false })
})

test('a connection that was never opened opens with the first request', async () => {
  expect(await readOrders()).toHaveLength(3)
  expect((await workbench.schema.getCatalog('c')).tables.map(({ name }) => name)).toEqual(['orders'])
})

test('a failing statement is a result, a missing profile a failed request', async () => {
  const { connections, query, schema } = workbench
  const failed = await query.execute({ connectionId: 'c', sql: 'SELECT * FROM nothing' })
  expect(failed.error).toContain('nothing')
  const missing = 'Connection profile "x" not found.'
  expect(await connections.connect('x')).toEqual({ ok: false, error: missing })
  // The execute handler catches nothing, so the error of the lookup rejects the request. The
  // schema requests below turn the same error into a value.
  await expect(query.execute({ connectionId: 'x', sql: 'SELECT 1' })).rejects.toThrow(missing)
  // The request has no queryId, so the answer falls back to 'preview-error'. Its dialect is the
  // fixed one of that fallback and says nothing about the connection.
  expect(await schema.previewTable({ ...ORDERS, connectionId: 'x' })).toMatchObject({
    queryId: 'preview-error',
    dialect: 'tsql',
    sql: '',
    resultSets: [],
    error: missing,
  })
  // What the failed row requests have in common. previewDeleteRow answers with just this, and the
  // others add an empty `columns` or a `rowsAffected` of 0.
  const failure = { ok: false, sqlPreview: '', error: missing }
  const row = { ...ORDERS, connectionId: 'x' }
  expect(await schema.previewInsertRow({ ...row, values: {} })).toEqual({ ...failure, columns: [] })
  expect(await schema.insertRow({ ...row, values: {} })).toEqual({ ...failure, rowsAffected: 0 })
  expect(await schema.previewDeleteRow({ ...row, primaryKeyValues: {} })).toEqual(failure)
  expect(await schema.deleteRow({ ...row, primaryKeyValues: {} })).toEqual({ ...failure, rowsAffected: 0 })
})

test('a file that can not be opened is told, and its profile stays', async () => {
  // Replaces the database under the same path. An SQLite file begins with a fixed header of 100
  // bytes. This text has 48 characters times 40, or 1920 bytes, so it's long enough to hold one
  // but doesn't.
  writeFileSync(filePath, 'This is a shopping list and no database at all. '.repeat(40))
  const result = await workbench.connections.connect('c')
  expect(result).toMatchObject({ ok: false, error: expect.any(String) })
  expect(await workbench.connections.list()).toHaveLength(1)
})

test('after its file is gone, an open connection answers the user, but gives no insight new rows', async () => {
  const { connections, query } = workbench
  const csv = join(getStorageDir(), 'sales.csv')
  writeFileSync(csv, 'id\n1\n')
  // Saved without an id, so the one that the store assigned is taken from the answer.
  const { id: connectionId } = await connections.save({ name: 'Sales', type: 'csv', filePath: csv })
  const asked = { connectionId, sql: 'SELECT * FROM sales' }
  // The first read opens the connection while the file is still there.
  expect(await query.read(asked)).toMatchObject({ resultSets: [{ rows: [{ id: 1 }] }] })
  rmSync(csv)
  // `read` asks for the file after the query has run, so it rejects although the open connection
  // could still answer.
  await expect(query.read(asked)).rejects.toThrow(`File not found: ${csv}`)
  // `execute` makes no such check and still gives the row from before the file was removed.
  expect(await query.execute(asked)).toMatchObject({ resultSets: [{ rows: [{ id: 1 }] }] })
  await connections.disconnect(connectionId)
})

test('a deleted connection takes its saved queries and groups along, and leaves its file', async () => {
  const { connections, savedQueries, library } = workbench
  // Connected first, so that the deletion has an open session to close as well.
  await connections.connect('c')
  await savedQueries.save({ connectionId: 'c', name: 'All', kind: 'sql', sql: 'SELECT 1' })
  await library.createGroup({ connectionId: 'c', category: 'tables', name: 'Mine' })
  expect(await connections.delete('c')).toEqual({ ok: true })
  // The second deletion finds no session, saved work or profile. That isn't an error, only a
  // false.
  expect(await connections.delete('c')).toEqual({ ok: false })
  expect(await connections.list()).toEqual([])
  expect(await savedQueries.list('c')).toEqual([])
  expect((await library.getState('c')).groups).toEqual([])
  expect(existsSync(filePath)).toBe(true)
})

test('a data file is chosen among those of its kind', async () => {
  const { workbench, desktop } = createTestPage()
  // One choice for two dialogs: the second finds none left and gives null.
  desktop.choices.push('/data/a.csv')
  expect(await workbench.connections.pickLocalFile('csv')).toBe('/data/a.csv')
  expect(await workbench.connections.pickLocalFile('mysql')).toBeNull()
  expect(desktop.calls).toMatchObject([
    ['pickFile', { filters: [{ name: 'CSV / TSV Files' }, { name: 'All Files', extensions: ['*'] }] }],
    ['pickFile', { filters: [{ name: 'Supported Data Files' }, { name: 'All Files' }] }],
  ])
})

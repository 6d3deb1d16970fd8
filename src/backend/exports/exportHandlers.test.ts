import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { expect, onTestFinished, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'

isolateStorage()

test.each([
  ['report', 'csv', 'report.csv', 'CSV (Comma-Separated Values) (*.csv)'],
  ['report.csv', 'csv', 'report.csv', 'CSV (Comma-Separated Values) (*.csv)'],
  ['report.XLSX', 'xlsx', 'report.XLSX.xlsx', 'Excel Workbook (*.xlsx)'],
] as const)('%s as %s is proposed as %s', async (name, format, defaultPath, filter) => {
  const { workbench, desktop } = createTestPage()
  desktop.choices.push(['/tmp/chosen'])
  expect(await workbench.export.pickSavePath(name, format)).toBe('/tmp/chosen')
  expect(await workbench.export.pickSavePath(name, format)).toBeNull()
  expect(desktop.calls[0]).toEqual([
    'pickSavePath',
    { title: 'Export results', defaultPath, filters: [{ name: filter, extensions: [format] }] },
  ])
})

test('a full export runs the query again, unless that could change data', async () => {
  const { workbench, desktop, services } = createTestPage()
  const source = join(getStorageDir(), 'data.db')
  new Database(source).exec('CREATE TABLE t (id INTEGER); INSERT INTO t VALUES (1), (2)').close()
  await services.connectionStore.save({ id: 'c', name: 'Data', type: 'sqlite', filePath: source })
  const filePath = join(getStorageDir(), 'out.csv')
  const run = (sql: string) =>
    workbench.export.run({
      connectionId: 'c',
      sql,
      rows: [{ id: 1 }],
      format: 'csv',
      scope: 'full_query',
      filePath,
      openAfterExport: true,
    })

  expect(await run('DELETE FROM t RETURNING id')).toMatchObject({
    ok: false,
    error: expect.stringContaining('read-only'),
  })
  expect(existsSync(filePath)).toBe(false)
  expect(desktop.calls).toEqual([])

  expect(await run('SELECT id FROM t')).toEqual({ ok: true, filePath, rowsExported: 2, bytesWritten: 10 })
  expect(readFileSync(filePath, 'utf8')).toBe('id\r\n1\r\n2\r\n')
  expect(desktop.calls).toEqual([['openPath', filePath]])
})

describeWithMariadb('an SQL script of a MySQL table', (server) => {
  test('runs there and gives the same rows', async () => {
    const { workbench, services } = createTestPage()
    onTestFinished(() => services.providerRegistry.disconnectAll())
    await workbench.connections.save({ id: 'c', name: 'Shop', type: 'mysql', ...server })
    const run = async (sql: string) => {
      const { error, resultSets } = await workbench.query.execute({ connectionId: 'c', sql })
      expect(error).toBeUndefined()
      return resultSets.at(-1)
    }
    const before = await run(String.raw`
      CREATE DATABASE shop; USE shop;
      CREATE TABLE t (note text, day date, at datetime(6), stamp timestamp NULL, price decimal(30, 2), bits bit(64),
        place point);
      INSERT INTO t VALUES
        ('ends in \\', '2024-02-29', '2024-02-29 10:30:00.000123', '2024-01-15 08:00:00', 1e20, ~0,
          ST_GeomFromText('POINT(10.75 59.9)', 4326)),
        ('\'); DROP TABLE t; -- \0\r\n', NULL, '2024-01-15', NULL, -0.5, 1, NULL),
        ('2024-01-15T00:00:00.000Z', NULL, NULL, NULL, NULL, NULL, POINT(1, 2));
      SELECT * FROM t`)
    const filePath = join(getStorageDir(), 'out.sql')
    const { columns, rows } = before ?? {}
    await workbench.export.run({
      connectionId: 'c',
      format: 'sql',
      scope: 'current_page',
      tableName: 't',
      columns,
      rows,
      filePath,
    })
    expect(await run(`USE shop; TRUNCATE t; ${readFileSync(filePath, 'utf8')} SELECT * FROM t`)).toEqual(
      before,
    )
  })
})

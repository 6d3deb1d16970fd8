import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'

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

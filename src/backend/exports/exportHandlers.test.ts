/*
 * Tests the export requests through a whole test page, from the proposed file name to a script
 * that is replayed in a database. The tests call the workbench as a client would and look at the
 * reply, at the file on disk and at the calls that the fake desktop recorded. The last group needs
 * a MariaDB server and compares a table's rows before and after a round trip through an exported
 * script.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { expect, onTestFinished, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'

isolateStorage()

// The third case shows that the extension is compared with regard to case: 'report.XLSX' doesn't
// end in '.xlsx', so the extension is added once more.
test.each([
  ['report', 'csv', 'report.csv', 'CSV (Comma-Separated Values) (*.csv)'],
  ['report.csv', 'csv', 'report.csv', 'CSV (Comma-Separated Values) (*.csv)'],
  ['report.XLSX', 'xlsx', 'report.XLSX.xlsx', 'Excel Workbook (*.xlsx)'],
] as const)('%s as %s is proposed as %s', async (name, format, defaultPath, filter) => {
  const { workbench, desktop } = createTestPage()
  desktop.choices.push('/tmp/chosen')
  expect(await workbench.export.pickSavePath(name, format)).toBe('/tmp/chosen')
  // The single choice pushed above is used up by the first call, so this one finds none and gives
  // null.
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
  // Only one row is at hand while the table holds two, so the row count in the reply tells which
  // of the two sources was written.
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

  // The refusal comes while the rows are fetched, before a writer starts, which is why no file
  // exists afterwards and nothing is opened.
  expect(await run('DELETE FROM t RETURNING id')).toMatchObject({
    ok: false,
    error: expect.stringContaining('read-only'),
  })
  expect(existsSync(filePath)).toBe(false)
  expect(desktop.calls).toEqual([])

  // The ten bytes are 'id' and two digits, each with a line end of two bytes: 4 + 3 + 3.
  expect(await run('SELECT id FROM t')).toEqual({ ok: true, filePath, rowsExported: 2, bytesWritten: 10 })
  expect(readFileSync(filePath, 'utf8')).toBe('id\r\n1\r\n2\r\n')
  expect(desktop.calls).toEqual([['openPath', filePath]])
})

describeWithMariadb('an SQL script of a MySQL table', (server) => {
  test('gives the same rows in a copy of its database', async () => {
    const { workbench, services } = createTestPage()
    onTestFinished(() => services.providerRegistry.disconnectAll())
    await workbench.connections.save({ id: 'c', name: 'Shop', type: 'mysql', ...server })
    const run = async (sql: string) => {
      const { error, resultSets } = await workbench.query.execute({ connectionId: 'c', sql })
      expect(error).toBeUndefined()
      // A script gives several result sets, and only the last one, from the final SELECT, matters
      // here.
      return resultSets.at(-1)
    }
    const table = `CREATE TABLE t (id int AUTO_INCREMENT PRIMARY KEY, parent int REFERENCES t (id), note text,
      day date, at datetime(6), stamp timestamp NOT NULL, price decimal(30, 2), bits bit(64), place point)`
    // The rows are hard to replay on purpose: an id of 0 in an AUTO_INCREMENT column, a parent
    // that is inserted after its child, a zero date, backslashes and quotes in texts, and
    // timestamps typed under a time zone of +02:00.
    const before = await run(String.raw`
      SET time_zone = '+02:00', sql_mode = 'NO_AUTO_VALUE_ON_ZERO', foreign_key_checks = 0;
      CREATE DATABASE shop; USE shop; ${table};
      INSERT INTO t VALUES
        (0, 2, 'ends in \\', '2024-02-29', '2024-02-29 10:30:00.000123', '2024-10-27 00:30:00', 1e20, ~0,
          ST_GeomFromText('POINT(10.75 59.9)', 4326)),
        (2, 2, '\'); DROP TABLE t; -- \0\r\n', NULL, '2024-01-15', 0, -0.5, 1, NULL),
        (3, 0, '2024-01-15T00:00:00.000Z', '0000-00-00', NULL, '2024-07-01 08:00:00', NULL, NULL, POINT(1, 2));
      SELECT * FROM t`)
    const filePath = join(getStorageDir(), 'out.sql')
    const { columns, rows } = before ?? {}
    await workbench.export.run({
      connectionId: 'c',
      format: 'sql',
      scope: 'current_page',
      tableSchema: 'shop',
      tableName: 't',
      columns,
      rows,
      filePath,
    })
    // The script runs under a strict mode with foreign keys checked, so it has to relax these
    // settings itself and put them back; isRestored is 1 only if both are in force again. The copy
    // has another name than the exported schema, so the INSERTs must not name 'shop'.
    const after = await run(`CREATE DATABASE shop_copy; USE shop_copy; ${table};
      SET sql_mode = 'TRADITIONAL', foreign_key_checks = 1; ${readFileSync(filePath, 'utf8')}
      SELECT *, @@sql_mode LIKE '%TRADITIONAL%' AND @@foreign_key_checks AS isRestored FROM t`)
    expect(after?.rows).toEqual(rows?.map((row) => ({ ...row, isRestored: 1 })))
    expect(after?.rows).toHaveLength(3)
  })
})

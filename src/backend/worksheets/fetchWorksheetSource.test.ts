/*
 * Runs source requests against a real SQLite file through the test page, and against stubs where
 * no real source can serve. The cases cover the row limit, sorting, filters and the refusal of
 * statements that write. Failures are expected as replies with ok false, not as rejections.
 */
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { expect, test, vi } from 'vitest'
import type { ReadableSource } from '@/backend/data/routeConnection'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { fetchWorksheetSource } from './fetchWorksheetSource'

isolateStorage()

test('tables and queries are read up to their limit, and nothing that writes is run', async () => {
  const { workbench, services } = createTestPage()
  const filePath = join(getStorageDir(), 'data.db')
  // The table is filled over a connection of its own, which is closed before the program opens the
  // file.
  new Database(filePath)
    .exec('CREATE TABLE t (id INTEGER PRIMARY KEY); INSERT INTO t VALUES (1), (2), (3)')
    .close()
  await services.connectionStore.save({ id: 'c', name: 'Data', type: 'sqlite', filePath })
  const { fetchSource } = workbench.worksheets
  const query = (sql: string) => fetchSource({ connectionId: 'c', sourceKind: 'sql', sql })

  expect(await query('DELETE FROM t')).toMatchObject({
    ok: false,
    rows: [],
    error: expect.stringContaining('read-only'),
  })
  expect(await query(' ')).toMatchObject({ error: 'SQL query is required for SQL source refresh.' })
  // Reflect.apply gets a call without arguments past the type checker, so the handler has to cope
  // with a missing request.
  expect(await Reflect.apply(fetchSource, undefined, [])).toMatchObject({
    error: 'Connection ID is required to fetch worksheet data.',
  })
  expect(await query('SELECT nope FROM t')).toMatchObject({
    ok: false,
    error: expect.stringContaining('nope'),
  })
  expect(await query('SELECT count(*) AS n FROM t')).toMatchObject({
    ok: true,
    rows: [{ n: 3 }],
    truncated: false,
  })
  // The separate argument 2.9 outranks maxRows 1 and is rounded down to 2. Of ids 1 to 3, sorted
  // downwards, 3 and 2 are returned, and the total of 3 marks the reply as truncated.
  const sortBy = [{ column: 'id', direction: 'DESC' as const }]
  expect(
    await fetchSource({ connectionId: 'c', sourceKind: 'table', tableName: 't', sortBy, maxRows: 1 }, 2.9),
  ).toEqual({
    ok: true,
    columns: [{ name: 'id', dataType: 'INTEGER' }],
    rows: [{ id: 3 }, { id: 2 }],
    key: ['id'],
    truncated: true,
    totalAvailableRows: 3,
  })
  // Neither column exists. Both sort keys have to be dropped, while the descending id behind them
  // still applies.
  const lost = ['gone', 'lost'].map((column) => ({ column, direction: 'ASC' as const }))
  expect(
    await fetchSource({
      connectionId: 'c',
      sourceKind: 'table',
      tableName: 't',
      sortBy: [...lost, ...sortBy],
    }),
  ).toMatchObject({ ok: true, rows: [{ id: 3 }, { id: 2 }, { id: 1 }] })

  // The filter works on rows already fetched: three arrive, >1 leaves two, and so the reply counts
  // as truncated. The hidden x is missing from the columns.
  const filteredBy = (id: string) => {
    const columnFilters = [{ id, value: '>1' }]
    const shown = {
      sorting: [{ id: 'id', desc: true }],
      columnFilters,
      globalFilter: '',
      visibleColumnNames: [],
    }
    return fetchSource({
      connectionId: 'c',
      sourceKind: 'sql',
      sql: 'SELECT id, 1 AS x FROM t',
      shown,
      hiddenColumns: ['x'],
    })
  }
  expect(await filteredBy('id')).toMatchObject({
    columns: [{ name: 'id' }],
    rows: [{ id: 3 }, { id: 2 }],
    truncated: true,
  })
  // A filter on a column that the result lacks is an error that names the column; it isn't
  // silently skipped.
  expect(await filteredBy('gone')).toMatchObject({ ok: false, error: expect.stringContaining('"gone"') })
  // Disconnects before the hook after the test deletes the folder with the database file.
  await services.providerRegistry.disconnect('c')
})

test('the query of a connection that is still closed is checked in its own dialect', async () => {
  const { workbench, services } = createTestPage()
  // A host under .invalid never resolves, so an answer about read-only shows that the check came
  // before any attempt to connect.
  await services.connectionStore.save({ id: 'c', name: 'Server', type: 'sqlserver', host: 'nowhere.invalid' })
  // In SQL Server the brackets enclose the name a', and DELETE is a second statement. Read without
  // bracket quoting, the apostrophe would open a string that swallows the DELETE.
  const sql = "SELECT 1 AS [a']; DELETE FROM t --']"
  const reply = await workbench.worksheets.fetchSource({ connectionId: 'c', sourceKind: 'sql', sql })
  expect(reply).toMatchObject({ ok: false, error: expect.stringContaining('read-only') })
})

test('a staged table is selected from its sandbox, and a closed sandbox says what to do', async () => {
  const { services } = createTestPage()
  // The stub fails in the way of a closed session, yet its recorded call still shows the SQL that
  // was built.
  const readQuery = vi
    .fn<ReadableSource['readQuery']>()
    .mockRejectedValue(new Error('Session is closed or does not exist.'))
  const sandbox = { getDialect: vi.fn(), readQuery }
  const reply = await fetchWorksheetSource(
    { ...services, routeConnection: () => sandbox },
    {
      connectionId: 'federation:1',
      sourceKind: 'table',
      tableName: ' a"b ',
      sortBy: [{ column: 'x', direction: 'DESC' }],
    },
    80_000,
  )
  // The name is trimmed and its quote doubled, and the 80,000 rows asked for are cut to 50,000.
  expect(readQuery.mock.calls[0]?.[0]).toMatchObject({
    sql: 'SELECT * FROM "a""b" ORDER BY "x" DESC',
    maxRows: 50_000,
  })
  expect(reply).toMatchObject({ error: expect.stringContaining('Reopen the Cross-Source Sandbox') })
})

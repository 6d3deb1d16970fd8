/*
 * Tests the registry from the outside, mostly against real SQLite files, with a fake store of
 * saved connections and spies on the provider. The first group follows a connection through
 * sharing, replacement, failure and closing. The others cover previews, table texts, row changes
 * and schema changes. Spies without a mocked result still call the real provider, so counting
 * calls doesn't alter what happens. Each setup makes its own file and registry, which is closed
 * when the test finishes.
 */
import { renameSync, rmSync, writeFileSync } from 'node:fs'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import type { DataSourceProvider } from '@/providers/dataSourceProvider'
import { LocalFilesProvider } from '@/providers/localFiles/localFilesProvider'
import { SqliteProvider } from '@/providers/sqlite/sqliteProvider'
import { describeProfile, makeDatabaseFile } from '@/providers/sqlite/testing/testDatabase'
import { eventually } from '@/providers/testing/eventually'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { SchemaDdlOperation } from '@/shared/data/schemaDdl'
import { ProviderRegistry } from './providerRegistry'

/** A registry with one saved connection, called "test", to a SQLite file. */
const setUp = (
  sql: string,
  options: Partial<ConnectionProfile> = {},
  provider: DataSourceProvider = new SqliteProvider(),
) => {
  const profile = describeProfile(makeDatabaseFile(sql), options)
  // Any other id gives null, as an unsaved connection would. The functions are mocks, so a test
  // can swap the profile or the secrets while the registry is in use.
  const saved = {
    get: vi.fn(async (id: string) => (id === profile.id ? profile : null)),
    getSecrets: vi.fn(
      async (): Promise<ConnectionSecrets> => ({ password: 'stored', sshPassword: 'stored too' }),
    ),
    touchLastConnected: vi.fn(async () => {}),
  }
  const connect = vi.spyOn(provider, 'connect')
  const registry = new ProviderRegistry(saved, { [profile.type]: async () => provider })
  onTestFinished(() => registry.disconnectAll())
  return { registry, provider, connect, saved, profile }
}

const T = { connectionId: 'test', schema: 'main', tableName: 't' }

describe('connections', () => {
  test('a data source loads its provider itself; an unknown one is refused', async () => {
    const { saved, profile } = setUp('CREATE TABLE t (id)')
    const registry = new ProviderRegistry(saved)
    onTestFinished(() => registry.disconnectAll())
    expect((await registry.connectById(profile.id)).tables).toHaveLength(1)
    const unknown = new ProviderRegistry(saved, {})
    await expect(unknown.connectById(profile.id)).rejects.toThrow('Unsupported data source type: sqlite')
  })

  test('requests that come at once open an idle connection once', async () => {
    const { registry, connect, saved } = setUp('CREATE TABLE t AS SELECT 1 AS id')
    // Nothing is awaited between the four calls, so the later ones find the first one's opening
    // still under way and wait for the same promise. That is why the catalogs are the same object
    // and the time of use is noted once.
    const [catalog, connected, preview, query] = await Promise.all([
      registry.getCatalog('test'),
      registry.connectById('test'),
      registry.previewTable(T),
      registry.executeQuery({ connectionId: 'test', sql: 'SELECT * FROM t' }),
    ])
    expect(connected).toBe(catalog)
    expect([preview.resultSets[0]?.rowCount, query.resultSets[0]?.rowCount]).toEqual([1, 1])
    expect(connect).toHaveBeenCalledTimes(1)
    expect(saved.touchLastConnected).toHaveBeenCalledTimes(1)
  })

  test.each([
    ['password authentication failed', 'Sign in to "test" to load its data.'],
    ['connect ECONNREFUSED 127.0.0.1:5432', 'The server of test can’t be reached.'],
    ['Connection terminated due to connection timeout', 'The server of test can’t be reached.'],
    ['timeout exceeded when trying to connect', 'The server of test can’t be reached.'],
    ['Failed to connect to db:1433 in 15000ms', 'The server of test can’t be reached.'],
  ])('data of a server without a stored password that says "%s" fails with "%s"', async (said, told) => {
    // The provider is still the SQLite one, with its connect mocked. Without lastConnectedAt, the
    // registry would ask for a sign-in before it tried to connect, and the server's messages would
    // play no part.
    const server = { type: 'postgres', name: 'test', username: 'me', lastConnectedAt: '2026-01-01' } as const
    const { registry, connect, saved } = setUp('CREATE TABLE t (id)', server)
    // With no stored password, an error that doesn't mean a silent server turns into the request
    // to sign in.
    saved.getSecrets.mockResolvedValue({})
    connect.mockRejectedValue(new Error(said))
    await expect(registry.getCatalog('test')).rejects.toThrow(told)
  })

  test('data whose file was never located says so', async () => {
    const { registry } = setUp('CREATE TABLE t (id)', { name: 'Shop', filePath: undefined })
    await expect(registry.getCatalog('test')).rejects.toThrow(
      'Locate the data file of "Shop" to load its data.',
    )
  })

  test('who connects again shares the open connection with its transaction, and sees the tables anew', async () => {
    const { registry, provider, connect } = setUp('CREATE TABLE t (id)')
    await registry.connectById('test')
    await registry.executeQuery({ connectionId: 'test', sql: 'BEGIN; CREATE TABLE mine (id)' })
    // The second table is uncommitted, so it can only be seen if the catalog is read in the
    // session that created it.
    expect((await registry.connectById('test')).tables).toHaveLength(2)
    expect(connect).toHaveBeenCalledOnce()
    expect(registry.listSessions()).toMatchObject([{ connectionId: 'test', isInTransaction: true }])

    // Replacing the connection now would lose the open transaction, so the error of the catalog
    // read is passed on instead.
    const getCatalog = vi.spyOn(provider, 'getCatalog').mockRejectedValueOnce(new Error('Busy'))
    await expect(registry.connectById('test')).rejects.toThrow('Busy')
    await registry.executeQuery({ connectionId: 'test', sql: 'COMMIT' })
    expect(registry.listSessions()).toMatchObject([{ isInTransaction: false }])
    // After the COMMIT, the same kind of failure leads to a new connection. The mock rejects only
    // once, so the catalog read after reopening succeeds, and the committed table is still there.
    getCatalog.mockRejectedValueOnce(new Error('The line is dead'))
    expect((await registry.connectById('test')).tables).toHaveLength(2)
    expect(connect).toHaveBeenCalledTimes(2)
  })

  test('the first statement after a change of the profile goes where the profile says', async () => {
    const { registry, saved, profile } = setUp('CREATE TABLE here (id)')
    await registry.connectById('test')
    const filePath = makeDatabaseFile('CREATE TABLE there (id)')
    // The changed updatedAt marks the open connection as outdated. A new filePath with the old
    // time would go unnoticed.
    saved.get.mockResolvedValue({ ...profile, filePath, updatedAt: '2026-02-02T00:00:00.000Z' })
    const result = await registry.executeQuery({
      connectionId: 'test',
      sql: 'SELECT name FROM sqlite_schema',
    })
    expect(result.resultSets[0]?.rows).toEqual([{ name: 'there' }])
    expect((await registry.getCatalog('test')).tables).toMatchObject([{ name: 'there' }])
  })

  test('a file that is replaced or edited by another program is read anew, and a refresh says when it is gone', async () => {
    const { registry, profile } = setUp("CREATE TABLE t AS SELECT 'old' AS v")
    const path = profile.filePath ?? ''
    // Returns either the error's text or the values of v, so one helper serves both successful and
    // refused statements.
    const read = async (sql = 'SELECT * FROM t') => {
      const { resultSets, error } = await registry.executeQuery({ connectionId: 'test', sql })
      return error ?? resultSets[0]?.rows.map(({ v }) => v)
    }
    expect(await read()).toEqual(['old'])
    await read('BEGIN')
    // The rename puts another file at the same path, while the open connection still holds the old
    // one.
    renameSync(makeDatabaseFile("CREATE TABLE t AS SELECT 'new' AS v"), path)
    // Nobody takes away an open transaction.
    expect(await read()).toEqual(['old'])
    expect(await read('UPDATE t SET v = 1')).toMatch('moved, deleted or replaced')
    await read('ROLLBACK')
    // The rollback frees the connection to be replaced, so this read opens the file now found at
    // the path.
    expect(await read()).toEqual(['new'])

    rmSync(path)
    // A file that is merely gone doesn't cost the user the open connection; only the explicit
    // refresh on the next line reports it.
    expect(await read()).toEqual(['new'])
    await expect(registry.getCatalog('test', true)).rejects.toThrow(`File not found: ${path}`)
    await registry.disconnect('test')
    await registry.requireFile('test')
    expect(registry.isConnected('test')).toBe(false)
  })

  test('a copied file is copied again once it has changed, unless the user has changed the copy', async () => {
    const { registry, connect, profile } = setUp('', { type: 'csv' }, new LocalFilesProvider('csv'))
    const write = (text: string) => writeFileSync(profile.filePath ?? '', text)
    const countRows = async () => {
      const preview = await registry.previewTable({ ...T, tableName: 'test' })
      return preview.resultSets[0]?.rowCount
    }
    write('id\n1\n')
    expect(await countRows()).toBe(1)
    write('id\n1\n2\n')
    // The three previews come at once after the change but share one new copy, so connect has been
    // called twice in total: for the first copy and for this one.
    expect(await Promise.all([countRows(), countRows(), countRows()])).toEqual([2, 2, 2])
    expect(connect).toHaveBeenCalledTimes(2)

    const run = (sql: string) => registry.executeQuery({ connectionId: 'test', sql })
    // This statement fails as a whole and leaves the copy as it was, so the file may still be
    // copied again and its third row appears.
    expect((await run('CREATE TABLE mine AS SELECT nothing')).error).toBeDefined()
    write('id\n1\n2\n3\n')
    expect(await countRows()).toBe(3)

    // Here the first statement succeeds before the second fails, so the copy now holds a table of
    // the user's. Copying again would destroy it, hence the count stays 3 although the file has
    // one row left.
    expect((await run('CREATE TABLE mine AS SELECT 1 AS id; SELECT nothing')).error).toBeDefined()
    write('id\n1\n')
    expect(await countRows()).toBe(3)
  })

  test('a server that never answers holds up neither the corrected connection nor its end', async () => {
    const { registry, provider, connect, profile } = setUp('CREATE TABLE t (id)')
    // This promise settles only through the signal, so the test would hang if the registry didn't
    // abort the attempt.
    const waitForEver: typeof provider.connect = (_profile, _secrets, signal) =>
      new Promise((_resolve, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))
    connect.mockImplementationOnce(waitForEver)
    const mistyped = registry.connect(profile)
    // The expectation is attached before the abort happens; otherwise the rejection would for a
    // moment have no handler.
    const refused = expect(mistyped).rejects.toThrow('The connection was changed while it was being opened.')
    // The correction must wait until connect is really running. An earlier abort would stop the
    // first attempt before it, and the corrected connection would then get the endless mock.
    await eventually(() => expect(connect).toHaveBeenCalledTimes(1))
    const corrected = { ...profile, updatedAt: '2026-02-02T00:00:00.000Z' }
    expect((await registry.connect(corrected)).tables).toHaveLength(1)
    await refused
    expect(registry.getActiveProfile('test')).toBe(corrected)

    connect.mockImplementationOnce(waitForEver)
    // The profile with its old updatedAt differs from the corrected one that is open, so this
    // closes that connection and makes the third call of connect, which hangs again.
    const closed = expect(registry.connect(profile)).rejects.toThrow('The connection was closed.')
    await eventually(() => expect(connect).toHaveBeenCalledTimes(3))
    await registry.disconnect('test')
    await closed
    expect([registry.isConnected('test'), provider.connections.size]).toEqual([false, 0])
  })

  test('a catalog that can not be read leaves nothing open, and the next try starts anew', async () => {
    const { registry, provider, saved } = setUp('CREATE TABLE t (id)')
    vi.spyOn(provider, 'getCatalog').mockRejectedValueOnce(new Error('Unreadable'))
    // Both requests share one opening, so the single mocked rejection reaches both.
    const results = await Promise.allSettled([registry.getCatalog('test'), registry.getCatalog('test')])
    expect(results).toMatchObject([
      { reason: { message: 'Unreadable' } },
      { reason: { message: 'Unreadable' } },
    ])
    expect([registry.isConnected('test'), provider.connections.size]).toEqual([false, 0])
    // The use is noted only after the catalog has been read.
    expect(saved.touchLastConnected).not.toHaveBeenCalled()
    expect((await registry.getCachedCatalog('test'))?.tables).toHaveLength(1)
  })

  test('a connection that is not saved is named; cancelling connects nothing', async () => {
    const { registry, connect } = setUp('')
    await expect(registry.connectById('gone')).rejects.toThrow('Connection profile "gone" not found.')
    expect(await registry.getCachedCatalog('gone')).toBeNull()
    expect(await registry.cancelQuery('test', 'query')).toBe(false)
    expect(connect).not.toHaveBeenCalled()
  })

  test('a test takes the secrets that it is not given from the saved connection', async () => {
    const { registry, provider } = setUp('')
    const testConnection = vi.spyOn(provider, 'testConnection')
    // The empty password counts as given and is kept, while the missing sshPassword is filled in
    // from the store.
    await registry.testConnection({ id: 'test', name: 'Test', type: 'sqlite', password: '' })
    expect(testConnection.mock.lastCall).toMatchObject([{ password: '', sshPassword: 'stored too' }])
    // Without an id there is no saved connection to take a secret from.
    await registry.testConnection({ name: 'New', type: 'sqlite' })
    expect(testConnection.mock.lastCall?.[0].password).toBeUndefined()
  })
})

// A limit of 0 asks for all rows. Page 3 of 500 skips 1000 rows and finds the last 200, which
// gives the exact total of 1200. With no options the page of 500 doesn't reach the end, so the
// estimate is told. A page past the end has no rows, and its total is the 5000 skipped.
test.each([
  [{ limit: 0 }, 0, 1200, 1200],
  [{ limit: 500, page: 3 }, 1000, 200, 1200],
  [{ limit: 600, page: 2 }, 600, 600, 1200],
  [{}, 0, 500, 9800],
  [{ limit: 5000, page: 2 }, undefined, 0, 5000],
])('a preview with %o starts after %s rows and tells the total', async (page, before, rowCount, total) => {
  const { registry } = setUp(`CREATE TABLE t AS
    WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n LIMIT 1200) SELECT i FROM n`)
  const catalog = await registry.getCatalog('test')
  // The estimate is wrong on purpose: 9800 against 1200 real rows shows whether a total was
  // counted or estimated. The registry keeps using this same catalog object, so the change reaches
  // the preview.
  for (const table of catalog.tables) table.rowCountEstimate = 9800
  const result = await registry.previewTable({ ...T, ...page, sortBy: [{ column: 'i', direction: 'ASC' }] })
  expect(result.resultSets).toMatchObject([{ rowCount, totalRowCountEstimate: total }])
  // The column i counts from 0, so its first value equals the number of rows skipped.
  expect(result.resultSets[0]?.rows[0]?.i).toBe(before)
})

test('all rows of a table that can not be shown are refused before they are read', async () => {
  const { registry, provider } = setUp('CREATE TABLE t (id INTEGER); INSERT INTO t VALUES (1)')
  const readQuery = vi.spyOn(provider, 'readQuery')
  // The refusal goes by the estimate, so one real row is enough for the test.
  for (const table of (await registry.getCatalog('test')).tables) table.rowCountEstimate = 1e8
  await expect(registry.previewTable({ ...T, limit: 0 })).rejects.toThrow('too large to show')
  expect(readQuery).not.toHaveBeenCalled()
  // The default page is limited, so the same estimate doesn't stand in its way.
  expect((await registry.previewTable(T)).resultSets[0]?.rows).toEqual([{ id: 1 }])
})

test('the text of a table is the cached one, that of a view the stored one', async () => {
  const { registry, provider } = setUp('CREATE TABLE t (id INT); CREATE VIEW v AS SELECT 1')
  const getTableDdl = vi.spyOn(provider, 'getTableDdl')
  // An empty schema and a name with spaces and another case still find the table.
  expect(await registry.getTableDdl('test', '', ' T ')).toBe('CREATE TABLE t (id INT);')
  expect(getTableDdl).not.toHaveBeenCalled()
  expect(await registry.getTableDdl('test', 'main', 'v')).toBe('CREATE VIEW v AS SELECT 1;')
})

describe('rows', () => {
  // Twice is a generated column, which SQLite computes itself and which can't be inserted.
  const SCHEMA = `CREATE TABLE t (Id INTEGER PRIMARY KEY, Name TEXT NOT NULL, Twice AS (Id * 2));
    INSERT INTO t VALUES (1, 'one'); CREATE VIEW v AS SELECT * FROM t`

  test('are inserted and deleted by the names of the catalog, which goes on counting', async () => {
    const { registry } = setUp(SCHEMA)
    const countRows = async () => (await registry.getCatalog('test')).tables[0]?.rowCountEstimate
    // The keys differ in case from the catalog's names. The 9 for the generated column is dropped,
    // and the row comes back with 2 * 2 = 4.
    const values = { name: 'two', twice: 9 }
    expect(await registry.previewInsertRow({ ...T, values })).toEqual({
      ok: true,
      sqlPreview: `INSERT INTO "t" ("Name") VALUES ('two');`,
      columns: ['Name'],
    })
    expect(await registry.insertTableRow({ ...T, values })).toMatchObject({
      ok: true,
      insertedRow: { Id: 2, Name: 'two', Twice: 4 },
    })
    expect(await countRows()).toBe(2)

    const primaryKeyValues = { ID: 2 }
    expect(await registry.previewDeleteRow({ ...T, primaryKeyValues })).toEqual({
      ok: true,
      sqlPreview: 'DELETE FROM "t" WHERE "Id" = 2;',
    })
    // The second deletion finds no row and still succeeds, but must not lower the count again: it
    // stays 1.
    for (const rowsAffected of [1, 0]) {
      expect(await registry.deleteTableRow({ ...T, primaryKeyValues })).toMatchObject({
        ok: true,
        rowsAffected,
      })
      expect(await countRows()).toBe(1)
    }
  })

  test('that the table refuses name the column', async () => {
    const { registry } = setUp(SCHEMA)
    expect(await registry.insertTableRow({ ...T, values: { name: null } })).toMatchObject({
      ok: false,
      failedColumn: 'Name',
    })
    expect(await registry.insertTableRow({ ...T, values: { nickname: 'x' } })).toMatchObject({
      ok: false,
      error: 'Unknown column "nickname" on target table.',
    })
  })

  // The object inherits a working SQLite provider and hides just two members, so it can still
  // connect and read but has no row editor.
  const readOnlySource: DataSourceProvider = Object.create(new SqliteProvider(), {
    type: { value: 'csv' },
    rowEditor: { value: undefined },
  })
  test.each([
    ['a view', {}, undefined, 'Cannot insert rows into a view.', 'Cannot delete rows from a view.'],
    [
      'a read-only connection',
      { readOnly: true },
      undefined,
      'This connection is configured as read-only; inserting rows is disabled.',
      'This connection is configured as read-only; deleting rows is disabled.',
    ],
    [
      'a read-only source',
      {},
      readOnlySource,
      'Inserting rows is not supported for read-only csv data sources.',
      'Deleting rows is not supported for read-only csv data sources.',
    ],
  ])('of %s are left alone', async (_what, options, provider, insertError, deleteError) => {
    const { registry } = setUp(SCHEMA, options, provider)
    // All cases aim at the view, so the messages also show the order of the checks: a read-only
    // connection or source is named before the view is.
    const insert = { ...T, tableName: 'v', values: { Name: 'x' } }
    const refusal = { ok: false, error: insertError, sqlPreview: '' }
    expect(await registry.previewInsertRow(insert)).toEqual({ ...refusal, columns: [] })
    expect(await registry.insertTableRow(insert)).toEqual({ ...refusal, rowsAffected: 0 })
    const removal = { ...T, tableName: 'v', primaryKeyValues: { Id: 1 } }
    expect(await registry.previewDeleteRow(removal)).toEqual({ ...refusal, error: deleteError })
    expect(await registry.deleteTableRow(removal)).toEqual({
      ...refusal,
      error: deleteError,
      rowsAffected: 0,
    })
  })

  test('of a read-only source have no cells to edit', async () => {
    const { registry } = setUp(SCHEMA, {}, readOnlySource)
    // Even an empty list of updates is refused, so the answer depends on the source and not on the
    // edits.
    const edit = { ...T, primaryKeyColumns: ['Id'], updates: [] }
    const error = 'Inline editing is not supported for read-only csv data sources.'
    const refusal = { ok: false, error, sqlPreview: '' }
    expect(await registry.previewTableEdits(edit)).toEqual({ ...refusal, statements: [] })
    expect(await registry.applyTableEdits(edit)).toEqual({
      ...refusal,
      rowsAffected: 0,
      statementsExecuted: 0,
    })
  })
})

describe('schema changes', () => {
  const SCHEMA = 'CREATE TABLE t (id INT PRIMARY KEY); CREATE VIEW v AS SELECT * FROM t'
  const ADD_COLUMN: SchemaDdlOperation = {
    kind: 'add_column',
    columnName: 'note',
    dataType: 'TEXT',
    nullable: true,
  }

  test('are made and answered with the new catalog', async () => {
    const { registry } = setUp(SCHEMA)
    const result = await registry.applySchemaDdl({ ...T, operation: ADD_COLUMN, confirmed: true })
    expect(result).toMatchObject({ ok: true, sql: expect.stringContaining('ADD COLUMN'), safety: {} })
    const catalog = await registry.getCatalog('test')
    expect(catalog.tables[0]?.columns).toHaveLength(2)
    expect(result).toHaveProperty('catalog', catalog)
  })

  test('that were made are told as made when the catalog can not be read afterwards', async () => {
    const { registry, provider } = setUp(SCHEMA)
    await registry.connectById('test')
    // The connection is already open, so the one rejection hits the catalog read after the change
    // and not the one that opens the connection.
    vi.spyOn(provider, 'getCatalog').mockRejectedValueOnce(new Error('Unreadable'))
    const result = await registry.applySchemaDdl({ ...T, operation: ADD_COLUMN, confirmed: true })
    expect(result).toMatchObject({ ok: true, catalog: undefined })
  })

  test('of a production database need a confirmation', async () => {
    const { registry } = setUp(SCHEMA, { environment: 'production' })
    const request = { ...T, operation: ADD_COLUMN }
    // The preview succeeds and only announces the confirmation, because it executes nothing.
    expect(await registry.previewSchemaDdl(request)).toMatchObject({ ok: true, requiresConfirmation: true })
    expect(await registry.applySchemaDdl(request)).toMatchObject({
      ok: false,
      requiresConfirmation: true,
      error: 'Explicit confirmation is required to execute schema DDL on a Production connection.',
    })
    expect(await registry.applySchemaDdl({ ...request, confirmed: true })).toMatchObject({ ok: true })
  })

  test('the key of a table and a view can not be changed', async () => {
    const { registry } = setUp(SCHEMA)
    // SQLite creates the index sqlite_autoindex_t_1 itself for the INT PRIMARY KEY. Other case and
    // a trailing space must not get past the check.
    const dropKey: SchemaDdlOperation = { kind: 'drop_index', indexName: 'SQLITE_autoindex_t_1 ' }
    expect(await registry.previewSchemaDdl({ ...T, operation: dropKey })).toEqual({
      ok: false,
      sql: '',
      error: 'Primary key indexes cannot be dropped from the Index Designer.',
    })
    expect(await registry.applySchemaDdl({ ...T, tableName: 'v', operation: ADD_COLUMN })).toMatchObject({
      ok: false,
      error: 'Schema and index DDL operations cannot be executed on views.',
    })
  })
})

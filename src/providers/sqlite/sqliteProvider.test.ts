/*
 * Drives SqliteProvider through its public methods, mostly on a database file made for the single
 * test, and checks what a caller gets back. The helpers connect under the id 'test', register the
 * disconnecting for the end of the test and hand out a short function that runs SQL. The tests
 * lead from refused paths over the catalog, pages of rows and edits to reads, writes and closing
 * that overlap. Where time matters, performance.now is replaced by a counter, which has to be
 * restored because the object is shared by the whole process.
 */
import { existsSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import Database from 'better-sqlite3'
import { expect, onTestFinished, test, vi } from 'vitest'
import { eventually } from '@/providers/testing/eventually'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { SqliteProvider } from './sqliteProvider'
import { describeProfile, makeDatabaseFile, makeFolder } from './testing/testDatabase'

/**
 * The clean-up is registered only after connecting succeeded, since a failed connect leaves
 * nothing in the map. It goes by id, so it also closes a connection that a test opened later under
 * 'test', and it does no harm if the test has disconnected already.
 */
const open = async (path: string, options?: Partial<ConnectionProfile>) => {
  const provider = new SqliteProvider()
  await provider.connect(describeProfile(path, options))
  onTestFinished(() => provider.disconnect('test'))
  const run = (sql: string, page = {}) => provider.executeQuery({ connectionId: 'test', sql, ...page })
  return { provider, run }
}

const openNew = (sql: string, options?: Partial<ConnectionProfile>) => open(makeDatabaseFile(sql), options)

/**
 * In rollback-journal mode an exclusive transaction keeps even readers out, so opening the file is
 * not enough to use it. The lock must last for the whole test, which is why the transaction stays
 * open until the clean-up closes its connection.
 */
const makeLockedFile = () => {
  const path = makeDatabaseFile('CREATE TABLE t (id)')
  const other = new Database(path)
  other.exec('BEGIN EXCLUSIVE')
  onTestFinished(() => {
    other.close()
  })
  return path
}

/**
 * The text has 16 characters, so the file has 1,600 bytes and is longer than the 100-byte header
 * of a database. An empty file would not do, because SQLite takes it for an empty database.
 */
const makeTextFile = () => {
  const path = join(makeFolder(), 'notes.db')
  writeFileSync(path, 'Not a database. '.repeat(100))
  return path
}

// The paths come from functions, so files and clean-ups are made inside the running test. There
// are two patterns because testConnection answers with an error while connect throws one. For a
// blank or missing path each method has its own wording; the other three cases fail only when the
// file is opened or read, with the same text for both.
test.each([
  ['blank', () => ' ', /file path is required/, /requires a filePath/],
  ['missing', () => join(makeFolder(), 'gone.db'), /file not found: .*gone/, /does not exist: .*gone/],
  ['a folder', makeFolder, /is a folder\. Choose/, /is a folder\. Choose/],
  ['no database', makeTextFile, /not a database\. Choose.*encrypted/, /not a database\. Choose.*encrypted/],
  ['locked', makeLockedFile, /locked\. Another program/, /locked\. Another program/],
])('a path that is %s is refused with what to do', async (_what, makePath, testError, connectError) => {
  const path = makePath()
  // False for the blank and the missing path, true for the others. Compared again at the end, it
  // shows that neither call created a file, as SQLite does by default when it opens a path that
  // does not exist.
  const existed = existsSync(path)
  const provider = new SqliteProvider()
  const result = await provider.testConnection({ name: 'Test', type: 'sqlite', filePath: path })
  expect(result).toMatchObject({ ok: false, error: expect.stringMatching(testError) })
  await expect(provider.connect(describeProfile(path))).rejects.toThrow(connectError)
  // The connection is added to the map only after its session has opened, so a refused path must
  // leave the map empty.
  expect(provider.connections.size).toBe(0)
  expect(existsSync(path)).toBe(existed)
})

test('a test names the version and keeps nothing open', async () => {
  const provider = new SqliteProvider()
  const filePath = makeDatabaseFile('')
  // Only the major version is pinned, so a newer SQLite 3 engine does not break the test.
  expect(await provider.testConnection({ name: 'Test', type: 'sqlite', filePath })).toMatchObject({
    ok: true,
    serverVersion: expect.stringMatching(/^SQLite 3\./),
  })
  expect(provider.connections.size).toBe(0)
})

test('the catalog describes tables, keys, indexes, views and triggers', async () => {
  // The key of parent is (a, b) though its columns are declared as b, a. A foreign key that names
  // no columns follows the key, so x must point to a and y to b. The view broken outlives its
  // table on purpose: one unusable view must not spoil the whole catalog.
  const { provider } = await openNew(`
    CREATE TABLE parent (b INT, a INT, PRIMARY KEY (a, b));
    CREATE TABLE child (
      id INTEGER PRIMARY KEY, code INT NOT NULL DEFAULT (1 + 1), x, y, twice AS (code * 2) STORED,
      FOREIGN KEY (x, y) REFERENCES parent, FOREIGN KEY (x) REFERENCES child (code), UNIQUE (code, x));
    CREATE TABLE intKey (id INT PRIMARY KEY);
    CREATE TABLE SQLiteNotes (id);
    CREATE INDEX byExpression ON child (y, code + 1);
    CREATE VIRTUAL TABLE search USING fts5(body);
    CREATE VIEW two AS SELECT 1 AS n UNION SELECT 2;
    CREATE TABLE gone (id); CREATE VIEW broken AS SELECT * FROM gone; DROP TABLE gone;
    CREATE TRIGGER noted AFTER INSERT ON parent BEGIN SELECT 1; END;
    INSERT INTO parent VALUES (1, 1), (1, 2);`)
  const catalog = await provider.getCatalog('test')
  const find = (name: string) => catalog.tables.find((table) => table.name === name)

  expect(catalog).toMatchObject({ databaseName: 'Test', dialect: 'sqlite', schemas: ['main'] })
  expect(catalog.tables.map(({ name }) => name)).toEqual(expect.arrayContaining(['child', 'parent']))
  expect(find('SQLiteNotes')).toBeUndefined()
  expect(find('parent')).toMatchObject({
    fullName: 'parent',
    rowCountEstimate: 2,
    storageSizeBytes: expect.any(Number),
  })
  // An fts5 table also has hidden columns, one with the table's name and one called rank. Only the
  // declared column may be listed.
  expect(find('search')?.columns.map(({ name }) => name)).toEqual(['body'])
  expect(find('intKey')?.columns).toMatchObject([{ isIdentity: false, nullable: false, isPrimaryKey: true }])

  const child = find('child')
  // A key over two columns gives one entry for each column, and x appears twice because it belongs
  // to two keys. SQLite lists the keys of a table from the last declared to the first, hence child
  // before parent.
  expect(child?.foreignKeys.map((key) => [key.column, key.referencedTable, key.referencedColumn])).toEqual([
    ['x', 'child', 'code'],
    ['x', 'parent', 'a'],
    ['y', 'parent', 'b'],
  ])
  expect(child?.columns).toMatchObject([
    { name: 'id', isIdentity: true, nullable: false, isForeignKey: false },
    { name: 'code', dataType: 'INT', defaultValue: '1 + 1', isComputed: false },
    { name: 'x', dataType: 'TEXT', foreignKeyTarget: { schema: 'main', table: 'parent', column: 'a' } },
    { name: 'y', isForeignKey: true },
    { name: 'twice', isComputed: true, ordinalPosition: 5 },
  ])
  // The second member of byExpression is code + 1, an expression without a column name, so only y
  // remains. The other index is the one SQLite makes by itself for UNIQUE (code, x).
  expect(child?.indexes).toEqual([
    { name: 'byExpression', columns: ['y'], isUnique: false, isPrimary: false },
    { name: 'sqlite_autoindex_child_1', columns: ['code', 'x'], isUnique: true, isPrimary: false },
  ])
  // The broken view stays in the list with no columns and no count. The view two yields the rows 1
  // and 2, so its count is 2.
  expect(catalog.views).toMatchObject([
    { name: 'broken', columns: [], rowCountEstimate: undefined },
    { name: 'two', kind: 'view', rowCountEstimate: 2, ddl: expect.stringMatching(/^CREATE VIEW two.*;$/) },
  ])
  expect(catalog.triggers).toMatchObject([{ fullName: 'main.noted', kind: 'trigger' }])
})

/**
 * Counting t gives 1 at once, but counting the view never ends, because the recursion has no
 * limit. The view also reads t, so the endless count keeps a read lock on the file, which the test
 * about writing needs.
 */
const ENDLESS = `CREATE TABLE t (id); INSERT INTO t VALUES (1); CREATE VIEW endless AS
  WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT i FROM t, n`

test('the program goes on while a large catalog is read', async () => {
  const tables = Array.from({ length: 2000 }, (_, index) => `CREATE TABLE t${index} (a, b, c, d, e, f);`)
  // One transaction around all 2,000 statements spares a commit to disk for each table.
  const { provider, run } = await openNew(`BEGIN; ${tables.join(' ')} COMMIT`)
  const reading = provider.getCatalog('test')
  // The timer can win only if the event loop turns before the catalog is complete. A catalog read
  // in one blocking go would let the reading win.
  const first = await Promise.race([reading, new Promise((resolve) => setTimeout(resolve, 0, 'others'))])
  expect(first).toBe('others')
  expect((await run('DROP TABLE t1999')).error).toBeUndefined()
  // Dropping t1999 may take effect before or after the tables are listed, so both 1,999 and 2,000
  // are right.
  expect((await reading).tables.length).toBeGreaterThan(1998)
})

test('counting ends after two seconds, and the program goes on meanwhile', async () => {
  const { provider, run } = await openNew(ENDLESS)
  const reading = provider.getCatalog('test')
  // Sent while the endless view is still being counted, so the answer shows that the user's
  // statement does not queue behind the count.
  expect((await run('SELECT id FROM t')).resultSets[0]?.rows).toEqual([{ id: 1 }])
  const { tables, views } = await reading
  expect(tables[0]?.rowCountEstimate).toBe(1)
  // A count that was broken off is left undefined; the rows seen so far would pass for a real
  // total.
  expect(views[0]?.rowCountEstimate).toBeUndefined()
})

test('who writes does not wait for the counting', async () => {
  const path = makeDatabaseFile(ENDLESS)
  const { provider, run } = await open(path)
  const reading = provider.getCatalog('test')
  const other = new Database(path, { timeout: 0 })
  // Waits until the count really holds its lock, otherwise the write below would prove nothing.
  // With a timeout of 0 the other connection fails at once instead of waiting for the lock. An
  // attempt that comes too early merely sets id to 2.
  await eventually(() => expect(() => other.exec('UPDATE t SET id = 2')).toThrow('locked'))
  other.close()
  // The same kind of write succeeds through the provider, because it makes the readers give way
  // first. The catalog must still arrive afterwards, though its count was disturbed.
  expect((await run('UPDATE t SET id = 3')).error).toBeUndefined()
  expect((await reading).tables).toHaveLength(1)
})

test('an in-memory database is new with each connection', async () => {
  const { provider, run } = await open(':memory:')
  await run('CREATE TABLE t AS SELECT 1 AS id')
  expect(await provider.getCatalog('test')).toMatchObject({
    databaseName: 'Test',
    tables: [{ rowCountEstimate: 1 }],
  })
  // Connecting under the same id closes the first connection, and a database in memory ends with
  // its connection.
  await provider.connect(describeProfile(':memory:'))
  expect((await provider.getCatalog('test')).tables).toEqual([])
})

test('rows arrive whole and exact, under names of their own', async () => {
  // 9007199254740993 is 2^53 + 1, which a JavaScript number can not hold: it would turn into
  // 9007199254740992. So it has to arrive as text.
  const { run } = await openNew(`
    CREATE TABLE t (id INTEGER, big BIGINT, photo BLOB);
    INSERT INTO t VALUES (1, 9007199254740993, x'010203');`)
  const { resultSets, messages, error } = await run('SELECT *, id, id + 0.5 FROM t; -- all')
  expect({ messages, error }).toEqual({ messages: undefined, error: undefined })
  // Rows are objects, so a second column named id would overwrite the first; it becomes id_2. The
  // expression has no declared type, and REAL fits its value 1.5. The comment after the semicolon
  // must not count as another statement.
  expect(resultSets).toMatchObject([
    {
      columns: [
        { name: 'id', dataType: 'INTEGER' },
        { name: 'big', dataType: 'BIGINT' },
        { name: 'photo', dataType: 'BLOB' },
        { name: 'id_2', dataType: 'INTEGER' },
        { name: 'id + 0.5', dataType: 'REAL' },
      ],
      rows: [{ id: 1, big: '9007199254740993', photo: '<BLOB 3 bytes>', id_2: 1, 'id + 0.5': 1.5 }],
    },
  ])
})

// Without options a page has 500 rows, and truncated tells that more follow. Page 2 of 1,000 skips
// 1,000 rows and finds the last 200. Page 2 of 600 ends exactly at row 1,200, so nothing is cut
// off, and its pageSize wins over maxRows. A maxRows of 0 means no limit. Page 20 of 100 would
// start at row 1,901 and is empty, yet the total is still known.
test.each([
  [{}, 1, 500, true],
  [{ pageSize: 1000, page: 2 }, 1001, 200, false],
  [{ pageSize: 600, page: 2, maxRows: 5 }, 601, 600, false],
  [{ maxRows: 0 }, 1, 1200, false],
  [{ pageSize: 100, page: 20 }, undefined, 0, false],
])('of 1,200 rows, %o gives the page from row %s', async (page, firstRow, rowCount, truncated) => {
  const { run } = await open(':memory:')
  const sql = 'WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 1200) SELECT i FROM n'
  const [result] = (await run(sql, page)).resultSets
  expect(result).toMatchObject({ rowCount, truncated, totalRowCountEstimate: 1200 })
  expect(result?.rows[0]?.i).toBe(firstRow)
})

// Each statement gives a result of its own, also BEGIN and ROLLBACK, which have neither columns
// nor affected rows. The doubled semicolon adds none, and the one inside 'a;b' must not split the
// statement.
test.each([
  ['', [], undefined],
  ['INSERT INTO t VALUES (2), (3)', [{ columns: [], rowCount: 0, affectedRows: 2 }], undefined],
  ["INSERT INTO t VALUES ('a;b') RETURNING *", [{ rows: [{ id: 'a;b' }] }], undefined],
  [
    'BEGIN; DELETE FROM t;; SELECT count(*) AS n FROM t; PRAGMA user_version; ROLLBACK -- all',
    [
      { columns: [], affectedRows: undefined },
      { affectedRows: 1 },
      { rows: [{ n: 0 }] },
      { rows: [{ user_version: 0 }] },
      { columns: [], affectedRows: undefined },
    ],
    undefined,
  ],
  ['SELECT * FROM missing;', [], /no such table: missing/],
  ['INSERT INTO t VALUES (4); SELEC 1', [], /syntax error/],
])('running "%s"', async (sql, resultSets, error) => {
  const { run } = await openNew('CREATE TABLE t (id); INSERT INTO t VALUES (1)')
  const result = await run(sql)
  expect(result.resultSets).toMatchObject(resultSets)
  // A missing error becomes empty text, which only the pattern for empty text accepts. So an
  // unexpected error fails the test and shows its message.
  expect(result.error ?? '').toMatch(error ?? /^$/)
})

test('a read-only connection reads, and says why it does not write', async () => {
  const { provider, run } = await openNew('CREATE TABLE t (id); INSERT INTO t VALUES (1)', { readOnly: true })
  expect((await run('SELECT * FROM t')).resultSets[0]?.rowCount).toBe(1)
  expect((await run('DELETE FROM t')).error).toMatch(/readonly database\. This connection is read-only/)
  // The list of updates is empty, so the refusal can only come from the connection being read-only
  // and not from a failed write.
  const edit = {
    connectionId: 'test',
    schema: 'main',
    tableName: 't',
    primaryKeyColumns: ['id'],
    updates: [],
  }
  expect(await provider.rowEditor.applyTableEdits(edit)).toMatchObject({
    ok: false,
    error: 'This data source or connection is read-only; inline cell editing is disabled.',
  })
})

const TABLE = { connectionId: 'test', schema: 'main', tableName: 't' }

test('a file that can not be written says what to allow', async () => {
  const { run } = await openNew('CREATE TABLE t (id)')
  await run('PRAGMA query_only = ON')
  expect((await run('INSERT INTO t VALUES (1)')).error).toMatch(
    /readonly database\. Allow writing to the file/,
  )
})

test('whole numbers stay whole in columns of text', async () => {
  const { provider, run } = await openNew('CREATE TABLE t (id INTEGER PRIMARY KEY, label TEXT, free)')
  // A 5 bound as a floating-point number would be stored as '5.0' in a column of text. SQLite has
  // no type for true, so it becomes 1.
  expect(
    await provider.rowEditor.insertTableRow({ ...TABLE, values: { label: 5, free: true } }),
  ).toMatchObject({
    ok: true,
    rowsAffected: 1,
    insertedRow: { id: 1, label: '5', free: 1 },
  })
  // The old value is given as the text '5', the way the row holds it now, while the new one is
  // again a number and must end up as '7'.
  const updates = [{ primaryKey: { id: 1 }, column: 'label', oldValue: '5', newValue: 7 }]
  await provider.rowEditor.applyTableEdits({ ...TABLE, primaryKeyColumns: ['id'], updates })
  expect((await run('SELECT label FROM t')).resultSets[0]?.rows).toEqual([{ label: '7' }])
})

test("an object's text is the stored one", async () => {
  const { provider } = await openNew('CREATE TABLE t (id  INT)')
  // Both spaces before INT survive, so the text is not rebuilt from the columns. The name must
  // match in case: T is not found.
  expect(await provider.getTableDdl('test', 'main', 't')).toBe('CREATE TABLE t (id  INT);')
  expect(await provider.getTableDdl('test', 'main', 'T')).toBe('-- Object main.T not found')
  await provider.disconnect('test')
  await expect(provider.getTableDdl('test', 'main', 't')).rejects.toThrow(
    'SQLite connection "test" is not connected.',
  )
})

test('infinity is a value, not NULL', async () => {
  // 9e999 is too large for a double, so SQLite reads it as infinity. It has to travel as text,
  // since JSON would turn an infinite number into null.
  const { run } = await openNew('CREATE TABLE t (x REAL); INSERT INTO t VALUES (9e999), (-9e999)')
  expect((await run('SELECT x FROM t')).resultSets[0]?.rows).toEqual([{ x: 'Infinity' }, { x: '-Infinity' }])
})

test('a query without a last row answers with its page, or ends at its time-out', async () => {
  const { run } = await openNew('CREATE TABLE t (x)')
  let now = 0
  // Each look at the clock moves it on by 10 ms, so code that measures time with it here sees
  // seconds pass within a few hundred calls.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (now += 10))
  onTestFinished(() => clock.mockRestore())
  const endless = 'WITH RECURSIVE c(x) AS (SELECT 1 UNION ALL SELECT x + 1 FROM c) SELECT x FROM c'

  const [page] = (await run(endless, { pageSize: 2 })).resultSets
  // Two rows fill the page. The total stays undefined, because nobody can count to the end of this
  // query.
  expect(page).toMatchObject({
    rows: [{ x: 1 }, { x: 2 }],
    truncated: true,
    totalRowCountEstimate: undefined,
  })
  // A pageSize of 0 asks for all rows, so nothing but the time-out can end this query.
  expect((await run(endless, { pageSize: 0, timeoutMs: 5000 })).error).toMatch(/^Query timed out after 5s/)
  // SQLite makes all changes of a statement before it returns the first row of RETURNING. So all
  // 1,000 rows are written and counted, though the page shows only 2.
  const written = await run(`INSERT INTO t ${endless} LIMIT 1000 RETURNING x`, { pageSize: 2 })
  expect(written.resultSets).toMatchObject([{ totalRowCountEstimate: 1000 }])
})

test('while a long result is read the program goes on, and writers and the closing wait their turn', async () => {
  const { provider, run } = await openNew('CREATE TABLE t (id INTEGER PRIMARY KEY)')
  let now = 0
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (now += 1))
  onTestFinished(() => clock.mockRestore())
  const count = 'WITH RECURSIVE c(x) AS (SELECT 1 UNION ALL SELECT x + 1 FROM c) SELECT x FROM c'

  const reading = run(`${count} LIMIT 500`)
  // The immediate callback wins only if reading the rows leaves the event loop free in between.
  expect(await Promise.race([reading, setImmediate('others')])).toBe('others')
  // All three are under way together. The typed insert takes id 1, and the row editor, which gives
  // no values, gets the next id, 2. That proves the two writes ran in the order they were sent.
  const [read, typed, inserted] = await Promise.all([
    reading,
    run('INSERT INTO t VALUES (1)'),
    provider.rowEditor.insertTableRow({ connectionId: 'test', schema: 'main', tableName: 't', values: {} }),
  ])
  expect(read.resultSets).toMatchObject([{ rowCount: 500 }])
  expect(typed.error).toBeUndefined()
  expect(inserted).toMatchObject({ ok: true, insertedRow: { id: 2 } })

  const endless = run(count, { pageSize: 0 })
  // One turn of the event loop lets the endless query start before the connection is closed under
  // it. It must then answer with an error in its result and not reject.
  await setImmediate()
  await provider.disconnect('test')
  expect((await endless).error).toBe('The connection was closed.')
})

test('a write waits for the long read of another connection to the same file', async () => {
  const path = makeDatabaseFile('CREATE TABLE t (id); INSERT INTO t VALUES (1), (2)')
  const { provider, run } = await open(path)
  await provider.connect(describeProfile(path, { id: 'second' }))
  onTestFinished(() => provider.disconnect('second'))
  let now = 0
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (now += 1))
  onTestFinished(() => clock.mockRestore())

  // Two rows of t times 250 numbers make 500 rows. The query has to read t, otherwise it would
  // hold no lock that the second connection must wait for.
  const reading = run(
    'WITH RECURSIVE c(x) AS (SELECT 1 UNION ALL SELECT x + 1 FROM c LIMIT 250) SELECT x FROM t, c',
  )
  await setImmediate()
  const written = await provider.executeQuery({ connectionId: 'second', sql: 'INSERT INTO t VALUES (3)' })
  expect(written.error).toBeUndefined()
  expect((await reading).resultSets).toMatchObject([{ rowCount: 500 }])
})

test('a column that another program renamed comes under its new name', async () => {
  const path = makeDatabaseFile('CREATE TABLE t (id); INSERT INTO t VALUES (1)')
  const { run } = await open(path)
  // This first run matters: column names remembered from it would be out of date after the
  // renaming, and the row would still come as id.
  await run('SELECT * FROM t')
  new Database(path).exec('ALTER TABLE t RENAME COLUMN id TO code').close()
  expect((await run('SELECT * FROM t')).resultSets).toMatchObject([{ rows: [{ code: 1 }] }])
})

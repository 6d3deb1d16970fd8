/*
 * Drives SqliteProvider against real database files and checks how the user's statements, the
 * program's own reads and outside changes to the file affect each other. Each test takes a fresh
 * connection from open, sends SQL through run or read, and mostly judges the outcome by the ids
 * left in t. Calls that are not awaited at once are meant to overlap with the next ones, so the
 * order of the awaits is part of what is tested.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { copyFileSync, renameSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import Database from 'better-sqlite3'
import { expect, onTestFinished, test } from 'vitest'
import { eventually } from '@/providers/testing/eventually'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { SqliteProvider } from './sqliteProvider'
import { describeProfile, makeDatabaseFile } from './testing/testDatabase'

/** A connection to three rows, and a view that never gives one. */
const open = async (options: Partial<ConnectionProfile> = {}) => {
  const provider = new SqliteProvider()
  // The view counts an endless recursion, so the engine never returns from looking for its first
  // row. A stop that is checked between rows can't reach it, and ending the process is what
  // remains.
  const path = makeDatabaseFile(`CREATE TABLE t (id INTEGER PRIMARY KEY); INSERT INTO t VALUES (1), (2), (3);
    CREATE VIEW endless AS
    WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT COUNT(*) AS number FROM n`)
  await provider.connect(describeProfile(path, options))
  onTestFinished(() => provider.disconnect('test'))
  provider.getActive('test').isNew = false
  const ask = async (road: 'executeQuery' | 'readQuery', sql: string, more = {}) => {
    // An error takes the place of the rows. Otherwise values are joined by commas and rows by
    // spaces, so three ids read "1 2 3", and a first statement without rows gives an empty string.
    const { resultSets, error } = await provider[road]({ connectionId: 'test', sql, ...more })
    return error ?? resultSets[0]?.rows.map((row) => Object.values(row).join()).join(' ')
  }
  return {
    provider,
    path,
    run: (sql: string, more = {}) => ask('executeQuery', sql, more),
    read: (sql: string, more = {}) => ask('readQuery', sql, more),
  }
}

const ENDLESS = 'SELECT * FROM endless'

test('while a statement runs without end a table opens, and after its Cancel the next one runs', async () => {
  const { provider, run, read } = await open()
  const running = run(ENDLESS, { queryId: 'q' })
  // Waits behind the endless statement in the same session, so its cancel must work on a statement
  // that has not begun.
  const waiting = run('SELECT 1', { queryId: 'w' })
  expect(await read('SELECT id FROM t')).toBe('1 2 3')
  expect(await provider.cancelQuery('test', 'w')).toBe(true)
  expect(await waiting).toBe('Query cancelled.')
  expect(await provider.cancelQuery('test', 'q')).toBe(true)
  expect(await running).toBe('Query cancelled.')
  // The query has already ended, so there is nothing left to cancel.
  expect(await provider.cancelQuery('test', 'q')).toBe(false)
  expect(await run('SELECT id FROM t')).toBe('1 2 3')
})

test('a cancelled statement says what its end has undone', async () => {
  const { provider, run, read } = await open()
  // The transaction stays open on purpose. Ending the process later undoes this DELETE, which is
  // why all three ids are back at the end.
  await run('BEGIN; DELETE FROM t')
  await run('CREATE TEMP TABLE mine (id)')
  const running = run(ENDLESS, { queryId: 'q' })
  const waiting = [run('DELETE FROM t'), run('DELETE FROM t')]
  // This read has to be answered while the session is still busy, or the test would never reach
  // its cancel.
  await read('SELECT 1')
  await provider.cancelQuery('test', 'q')
  expect(await running).toMatch(
    /^Query cancelled\.\nThe open transaction was rolled back\.\nTemporary tables/,
  )
  // These were sent in the belief that the transaction was open. Run in a new engine, they would
  // delete the rows for good, so the two queued ones and the first one sent afterwards are all
  // refused.
  for (const relying of [...waiting, run('DELETE FROM t')])
    expect(await relying).toMatch(/are gone\. This statement was not run\.$/)
  expect(await run('SELECT id FROM t')).toBe('1 2 3')
})

test('the session’s settings outlast a statement that can only be stopped with the engine', async () => {
  const { provider, run, read } = await open()
  await run('PRAGMA query_only = ON')
  // The second round shows that the setting passes from one replaced engine to the next, although
  // the user set it once.
  for (const queryId of ['first', 'second']) {
    const running = run(ENDLESS, { queryId })
    await read('SELECT 1')
    await provider.cancelQuery('test', queryId)
    expect(await running).toBe('Query cancelled.')
  }
  expect(await run('DELETE FROM t')).toMatch(/readonly/)
})

test('a statement that waits for another connection’s write can be cancelled', async () => {
  const { provider, path, run } = await open()
  await provider.connect(describeProfile(path, { id: 'other' }))
  onTestFinished(() => provider.disconnect('other'))
  const runThere = (sql: string) => provider.executeQuery({ connectionId: 'other', sql, queryId: 'writing' })
  // Holds the lock before the other statement wants it.
  await runThere('BEGIN IMMEDIATE')
  // The source never gives a row, so this statement keeps the write lock until it is cancelled.
  const writing = runThere('INSERT INTO t SELECT number FROM endless')
  const { userSession: session } = provider.getActive('test')
  const waiting = run('DELETE FROM t', { queryId: 'waiting' })
  // The cancel must come after the session has met the lock; sooner, it would stop a statement
  // that isn't waiting yet.
  await eventually(() => expect(session.isLocked).toBe(true))
  expect(await provider.cancelQuery('test', 'waiting')).toBe(true)
  expect(await waiting).toBe('Query cancelled.')
  expect(await provider.cancelQuery('other', 'writing')).toBe(true)
  await writing
  await runThere('ROLLBACK')
  expect(await run('SELECT id FROM t')).toBe('1 2 3')
})

test('a cancelled result that hands out rows leaves the transaction open', async () => {
  const { provider, run } = await open()
  await run('BEGIN; DELETE FROM t WHERE id = 1')
  // Unlike the view, this recursion hands out each number as a row, so a stop can be noticed
  // between two rows. The engine process survives, and with it the uncommitted DELETE that the
  // last line still sees.
  const endless = 'WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT i FROM n'
  const running = run(endless, { queryId: 'q', pageSize: 0 })
  await provider.cancelQuery('test', 'q')
  expect(await running).toBe('Query cancelled.')
  expect(await run('SELECT id FROM t')).toBe('2 3')
})

test('a time limit ends a statement on either road', async () => {
  const { run, read } = await open()
  expect(await run(ENDLESS, { timeoutMs: 100 })).toMatch(/^Query timed out/)
  expect(await read(ENDLESS, { timeoutMs: 100 })).toMatch(/^Query timed out/)
  expect([await run('SELECT 1'), await read('SELECT 1')]).toEqual(['1', '1'])
})

test('what the program reads sees the open transaction and disturbs it in no way', async () => {
  const { run, read } = await open()
  await run('CREATE TEMP TABLE mine AS SELECT 7 AS id')
  await run('BEGIN; INSERT INTO t VALUES (4); CREATE TABLE fresh AS SELECT 5')
  expect(await read('SELECT id FROM t')).toBe('1 2 3 4')
  // Temporary tables and uncommitted ones are visible to their own connection alone, so these
  // answers must come from the user's session.
  expect([await read('SELECT * FROM mine'), await read('SELECT * FROM fresh')]).toEqual(['7', '5'])
  expect(await read('SELECT absent FROM t')).toMatch('no such column')
  expect(await read(ENDLESS, { timeoutMs: 100 })).toMatch(/^Query timed out/)
  // COMMIT fails without an open transaction, so the empty result shows that neither the failed
  // read nor the timed-out one has ended it.
  expect(await run('COMMIT')).toBe('')
  expect(await read('SELECT COUNT(*) FROM t')).toBe('4')
})

test.each([
  'DELETE FROM t',
  'DELETE FROM t RETURNING id',
  'COMMIT',
  'PRAGMA user_version = 5',
  '/**/ PRAGMA locking_mode = EXCLUSIVE',
  'SELECT 1; DELETE FROM t',
])('what the program reads can not run "%s"', async (sql) => {
  const { run, read } = await open()
  expect(await read(sql)).toMatch(/only queries|more than one statement/)
  await run('BEGIN; INSERT INTO t VALUES (4)')
  expect(await read(sql)).toMatch(/only queries|more than one statement/)
  // ROLLBACK would give an error text if the refused statement had ended the transaction. The
  // empty string is its own result, since the first result set is the one shown.
  expect(await run('ROLLBACK; SELECT 1')).toBe('')
  expect(await run('SELECT id FROM t')).toBe('1 2 3')
})

test('a write goes before what the program reads, which is then read again', async () => {
  const { run, read } = await open()
  const reading = read(`WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 3000000)
    SELECT COUNT(*) FROM t, n`)
  expect(await run('INSERT INTO t VALUES (4)')).toBe('')
  // Three rows times 3,000,000 give 9000000 if the read ends before the write; four give 12000000
  // if it runs after it.
  expect(await reading).toMatch(/^(9|12)000000$/)
})

test('a file that the user has locked is read in his session', async () => {
  const { run, read } = await open()
  // An exclusive lock shuts other connections out, and the uncommitted 4 in the answer proves that
  // the session itself has read it.
  await run('BEGIN EXCLUSIVE; INSERT INTO t VALUES (4)')
  expect(await read('SELECT id FROM t')).toBe('1 2 3 4')
})

test('a file that another program locks says so, and the session keeps its tables', async () => {
  const { path, run, read } = await open()
  await run('CREATE TEMP TABLE mine AS SELECT 7 AS id')
  const other = new Database(path)
  other.exec('BEGIN EXCLUSIVE')
  expect(await run('SELECT id FROM t')).toMatch('Another program is using the file')
  expect(await read('SELECT id FROM t')).toMatch('Another program is using the file')
  other.close()
  // A temporary table ends with its connection, so the 7 shows that the session was not reopened
  // to get past the lock.
  expect([await run('SELECT id FROM t'), await run('SELECT id FROM mine')]).toEqual(['1 2 3', '7'])
})

test.each(['DELETE', 'WAL'])(
  'a file replaced during a transaction takes nothing from the one before it, journal %s',
  async (journal) => {
    const { provider, path, run } = await open()
    await run(`PRAGMA journal_mode = ${journal}`)
    await run('INSERT INTO t VALUES (4)')
    await run('BEGIN; DELETE FROM t WHERE id = 1')
    // Renaming puts another file at the path while the engine keeps the old one open. Reads
    // therefore still show the old rows, and changes must be refused.
    renameSync(makeDatabaseFile('CREATE TABLE t (id); INSERT INTO t VALUES (7), (8)'), path)
    expect(await run('SELECT id FROM t')).toBe('2 3 4')
    expect([await run('DELETE FROM t'), await run('-- now\nCOMMIT')]).toEqual([
      expect.stringMatching('replaced'),
      expect.stringMatching('replaced'),
    ])
    // Disconnects before looking, so that anything written on closing would show in the new file
    // too.
    await provider.disconnect('test')
    expect(new Database(path).prepare('SELECT id FROM t').pluck().all()).toEqual([7, 8])
  },
)

test('a file copied over the open one is read anew, although it bears the same version', async () => {
  const { path, run, read } = await open()
  await run('CREATE TEMP TABLE mine AS SELECT 7 AS id')
  for (const name of ['a', 'b']) {
    // Copying overwrites the open file in place. Both files are made by the same steps, so the
    // engine's cached pages would seem current, and the second round would still find column a.
    copyFileSync(makeDatabaseFile(`CREATE TABLE t (${name}); INSERT INTO t VALUES ('${name}')`), path)
    const sql = `SELECT ${name} FROM t`
    expect([await run(sql), await read(sql)]).toEqual([name, name])
  }
  expect(await run('SELECT id FROM mine')).toBe('7')
})

// Without BEGIN each statement commits by itself, so 4 and 5 stay. In the second script the
// transaction starts at statement 2, and only the 4 before it survives. In the third the trigger
// counts as one statement despite its inner semicolons, and the INSERT fires it, which empties t.
test.each([
  [
    'INSERT INTO t VALUES (4); INSERT INTO t VALUES (5); SELEC 1',
    '1 2 3 4 5',
    /Stopped at statement 3, line 1.\nAll before it took effect/,
  ],
  [
    'INSERT INTO t VALUES (4); BEGIN; DELETE FROM t; SELEC 1; COMMIT',
    '1 2 3 4',
    /rolled back.*\nStopped at .* 4, line 1.\nOnly what stands before statement 2 took/,
  ],
  [
    "CREATE TRIGGER n AFTER INSERT ON t BEGIN DELETE FROM t; SELECT ';'; END; INSERT INTO t VALUES (4); SELEC",
    '',
    /statement 3, line 1.\nAll before/,
  ],
])('of a script that fails, "%s" leaves "%s"', async (sql, ids, told) => {
  const { run } = await open()
  expect(await run(sql)).toMatch(told)
  expect(await run('SELECT id FROM t')).toBe(ids)
  // BEGIN fails inside a transaction, so its success shows that the script has left none open.
  expect(await run('BEGIN')).toBe('')
})

test('a script that fails leaves the session’s settings as the user had them', async () => {
  const { run } = await open()
  const settings = () =>
    run(
      'SELECT foreign_keys, query_only, recursive_triggers FROM pragma_foreign_keys, pragma_query_only, pragma_recursive_triggers',
    )
  await run('CREATE TABLE part (of INTEGER REFERENCES t); INSERT INTO part VALUES (1)')
  await run('PRAGMA recursive_triggers = ON')
  // The id 1 exists already, so the script fails inside its transaction with foreign keys off. The
  // rollback must come before the setting is restored, because SQLite ignores a change of
  // foreign_keys while a transaction is open.
  const dump = 'PRAGMA foreign_keys=OFF; BEGIN TRANSACTION; INSERT INTO t VALUES (1); COMMIT'
  expect(await run(dump)).toMatch(/\nSettings and locks of the text have ended/)
  expect(await run('DELETE FROM t')).toMatch(/FOREIGN KEY/)
  expect(await run('PRAGMA query_only = ON; DELETE FROM t')).toMatch(/readonly/)
  expect(await settings()).toBe('1,0,1')
  await run('PRAGMA foreign_keys = OFF')
  // This script changes no setting, so nothing is reported, and the user's own OFF stays.
  expect(await run('SELECT 1; SELEC 1')).not.toContain('Settings')
  expect(await settings()).toBe('0,0,1')
})

test('a busy engine ends when the program is gone', async () => {
  const { path } = await open()
  // Starts the built engine, so the build must exist before this test runs.
  const engine = fileURLToPath(new URL('../../../dist/backend/sqliteProcess.js', import.meta.url))
  // A separate program stands between the test and the engine, so that it can be killed as the
  // engine's parent. It waits for the first reply before sending the endless statement, then
  // prints the engine's process id.
  const program = spawn(process.execPath, [
    '-e',
    `const engine = require('node:child_process').fork(${JSON.stringify(engine)}, { serialization: 'advanced', silent: true })
    engine.send({ path: ${JSON.stringify(path)}, readOnly: false, settings: [] })
    engine.once('message', () => {
      engine.send({ name: 'runSql', args: [{ sql: '${ENDLESS}' }] }, () => console.log(engine.pid))
    })`,
  ])
  const [output] = await once(program.stdout, 'data')
  program.kill('SIGKILL')
  // The blocked engine can't handle the disconnect itself; its watching thread looks once a second
  // and ends it. Signal 0 merely asks whether the process exists, and ESRCH means that it doesn't.
  await eventually(() => expect(() => process.kill(Number(output), 0)).toThrow('ESRCH'))
})

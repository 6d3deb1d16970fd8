/*
 * Runs SQL text through the provider and the real client against a scripted server, and checks
 * what is sent and what comes back. The first tests cover the text itself, the next ones rows,
 * counts, notices and errors, and the last ones cancelling, lost sessions and the program's own
 * reads. Tests of cancelling wait until the log shows the statement, since a stop that comes
 * earlier would find it still unsent.
 */
import { createRequire } from 'node:module'
import oracledb from 'oracledb'
import { expect, test, vi } from 'vitest'
import type { QueryResult } from '@/shared/data/queryResult'
import { connectScripted } from './testing/connectScripted'

// Each pair is the text and what must be sent. One semicolon goes, so ";;" leaves ";", and the
// blanks in front stay. A table called procedure_log or a DROP PROCEDURE is no program and loses
// its semicolon, while a block, a labelled block and a CREATE of a program keep it. The slash in
// "8\n/\n4" stands alone on its line but is a division, as more of the statement follows.
test.each([
  ['  SELECT 1 FROM dual ;  ', '  SELECT 1 FROM dual '],
  ['SELECT 1 FROM dual;;', 'SELECT 1 FROM dual;'],
  ['CREATE TABLE procedure_log (id NUMBER);', 'CREATE TABLE procedure_log (id NUMBER)'],
  ['DROP PROCEDURE p;', 'DROP PROCEDURE p'],
  ["SELECT q'[it's fine]' FROM dual;", "SELECT q'[it's fine]' FROM dual"],
  ['BEGIN NULL; END;', 'BEGIN NULL; END;'],
  ['BEGIN NULL; END;\n/\n-- done', 'BEGIN NULL; END;'],
  ['<<once>> BEGIN NULL; END;', '<<once>> BEGIN NULL; END;'],
  ['SELECT 8\n/\n4 FROM dual; -- half', 'SELECT 8\n/\n4 FROM dual -- half'],
  ['-- nightly\ndeclare n NUMBER; BEGIN NULL; END;\n', '-- nightly\ndeclare n NUMBER; BEGIN NULL; END;'],
  ...[
    'PROCEDURE p IS',
    'or replace function f',
    'OR REPLACE\nNONEDITIONABLE PACKAGE BODY b',
    'TYPE t AS',
  ].map((text) => [`CREATE ${text} … END;`, `CREATE ${text} … END;`]),
  ['CREATE EDITIONABLE TRIGGER t … :new.id … END;', 'CREATE EDITIONABLE TRIGGER t … :new.id … END;'],
])('%s is sent as the server takes it', async (text, sent) => {
  const { run, statements } = await connectScripted(() => ({}))
  // The result carries the text as the user wrote it, not as it was sent. An answer without
  // columns or a count still gives one empty result set.
  expect(await run(text)).toMatchObject({ sql: text, resultSets: [{ columns: [], rows: [] }] })
  expect(statements).toEqual([{ sql: sent, binds: {}, autoCommit: true }])
})

test('a program is never stored with what follows it in a script', async () => {
  const { run, statements } = await connectScripted(() => ({}))
  const script = 'CREATE OR REPLACE PROCEDURE p IS BEGIN NULL; END;\n/\nSHOW ERRORS'
  expect((await run(script)).error).toContain('Run what follows it by itself')
  // The text is refused before anything is sent, so the procedure isn't created with the rest of
  // the script in its body.
  expect(statements).toEqual([])
})

test('a result has one column for each that was selected, and pages', async () => {
  const { provider } = await connectScripted(() => ({
    columns: [
      ['ID', oracledb.DB_TYPE_NUMBER],
      ['ID', oracledb.DB_TYPE_VARCHAR],
    ],
    rows: Array.from({ length: 5 }, (_, index) => [String(index), 'x']),
  }))
  // Page 3 with 2 rows a page skips 4 of the 5 rows, which leaves the row with index 4.
  const request = { connectionId: 'test', sql: 'SELECT * FROM a, b', page: 3, pageSize: 2 }
  const result = await provider.executeQuery(request)
  expect(result).toMatchObject({
    dialect: 'oracle',
    resultSets: [{ rowCount: 1, totalRowCountEstimate: 5, truncated: false }],
  })
  // Without a notice the property is absent, not an empty list.
  expect(result).not.toHaveProperty('messages')
  // Rows are objects by column name, so a second ID needs a name of its own or it would overwrite
  // the first.
  expect(result.resultSets[0]?.rows[0]).toEqual({ ID: 4, ID_2: 'x' })
})

test('rows without end show their page', async () => {
  const { run } = await connectScripted(() => ({
    columns: [['ID', oracledb.DB_TYPE_NUMBER]],
    rows: Array.from({ length: 1000 }, (_, index) => [String(index)]),
    isEndless: true,
  }))
  const { resultSets } = await run('SELECT id FROM t')
  // The request names no page size, and 500 rows are shown. The reading stops before the end, so
  // there is no total to tell.
  expect(resultSets).toMatchObject([{ rowCount: 500, truncated: true, totalRowCountEstimate: undefined }])
})

test('a change tells its count, and a program what is wrong with it', async () => {
  const { run } = await connectScripted(({ sql }) =>
    sql.startsWith('CREATE') ? { hasCompilationErrors: true } : { affectedRows: 3 },
  )
  // A change has an empty result set that carries the count, so that the count has a place to be
  // shown.
  expect((await run('DELETE FROM t')).resultSets).toEqual([
    { columns: [], rows: [], rowCount: 0, totalRowCountEstimate: 0, truncated: false, affectedRows: 3 },
  ])
  // The server stores a program that doesn't compile and merely warns. To the user this must be an
  // error, with the place to look for the reasons.
  expect(await run('CREATE PROCEDURE p IS BEGIN nonsense; END;')).toMatchObject({
    resultSets: [],
    error: expect.stringMatching(/creation succeeded with compilation errors.*\n.*USER_ERRORS/),
  })
})

test('a notice of the server stands beside the rows', async () => {
  const notice = 'ORA-28002: the password will expire within 7 days'
  const { run } = await connectScripted(() => ({
    columns: [['ID', oracledb.DB_TYPE_NUMBER]],
    rows: [['1']],
    notice,
  }))
  expect(await run('SELECT id FROM t')).toMatchObject({ resultSets: [{ rowCount: 1 }], messages: [notice] })
})

test('a failure tells the server’s own text, and the next statement runs', async () => {
  const { run } = await connectScripted(({ sql }) =>
    sql.includes('nowhere') ? new Error('ORA-00942: table or view does not exist') : { affectedRows: 1 },
  )
  // The server's code is set in front of its message, which is kept whole.
  expect(await run('SELECT * FROM nowhere')).toMatchObject({
    resultSets: [],
    error: expect.stringContaining('[Code ORA-00942] ORA-00942: table or view does not exist'),
  })
  expect(await run('DELETE FROM t')).toMatchObject({ resultSets: [{ affectedRows: 1 }] })
})

/**
 * What a cancelled statement says when it was already sent and may have changed something.
 */
const MAY_LAST = /^Query cancelled\.\nIt may have taken effect/

test('a running statement can be cancelled, and one that waits for it too', async () => {
  const { provider, log, run } = await connectScripted(({ sql }) =>
    sql.startsWith('CALL') ? new Promise(() => {}) : { affectedRows: 1 },
  )
  // The text of each statement serves as its query ID, too. Both use one session, so the DELETE
  // waits behind the CALL.
  const [slow, waiting] = ['CALL slow()', 'DELETE FROM t'].map((sql) =>
    provider.executeQuery({ connectionId: 'test', sql, queryId: sql }),
  )
  // The log has the CALL alone: the DELETE hasn't been sent.
  await vi.waitFor(() => expect(log).toEqual(['CALL slow()']), 10_000)
  expect(await provider.cancelQuery('test', 'DELETE FROM t')).toBe(true)
  // It didn't reach the server, so the message has no word about a possible effect.
  expect((await waiting)?.error).toBe('Query cancelled.')
  // A query ID counts within its connection, so the same one under another connection finds
  // nothing.
  expect(await provider.cancelQuery('other', 'CALL slow()')).toBe(false)
  expect(await provider.cancelQuery('test', 'CALL slow()')).toBe(true)
  // The server may have been done: then its answer is thrown away.
  expect((await slow)?.error).toMatch(MAY_LAST)
  // The statement is over, and its ID must be forgotten.
  expect(await provider.cancelQuery('test', 'CALL slow()')).toBe(false)

  // Disconnecting has to end a running statement as well, or its promise would stay open.
  const last = run('CALL slow()')
  await vi.waitFor(() => expect(log.filter((entry) => entry === 'CALL slow()')).toHaveLength(2), 10_000)
  await provider.disconnect('test')
  expect((await last).error).toMatch(MAY_LAST)
  expect(log.filter((entry) => entry === 'logoff')).toHaveLength(1)
})

test('a cancelled query changes nothing, and a cancelled change of a table may be made', async () => {
  const { provider, log } = await connectScripted(() => new Promise(() => {}))
  // The keys are the SQL texts, which are also what the log is searched for. Both functions take
  // the same request, so the loop can treat them alike.
  const runs = {
    'SELECT 1 FROM dual': provider.executeQuery.bind(provider),
    'ALTER TABLE t ADD late int': ({ sql = '', queryId = '' }) =>
      provider.rowEditor.alterTable({ connectionId: 'test', schema: '', tableName: 'T' }, sql, queryId),
  }
  const errors: unknown[] = []
  for (const [sql, start] of Object.entries(runs)) {
    const outcome = start({ connectionId: 'test', sql, queryId: 'slow' })
    await vi.waitFor(() => expect(log).toContain(sql), 10_000)
    expect(await provider.cancelQuery('test', 'slow')).toBe(true)
    // The two calls return different types, and Object lets the error be read from either.
    errors.push(Object(await outcome).error)
  }
  expect(errors).toEqual(['Query cancelled.', expect.stringMatching(MAY_LAST)])
})

test('a server that doesn’t end a cancelled statement is given up, and the next one has a new session', async () => {
  const { provider, log, run } = await connectScripted(({ sql }) =>
    sql.includes('slow') ? new Promise(() => {}) : { affectedRows: 1 },
  )
  // The break is accepted but ends nothing, as with a server that doesn't react. The real one
  // would make the scripted server answer with ORA-01013.
  vi.spyOn(createRequire(import.meta.url)('oracledb').Connection.prototype, 'break').mockResolvedValue(
    undefined,
  )
  // Starts a statement, cancels it and lets ten seconds pass, after which the provider must have
  // stopped waiting for the server.
  const giveUp = async (sql: string, start: 'executeQuery' | 'readQuery' | 'alterTable') => {
    const slow =
      start === 'alterTable'
        ? provider.rowEditor.alterTable({ connectionId: 'test', schema: '', tableName: 'T' }, sql, 'slow')
        : provider[start]({ connectionId: 'test', sql, queryId: 'slow' })
    await vi.waitFor(() => expect(log).toContain(sql), 10_000)
    // The timers are faked after the wait for the log and before the cancel, so the time limit of
    // the cancel is set on the fake clock.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const cancelled = provider.cancelQuery('test', 'slow')
    await vi.advanceTimersByTimeAsync(10_000)
    // The real timers come back before the next statement, which has to open a new session.
    vi.useRealTimers()
    expect(await cancelled).toBe(true)
    const outcome = await slow
    return 'error' in outcome ? outcome.error : undefined
  }
  const isUnclear = /^Query cancelled\.\n.*check whether the statement took effect/
  expect(await giveUp('CALL slow()', 'executeQuery')).toMatch(isUnclear)
  // This would wait behind the hanging CALL if the old session were still in use.
  expect((await run('DELETE FROM t')).error).toBeUndefined()
  expect(await giveUp('ALTER TABLE t ADD slow int', 'alterTable')).toMatch(isUnclear)
  expect(await giveUp('SELECT slow() FROM dual', 'readQuery')).toMatch(/^Query cancelled\./)
  expect((await run('DELETE FROM t')).error).toBeUndefined()
})

test('a lost session that was in another schema is told once, and then replaced', async () => {
  const { run } = await connectScripted(() => ({ affectedRows: 1 }))
  await run('ALTER SESSION SET CURRENT_SCHEMA = other')
  const { prototype } = createRequire(import.meta.url)('oracledb').Connection
  // One failed ping makes the session count as lost. The next ping works again.
  vi.spyOn(prototype, 'ping').mockRejectedValueOnce(new Error('The line is dead.'))
  // A new session would be back in the login's own schema, and the DELETE could hit another table
  // of the same name. So it isn't run, and the user is told what was lost.
  expect((await run('DELETE FROM t')).error).toContain('the schema OTHER. This statement was not run.')
  expect((await run('DELETE FROM t')).error).toBeUndefined()
})

test('the program reads beside the user’s session, where nothing can be changed', async () => {
  const { provider, log, statements, run } = await connectScripted(({ sql }) =>
    sql.startsWith('SELECT') ? { columns: [['ID', oracledb.DB_TYPE_NUMBER]], rows: [['1']] } : {},
  )
  const read = (sql: string, rerunOf?: QueryResult) =>
    provider.readQuery({ connectionId: 'test', sql, rerunOf })
  expect((await read('SELECT purge() FROM dual')).resultSets).toMatchObject([{ rowCount: 1 }])
  // The query calls a function, which might write. The read-only transaction comes first to forbid
  // that, and the rollback ends it.
  expect(log).toEqual(['SET TRANSACTION READ ONLY', 'SELECT purge() FROM dual', 'rollback'])
  // With autocommit the first statement would already end the transaction.
  expect(statements.map(({ autoCommit }) => autoCommit)).toEqual([false, false])
  expect((await read('DROP TABLE t')).error).toBe('The program runs only queries by itself.')

  await run('ALTER SESSION SET CURRENT_SCHEMA = other')
  const shown = await run('SELECT id FROM t')
  // A result remembers what was special about the session it came from. The schema is in capitals,
  // as the server reports it.
  expect(shown.ownSession).toBe('the schema OTHER')
  // The result is handed along as rerunOf, and its session still has the same state, so the read
  // is allowed.
  expect((await read('SELECT id FROM t', shown)).error).toBeUndefined()
  await run('ALTER SESSION SET CURRENT_SCHEMA = scott')
  expect((await run('SELECT id FROM t')).ownSession).toBeUndefined()
  // Back in the login's own schema the same text could mean another table, so the earlier result
  // can't be read again.
  expect((await read('SELECT id FROM t', shown)).error).toContain('Your SQL session has changed')
})

/*
 * Sends SQL texts through a provider to a server with scripted answers, and compares what the
 * caller is told with what was really sent. `run` stands for what the user types, which normally
 * goes to one lasting session; `read` stands for the program's own questions, which normally run
 * in a transaction that is rolled back. A `silence` in an answer leaves the statement hanging, so
 * that a test can cancel it, let it time out or cut the line. The connection is made anew before
 * each test, so no transaction or temporary table is carried over. Many of the expectations
 * concern what a failed or cancelled run may say about the user's changes.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { eventually } from '@/providers/testing/eventually'
import { startLine } from '@/providers/testing/startLine'
import type { ReadRequest } from '@/shared/data/queryRequest'
import { changed, rowsOf } from './testing/answers'
import type { AnswerPart } from './testing/tdsTokens'
import { connectProvider, describeProfile } from './testing/testProvider'

const { server, provider, run } = await connectProvider()

const silence: AnswerPart = { kind: 'silence' }
/**
 * The first match counts. `SELECT SLOW` fits the general SELECT as well, so the slow texts have to
 * come first.
 */
const ANSWERS: [RegExp, AnswerPart[]][] = [
  [/^(SELECT )?SLOW/, [silence]],
  [/^UPDATE/, [changed(5)]],
  [/^DELETE/, [changed(1)]],
  [/^PRINT/, [{ kind: 'message', text: 'hello' }]],
  [/^SELECT/, [rowsOf({ n: 'int' }, [1], [2], [3])]],
  [/^FAIL/, [{ kind: 'error', number: 208, text: "Invalid object name 'x'.", line: 3, procedure: 'dbo.p' }]],
]

const read = (sql: string, rest: Partial<ReadRequest> = {}) =>
  provider.readQuery({ connectionId: 'test', sql, ...rest })

beforeEach(async () => {
  // The user's session lives as long as its connection.
  await provider.connect(describeProfile(server), server)
  // Has to follow `connect`: the list of requests starts anew here, and the tests expect only
  // their own in it.
  server.answerWith(({ sql }) => ANSWERS.find(([text]) => text.test(sql))?.[1])
})

const readSessions = (): number[] => [...new Set(server.requests.map(({ session }) => session))]
const readTexts = (): string[] => server.requests.map(({ sql }) => sql).filter((sql) => sql !== '(reset)')

/**
 * Hands on the promise of the run itself, so awaiting this function waits for the end of the run
 * and not just for its start. Callers keep the promise, cancel, and await it afterwards.
 */
const startSlow = async (queryId = 'slow', rest = {}) => {
  // Only what is sent from here on counts, or an earlier SLOW would be taken for this one.
  const before = server.requests.length
  const result = run('SLOW', { queryId, ...rest })
  await eventually(() => expect(server.requests.slice(before).map(({ sql }) => sql)).toContain('SLOW'))
  return result
}

test('changes are counted in messages, with one empty result for all', async () => {
  // A batch without a result adds its count after its own messages, hence `hello` before the 0
  // rows of PRINT. The empty result is added once, at the end, as no batch brought any.
  expect(await run('UPDATE t\nGO\nDELETE t\nGO\nPRINT 1')).toMatchObject({
    dialect: 'tsql',
    resultSets: [{ columns: [], rows: [], rowCount: 0, affectedRows: 0 }],
    messages: ['(5 rows affected)', '(1 row affected)', 'hello', '(0 rows affected)'],
  })
})

test('a text without a batch isn’t sent', async () => {
  expect(await run('\nGO\nGO')).toMatchObject({ resultSets: [], messages: [] })
  expect(server.requests).toEqual([])
})

test('each result has its page', async () => {
  server.answerWith(() => [rowsOf({ n: 'int' }, [1], [2], [3]), rowsOf({ m: 'int' }, [4], [5], [6])])
  // Page 2 of three rows, two to a page, holds just the third: `rowCount` is that of the page, the
  // estimate that of the whole result.
  expect(await run('SELECT', { pageSize: 2, page: 2 })).toMatchObject({
    resultSets: [
      { rows: [{ n: 3 }], rowCount: 1, totalRowCountEstimate: 3, affectedRows: 3 },
      { rows: [{ m: 6 }] },
    ],
    messages: [],
  })
})

test('columns without a name get one, and equal names a number', async () => {
  const int = (name: string) => ({ name, type: 'int' as const })
  // A row is an object, so two columns called `id` would overwrite each other: the second becomes
  // `id_2`. The identity column is also marked as the key.
  const columns = [int(''), int('id'), { ...int('id'), isIdentity: true }]
  server.answerWith(() => [{ kind: 'rows', columns, rows: [[1, 2, 3]] }])
  expect((await run('SELECT')).resultSets).toMatchObject([
    {
      columns: [
        { name: 'column_1', dataType: 'int', nullable: true },
        { name: 'id' },
        { name: 'id_2', isIdentity: true, isPrimaryKey: true, nullable: false },
      ],
      rows: [{ column_1: 1, id: 2, id_2: 3 }],
    },
  ])
})

test('the program reads a memory-optimized table outside its transaction, unless the text may change something', async () => {
  server.answerWith(({ sql }) => {
    if (!sql.includes('fast')) return undefined
    // An odd number of these texts means that a BEGIN has no ROLLBACK yet. It's 1 at the first
    // SELECT, which is refused, and 2 when it's repeated, which works.
    const isRefused = readTexts().filter((text) => /TRANSACTION/.test(text)).length % 2 === 1
    return isRefused
      ? [{ kind: 'error', number: 41_368, text: 'Accessing memory optimized tables …' }]
      : [rowsOf({ n: 'int' }, [1])]
  })
  expect((await read('SELECT ISNULL(n, 0) FROM fast')).resultSets).toHaveLength(1)
  expect(readTexts()).toEqual([
    'BEGIN TRANSACTION',
    'SELECT ISNULL(n, 0) FROM fast',
    'ROLLBACK TRANSACTION',
    'SELECT ISNULL(n, 0) FROM fast',
  ])
  // The count is 3 by now, so DELETE is refused too. It isn't repeated, because outside the
  // transaction nothing would undo it.
  expect((await read('DELETE fast')).error).toContain('Accessing memory optimized tables')
  expect(readTexts().slice(4)).toEqual(['BEGIN TRANSACTION', 'DELETE fast', 'ROLLBACK TRANSACTION'])
})

test('a failure ends the script and keeps what came before it', async () => {
  expect(await run('SELECT 1\nGO\nFAIL\nGO\nDELETE t')).toMatchObject({
    resultSets: [{ rowCount: 3 }],
    error: "[Msg 208, Line 3, Proc dbo.p] Invalid object name 'x'.",
  })
  expect(readTexts()).toEqual(['SELECT 1', 'FAIL'])
})

test('all that the user runs shares one session, with its database and temporary tables', async () => {
  await run('USE other\nGO\nSELECT 1 AS a INTO #own')
  await Promise.all([run('SELECT * FROM #own'), run('UPDATE t'), read('SELECT 2')])
  await run('BEGIN TRAN\nGO\nDELETE t\nGO 3\nROLLBACK')
  // Eight texts fit: USE, SELECT INTO, the SELECT from #own, UPDATE, BEGIN TRAN, and DELETE three
  // times because of `GO 3`. The `$` keeps out the BEGIN TRANSACTION of the read.
  const typed = server.requests.filter(({ sql }) => /own|other|UPDATE|DELETE|^BEGIN TRAN$/.test(sql))
  expect(typed).toHaveLength(8)
  expect(new Set(typed.map(({ session }) => session)).size).toBe(1)
  const found = server.requests.find(({ sql }) => sql === 'SELECT 2')
  expect(found?.session).not.toBe(typed[0]?.session)
})

test('a plain query doesn’t wait for another one', async () => {
  const slow = startSlow()
  // SLOW keeps its session busy until it's cancelled, so this answer can only come from another
  // one.
  expect((await run('SELECT n FROM t')).resultSets).toMatchObject([{ rowCount: 3 }])
  await provider.cancelQuery('test', 'slow')
  await slow
})

test('an open transaction goes on from run to run, and no edit falls into it', async () => {
  await run('BEGIN TRAN')
  await run('SELECT 1')
  const edit = { connectionId: 'test', schema: 'dbo', tableName: 't', values: { a: 1 } }
  // The edit is refused before anything is sent, as the list of texts below proves.
  expect(await provider.rowEditor.insertTableRow(edit)).toMatchObject({
    ok: false,
    error: 'A transaction that you began is still open: run COMMIT or ROLLBACK, then try again.',
  })
  await run('COMMIT')
  expect(readSessions()).toHaveLength(1)
  expect(readTexts()).toEqual(['BEGIN TRAN', 'SELECT 1', 'COMMIT'])
})

test('a failed text undoes the transaction that it began', async () => {
  // The text began the transaction itself, so its failure undoes it. COMMIT is never reached, and
  // the DELETE is gone with the rest.
  const { error } = await run('BEGIN TRAN\nGO\nDELETE t\nGO\nFAIL\nGO\nCOMMIT')
  expect(error).toMatch(/Invalid object name 'x'.\nThe open transaction was rolled back.$/)
  expect(readTexts()).toEqual(['BEGIN TRAN', 'DELETE t', 'FAIL', 'ROLLBACK TRANSACTION'])
  // The first DELETE ran before BEGIN TRAN and lasts, so the rollback alone would tell only half
  // of the story.
  expect((await run('DELETE t\nGO\nBEGIN TRAN\nGO\nDELETE t\nGO\nFAIL')).error).toMatch(
    /\nThe open transaction was rolled back.\nOther statements of the text took effect/,
  )
  // Here COMMIT came before the failure, so nothing is left to roll back and the message must not
  // claim that it was.
  expect((await run('BEGIN TRAN\nGO\nDELETE t\nGO\nCOMMIT\nGO\nFAIL')).error).toMatch(/may have taken effect/)
})

test('a failed text without a transaction tells what it left', async () => {
  server.answerWith(({ sql }) =>
    sql.startsWith('FAIL')
      ? [
          changed(1),
          rowsOf({ n: 'int' }, [1]),
          changed(2),
          { kind: 'error', number: 208, text: 'No x.', line: 3 },
        ]
      : [changed(1)],
  )
  const { error, stoppedAt } = await run('DELETE t\nGO\nFAIL\n\nx')
  expect(error).toMatch(/^\[Msg 208, Line 5\] No x.\nOther statements of the text took effect: check/)
  expect(stoppedAt).toBe('DELETE t\nGO\nFAIL\n\n'.length)
})

test('what a read changes is undone', async () => {
  await read('SELECT purge()')
  expect(readTexts()).toEqual(['BEGIN TRANSACTION', 'SELECT purge()', 'ROLLBACK TRANSACTION'])
})

test('a read sees only committed rows, and says so where the user’s transaction holds them', async () => {
  server.answerWith(({ sql }) =>
    sql === 'SELECT 1'
      ? [{ kind: 'error', number: 1222, text: 'Lock request time out.', line: 1 }]
      : [changed(1)],
  )
  await run('BEGIN TRAN')
  // The server tells only of the lock. The hint is added because this is a read that ran into a
  // lock timeout.
  expect((await read('SELECT 1')).error).toMatch(/Lock request time out.\nYour open transaction may hold/)
  // By default a SQL Server session waits for a lock without end, so the reader sets 5 seconds
  // before it begins.
  expect(readTexts()).toEqual([
    'BEGIN TRAN',
    'SET LOCK_TIMEOUT 5000',
    'BEGIN TRANSACTION',
    'SELECT 1',
    'ROLLBACK TRANSACTION',
  ])
  expect(readSessions()).toHaveLength(2)
  await run('ROLLBACK')
})

test('rows that only the user’s session reads can be exported, and others are read without it', async () => {
  await run('SELECT 1 AS a INTO #own')
  const shown = await run('SELECT * FROM #own')
  expect(shown.ownSession).toBe('temporary tables')
  // A `#` within a name or within brackets doesn't make a temporary table.
  expect((await run('SELECT no#1, [Item #2] FROM t')).ownSession).toBeUndefined()
  // With `rerunOf`, the read goes to the user's session, the only one that knows #own. That's why
  // there is still one session in the list.
  expect((await read('SELECT * FROM #own', { rerunOf: shown })).resultSets).toMatchObject([{ rowCount: 3 }])
  expect(readSessions()).toHaveLength(1)
  await run('BEGIN TRAN')
  expect((await read('SELECT * FROM #own', { rerunOf: shown })).error).toContain('run COMMIT or ROLLBACK')
  await run('COMMIT')
  await run('USE staging')
  expect((await run('SELECT 1')).ownSession).toBe('the database staging')
  // The result was shown before USE. In another database the same text could read something else,
  // so it's refused.
  expect((await read('SELECT * FROM #own', { rerunOf: shown })).error).toContain('session has changed')
})

test('a cancelled run ends at once, and its transaction stays', async () => {
  await run('BEGIN TRAN')
  const slow = run('SELECT 1\nGO\nSLOW\nGO\nDELETE t', { queryId: 'slow' })
  await eventually(() => expect(readTexts()).toContain('SLOW'))
  // Both the connection and the query must fit for a run to be cancelled.
  expect(await provider.cancelQuery('test', 'other')).toBe(false)
  expect(await provider.cancelQuery('other', 'slow')).toBe(false)
  expect(await provider.cancelQuery('test', 'slow')).toBe(true)
  expect(await slow).toMatchObject({
    resultSets: [{ rowCount: 3 }],
    // The server may have been done: then its answer is thrown away.
    error: expect.stringMatching(/^Query cancelled\.\nIt may have taken effect/),
  })
  // A run that has ended is forgotten, so there is nothing to cancel a second time.
  expect(await provider.cancelQuery('test', 'slow')).toBe(false)
  expect((await run('ROLLBACK')).error).toBeUndefined()
  expect(readSessions()).toHaveLength(1)
  expect(readTexts()).not.toContain('DELETE t')
})

// A lone SELECT changes nothing, and a transaction that the text began is undone. A bare DELETE
// may have been finished before the cancel arrived, so its fate stays open.
test.each([
  ['SELECT * FROM slow', /^Query cancelled\.$/],
  ['BEGIN TRAN; DELETE slow', /^Query cancelled\.\nThe open transaction was rolled back\.$/],
  ['DELETE slow', /^Query cancelled\.\nIt may have taken effect/],
])('“cancelled” stands alone only where nothing can have changed: %s', async (sql, told) => {
  server.answerWith((sent) => (sent.sql.includes('slow') ? [silence] : undefined))
  const slow = run(sql, { queryId: 'slow' })
  await eventually(() => expect(readTexts()).toContain(sql))
  expect(await provider.cancelQuery('test', 'slow')).toBe(true)
  expect((await slow).error).toMatch(told)
})

test('rows without end show their page', async () => {
  // The silence after the third row means that the result never ends. Once the page of two is full
  // the statement can be stopped, as no transaction is open that this might end. The total stays
  // unknown.
  server.answerWith(() => [rowsOf({ n: 'int' }, [1], [2], [3]), silence])
  const { error, resultSets } = await run('SELECT n FROM t', { pageSize: 2 })
  expect(error).toBeUndefined()
  expect(resultSets).toMatchObject([{ rows: [{ n: 1 }, { n: 2 }], truncated: true }])
  expect(resultSets[0]?.totalRowCountEstimate).toBeUndefined()
})

test('more reads than sessions wait for each other, and can be cancelled meanwhile', async () => {
  const names = Array.from({ length: 10 }, (_, index) => `slow ${index}`)
  const slow = names.map((name) => read('SLOW', { queryId: name }))
  const last = read('SELECT last', { queryId: 'last' })
  // Nine of the ten slow reads get a session; the tenth and `last` wait for one. Cancelled while
  // it waits, `last` never reaches the server.
  await eventually(() => expect(readTexts().filter((sql) => sql === 'SLOW')).toHaveLength(9))
  expect(await provider.cancelQuery('test', 'last')).toBe(true)
  expect((await last).error).toBe('Query cancelled.')
  for (const name of names) await provider.cancelQuery('test', name)
  await Promise.all(slow)
  expect(readTexts()).not.toContain('SELECT last')
})

// Seconds are rounded to the nearest: 40 ms gives 0, where rounding up would give 1, and 501 ms
// gives 1, where cutting off would give 0.
test.each([
  [40, 0],
  [501, 1],
])('after %i ms a run ends as timed out', async (timeoutMs, seconds) => {
  expect((await run('SELECT SLOW', { timeoutMs })).error).toBe(
    `Query timed out after ${seconds}s. The database server may be busy or the connection was interrupted.`,
  )
  expect((await run('SELECT 1')).error).toBeUndefined()
})

test('a lost connection takes its transaction along and says so, once', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await run('BEGIN TRAN')
  server.dropConnections()
  // Waits until the loss has been noticed, so that COMMIT meets a session known to be lost.
  await eventually(() => expect(provider.getActive('test').userSession.latest?.isLost).toBe(true))
  // COMMIT must not quietly run in a new session, or the user would believe that the changes were
  // kept. Once told, the next run gets a new session.
  expect((await run('COMMIT')).error).toBe(
    'The connection was lost, and the changes of the open transaction were rolled back.',
  )
  expect((await run('SELECT 1')).error).toBeUndefined()
})

test('on a dead line a cancelled statement is never sent, and the next one has a new session', async () => {
  const { server: far, fallSilent } = await startLine(server)
  await provider.connect(describeProfile(far, { id: 'far' }), server)
  onTestFinished(() => provider.disconnect('far'))
  const runFar = (sql: string, queryId?: string) =>
    provider.executeQuery({ connectionId: 'far', sql, queryId })
  await runFar('SELECT 1')
  fallSilent()
  const cancelled = runFar('DELETE t', 'cancelled')
  expect(await provider.cancelQuery('far', 'cancelled')).toBe(true)
  // The DELETE never arrived, as the texts below show, so the message may stand without a warning.
  expect((await cancelled).error).toBe('Query cancelled.')
  expect((await runFar('SELECT 2')).error).toBeUndefined()
  expect(readTexts()).toEqual(['SELECT 1', 'SELECT 2'])

  const table = { connectionId: 'far', schema: 'dbo', tableName: 't' }
  const sent = {
    // SLOW has to be first: the wait below searches all texts joined together, and an earlier
    // `SLOW ALTER` would satisfy it too soon.
    SLOW: () => runFar('SLOW', 'sent'),
    'SLOW ALTER': () => provider.rowEditor.alterTable(table, 'SLOW ALTER', 'sent'),
  }
  for (const [text, send] of Object.entries(sent)) {
    const outcome = send()
    await eventually(() => expect(readTexts().join()).toContain(text))
    // The line falls silent only after the statement has arrived. The server may then carry it out
    // without its answer getting through, so the user is asked to check.
    fallSilent()
    expect(await provider.cancelQuery('far', 'sent')).toBe(true)
    expect(await outcome).toMatchObject({
      error: expect.stringMatching(/^Query cancelled\.\n.*check whether the statement took effect/),
    })
  }
})

import { beforeEach, expect, test, vi } from 'vitest'
import { eventually } from '@/providers/testing/eventually'
import { changed, rowsOf } from './testing/answers'
import type { AnswerPart } from './testing/tdsTokens'
import { connectProvider } from './testing/testProvider'

const { server, provider, run } = await connectProvider()

const silence: AnswerPart = { kind: 'silence' }
const ANSWERS: [RegExp, AnswerPart[]][] = [
  [/^SLOW/, [silence]],
  [/^UPDATE/, [changed(5)]],
  [/^DELETE/, [changed(1)]],
  [/^PRINT/, [{ kind: 'message', text: 'hello' }]],
  [/^SELECT/, [rowsOf({ n: 'int' }, [1], [2], [3])]],
  [/^FAIL/, [{ kind: 'error', number: 208, text: "Invalid object name 'x'.", line: 3, procedure: 'dbo.p' }]],
]

beforeEach(() => server.answerWith(({ sql }) => ANSWERS.find(([text]) => text.test(sql))?.[1]))

const readSessions = (): number[] => [...new Set(server.requests.map(({ session }) => session))]
const readTexts = (): string[] => server.requests.map(({ sql }) => sql).filter((sql) => sql !== '(reset)')

const startSlow = async (queryId = 'slow', rest = {}) => {
  const before = server.requests.length
  const result = run('SLOW', { queryId, ...rest })
  await eventually(() => expect(server.requests.slice(before).map(({ sql }) => sql)).toContain('SLOW'))
  return result
}

test('changes are counted in messages, with one empty result for all', async () => {
  expect(await run('UPDATE t\nGO\nDELETE t\nGO\nPRINT 1')).toMatchObject({
    dialect: 'tsql',
    resultSets: [{ columns: [], rows: [], rowCount: 0, affectedRows: 0 }],
    messages: ['(5 rows affected)', '(1 row affected)', 'hello', '(0 rows affected)'],
  })
})

test('a text without a batch isn’t sent', async () => {
  expect(await run('\nGO\nGO')).toMatchObject({ resultSets: [], messages: [], executionTimeMs: 0 })
  expect(server.requests).toEqual([])
})

test('each result has its page', async () => {
  server.answerWith(() => [rowsOf({ n: 'int' }, [1], [2], [3]), rowsOf({ m: 'int' }, [4], [5], [6])])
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

test('a failure ends the script and keeps what came before it', async () => {
  expect(await run('SELECT 1\nGO\nFAIL\nGO\nDELETE t')).toMatchObject({
    resultSets: [{ rowCount: 3 }],
    error: "[Msg 208, Line 3, Proc dbo.p] Invalid object name 'x'.",
  })
  expect(readTexts()).toEqual(['SELECT 1', 'FAIL'])
})

test('all batches of a script run in one session, also beside others', async () => {
  const slow = startSlow()
  await Promise.all([1, 2, 3].map((n) => run(`BEGIN TRAN ${n}\nGO\nDELETE ${n}\nGO 3\nROLLBACK ${n}`)))
  const sessionsOf = (n: number) =>
    server.requests.filter(({ sql }) => sql.endsWith(` ${n}`)).map(({ session }) => session)
  for (const n of [1, 2, 3]) {
    expect(sessionsOf(n)).toHaveLength(5)
    expect(new Set(sessionsOf(n)).size).toBe(1)
  }
  await provider.cancelQuery('test', 'slow')
  await slow
})

test('a session starts anew for each run, so that USE and settings end with theirs', async () => {
  await run('USE other')
  await run('SELECT 1')
  expect(server.requests.slice(-2)).toMatchObject([{ sql: '(reset)' }, { sql: 'SELECT 1' }])
})

test('temporary tables stay for the next runs, until one goes to another database', async () => {
  await run('SELECT 1 AS a INTO #own')
  await run('SELECT * FROM #own')
  await run('USE other')
  expect(readSessions()).toHaveLength(1)
  expect(server.requests.slice(-2)).toMatchObject([{ sql: 'SELECT * FROM #own' }, { sql: 'USE other' }])
  await run('SELECT 1')
  expect(server.requests.at(-2)?.sql).toBe('(reset)')
})

test('an open transaction goes on from run to run, and no edit falls into it', async () => {
  await run('BEGIN TRAN')
  await run('SELECT 1')
  const edit = { connectionId: 'test', schema: 'dbo', tableName: 't', values: { a: 1 } }
  expect(await provider.rowEditor.insertTableRow(edit)).toMatchObject({
    ok: false,
    error: 'A transaction that you began is still open: run COMMIT or ROLLBACK, then try again.',
  })
  await run('COMMIT')
  expect(readSessions()).toHaveLength(1)
  expect(readTexts()).toEqual(['BEGIN TRAN', 'SELECT 1', 'COMMIT'])
  expect(provider.getActive('test').heldSessions.sessions).toEqual([])
})

test('a cancelled run ends at once, and its transaction stays', async () => {
  await run('BEGIN TRAN')
  const slow = run('SELECT 1\nGO\nSLOW\nGO\nDELETE t', { queryId: 'slow' })
  await eventually(() => expect(readTexts()).toContain('SLOW'))
  expect(await provider.cancelQuery('test', 'other')).toBe(false)
  expect(await provider.cancelQuery('other', 'slow')).toBe(false)
  expect(await provider.cancelQuery('test', 'slow')).toBe(true)
  expect(await slow).toMatchObject({ resultSets: [{ rowCount: 3 }], error: 'Query cancelled.' })
  expect(await provider.cancelQuery('test', 'slow')).toBe(false)
  expect((await run('ROLLBACK')).error).toBeUndefined()
  expect(readSessions()).toHaveLength(1)
  expect(readTexts()).not.toContain('DELETE t')
})

test('rows without end show their page', async () => {
  server.answerWith(() => [rowsOf({ n: 'int' }, [1], [2], [3]), silence])
  const { error, resultSets } = await run('SELECT n FROM t', { pageSize: 2 })
  expect(error).toBeUndefined()
  expect(resultSets).toMatchObject([{ rows: [{ n: 1 }, { n: 2 }], truncated: true }])
  expect(resultSets[0]?.totalRowCountEstimate).toBeUndefined()
})

test('a run that still waits for a session can be cancelled too', async () => {
  const names = Array.from({ length: 10 }, (_, index) => `slow ${index}`)
  const slow = names.map((name) => run('SLOW', { queryId: name }))
  const last = run('DELETE t', { queryId: 'last' })
  await eventually(() => expect(readTexts().filter((sql) => sql === 'SLOW')).toHaveLength(10))
  expect(await provider.cancelQuery('test', 'last')).toBe(true)
  expect((await last).error).toBe('Query cancelled.')
  for (const name of names) await provider.cancelQuery('test', name)
  await Promise.all(slow)
  await run('SELECT 1')
  expect(readTexts()).not.toContain('DELETE t')
})

test.each([
  [40, 0],
  [501, 1],
])('after %i ms a run ends as timed out', async (timeoutMs, seconds) => {
  expect((await run('SLOW', { timeoutMs })).error).toBe(
    `Query timed out after ${seconds}s. The database server may be busy or the connection was interrupted.`,
  )
  expect((await run('SELECT 1')).error).toBeUndefined()
})

test('a lost connection takes its transaction along and says so, once', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await run('BEGIN TRAN')
  server.dropConnections()
  await eventually(() => expect(provider.getActive('test').heldSessions.sessions[0]?.isLost).toBe(true))
  expect((await run('COMMIT')).error).toBe(
    'The connection was lost, and with it your open transaction or temporary tables. Changes that were not committed were rolled back.',
  )
  expect((await run('SELECT 1')).error).toBeUndefined()
})

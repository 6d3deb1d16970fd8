import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventually } from '@/providers/testing/eventually'
import { startPostgres } from '@/providers/testing/startPostgres'
import { connectProvider } from './testing/testProvider'

const { provider, run, read } = await connectProvider(await startPostgres(), 'CREATE TABLE t (id int)')
beforeEach(() => read('TRUNCATE t'))
afterEach(() => vi.useRealTimers())

const countSleeping = async () => {
  const [row] = await read("SELECT count(*) AS count FROM pg_stat_activity WHERE wait_event = 'PgSleep'")
  return row?.count
}

/** Answers when the server is at work on it. */
const startSlowQuery = async (sql: string) => {
  const result = provider.executeQuery({ connectionId: 'test', sql, queryId: 'slow' })
  await eventually(async () => expect(await countSleeping()).toBe(1))
  return { result }
}

test('each statement of a text gives its result', async () => {
  const { resultSets, messages, error } = await run(`
    INSERT INTO t VALUES (1), (2);
    SELECT 1 AS id, 2 AS id, 3;
    DO $$ BEGIN RAISE NOTICE 'half way'; END $$;
    UPDATE t SET id = 3 WHERE id = 1`)
  expect(error).toBeUndefined()
  expect(messages).toEqual(['half way'])
  expect(resultSets).toMatchObject([
    { columns: [], rows: [], affectedRows: 2 },
    { rows: [{ id: 1, id_2: 2, '?column?': 3 }] },
    { columns: [], rows: [] },
    { affectedRows: 1 },
  ])
  expect(resultSets[1]).not.toHaveProperty('affectedRows')
  expect(resultSets[2]).not.toHaveProperty('affectedRows')
})

test('a page of a result says how much there is', async () => {
  const result = await provider.executeQuery({
    connectionId: 'test',
    sql: 'SELECT generate_series(1, 10) AS n',
    page: 2,
    pageSize: 3,
  })
  expect(result.resultSets).toMatchObject([
    { rows: [{ n: 4 }, { n: 5 }, { n: 6 }], rowCount: 3, totalRowCountEstimate: 10, truncated: true },
  ])
})

test('a failure tells the server’s whole answer and what came before it', async () => {
  const result = await run(`DO $$ BEGIN RAISE NOTICE 'begun'; END $$; SELECT 'x' FROM nowhere`)
  expect(result).toMatchObject({ resultSets: [], messages: ['begun'] })
  expect(result.error).toMatch(/^\[Code 42P01, Position \d+\] relation "nowhere" does not exist$/)
})

test('a failed transaction is over with its run', async () => {
  const failed = await run('BEGIN; INSERT INTO t VALUES (1); SELECT 1/0; COMMIT')
  expect(failed.error).toContain('division by zero')
  expect(failed.messages).toEqual(['The open transaction was rolled back.'])
  expect(await read('SELECT * FROM t')).toEqual([])
})

test('a transaction goes on from run to run, and no edit falls into it', async () => {
  await read('BEGIN; INSERT INTO t VALUES (1)')
  await provider.getCatalog('test')
  const row = { connectionId: 'test', schema: 'public', tableName: 't', values: { id: 2 } }
  expect(await provider.rowEditor.insertTableRow(row)).toMatchObject({
    ok: false,
    error: 'A transaction that you began is still open: run COMMIT or ROLLBACK, then try again.',
  })
  expect(await read('SELECT * FROM t')).toEqual([{ id: 1 }])
  await read('ROLLBACK')
  expect(await provider.rowEditor.insertTableRow(row)).toMatchObject({ ok: true })
  expect(await read('SELECT * FROM t')).toEqual([{ id: 2 }])
})

test('a running query can be cancelled, once, also when all sessions are busy', async () => {
  const queryIds = Array.from({ length: 10 }, (_, index) => `slow ${index}`)
  const results = queryIds.map((queryId) =>
    provider.executeQuery({ connectionId: 'test', sql: 'SELECT pg_sleep(60)', queryId }),
  )
  await eventually(() => expect(provider.getActive('test').activePids.size).toBe(10))
  const cancel = (queryId: string) => provider.cancelQuery('test', queryId)
  expect(await provider.cancelQuery('other', 'slow 0')).toBe(false)
  expect(await Promise.all(queryIds.map(cancel))).not.toContain(false)
  for (const { error } of await Promise.all(results)) {
    expect(error).toContain('canceling statement due to user request')
  }
  expect(await cancel('slow 0')).toBe(false)
})

test('a statement that took too long changes nothing afterwards', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { result } = await startSlowQuery('INSERT INTO t SELECT 1 FROM pg_sleep(3)')
  vi.advanceTimersByTime(30_000)
  expect(await result).toMatchObject({ resultSets: [], error: 'Query read timeout' })
  vi.useRealTimers()
  await eventually(async () => expect(await countSleeping()).toBe(0))
  expect(await read('SELECT * FROM t')).toEqual([])
})

test('a transaction whose connection broke is gone, and the next run has a new one', async () => {
  const [row] = await read('BEGIN; INSERT INTO t VALUES (1); SELECT pg_backend_pid() AS pid')
  const other = await provider.getActive('test').pool.query('SELECT pg_terminate_backend($1)', [row?.pid])
  expect(other.rowCount).toBe(1)
  await eventually(async () => expect((await run('COMMIT')).error).toMatch(/connection/))
  expect(await read('SELECT * FROM t')).toEqual([])
})

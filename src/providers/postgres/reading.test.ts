import { beforeEach, expect, test } from 'vitest'
import { eventually } from '@/providers/testing/eventually'
import { startPostgres } from '@/providers/testing/startPostgres'
import { connectProvider } from './testing/testProvider'

const { provider, run, read } = await connectProvider(
  await startPostgres(),
  `CREATE TABLE t (id int);
   CREATE FUNCTION purge() RETURNS bigint LANGUAGE sql AS
     $$ WITH gone AS (DELETE FROM t RETURNING id) SELECT count(*) FROM gone $$;
   CREATE VIEW slow AS SELECT id, pg_sleep(0.3)::text FROM t;
   CREATE SCHEMA test; CREATE TABLE test.t (id int); INSERT INTO test.t VALUES (99)`,
)
beforeEach(async () => {
  await run('ROLLBACK')
  await read('DISCARD ALL')
  await read('TRUNCATE t; INSERT INTO t VALUES (1), (2)')
})

/** Reads as the program does by itself. */
const look = (sql: string, queryId?: string) => provider.readQuery({ connectionId: 'test', sql, queryId })
const lookAt = async (sql: string) => {
  const { error, resultSets } = await look(sql)
  expect(error).toBeUndefined()
  return resultSets[0]?.rows
}

test.each(['SELECT purge()', 'DELETE FROM t', 'COMMIT; DELETE FROM t', 'CREATE TABLE u ()'])(
  'a read can change nothing: %s',
  async (sql) => {
    expect((await look(sql)).error).toMatch(/read-only transaction|multiple commands/)
    await read('BEGIN; INSERT INTO t VALUES (3)')
    expect((await look(sql)).error).toMatch(/read-only transaction|multiple commands/)
    await read('COMMIT')
    expect(await read('SELECT id FROM t')).toHaveLength(3)
  },
)

test.each([
  'INSERT INTO t VALUES (3)',
  'WITH added AS (INSERT INTO t VALUES (3) RETURNING id) SELECT id FROM added',
  'SELECT 3 AS id INTO u; INSERT INTO t TABLE u',
])('the program sees what the user has not committed, and its failures cost nothing: %s', async (insert) => {
  await read(`BEGIN; ${insert}`)
  expect(await lookAt('SELECT id FROM t')).toHaveLength(3)
  expect((await look('SELECT gone FROM t')).error).toContain('"gone" does not exist')
  await read('UPDATE t SET id = 4 WHERE id = 3')
  await read('COMMIT; DROP TABLE IF EXISTS u')
  expect(await read('SELECT id FROM t')).toEqual([{ id: 1 }, { id: 2 }, { id: 4 }])
})

test('a transaction doesn’t wait for what the program reads in it, nor break when that is cancelled', async () => {
  await read('BEGIN; INSERT INTO t VALUES (3)')
  const [cancelled, slow] = [look('SELECT * FROM slow', 'slow'), lookAt('SELECT * FROM slow')]
  await eventually(async () => expect(await provider.cancelQuery('test', 'slow')).toBe(true))
  expect((await cancelled).error).toBe('Query cancelled.')
  await read('INSERT INTO t VALUES (4)')
  await read('COMMIT')
  expect((await slow)?.length).toBeGreaterThanOrEqual(2)
  expect(await read('SELECT id FROM t')).toHaveLength(4)
})

test('tiles that load in a transaction all show its changes, and none of them holds the user up', async () => {
  await read('BEGIN; INSERT INTO t VALUES (3)')
  const all = Array.from({ length: 6 }, () => lookAt('SELECT * FROM slow'))
  expect(await all[0]).toHaveLength(3)
  const run = provider.executeQuery({ connectionId: 'test', sql: 'SELECT pg_sleep(60)', queryId: 'run' })
  for (const rows of await Promise.all(all)) expect(rows?.length).toBeGreaterThanOrEqual(2)
  expect(await provider.cancelQuery('test', 'run')).toBe(true)
  await run
})

test('a transaction can still be given its isolation after a look at a table, and tells its schemas', async () => {
  await read('BEGIN')
  await read('SET search_path = test')
  const { userSession } = provider.getActive('test')
  expect(userSession.place).toBe('the schema path test')
  await lookAt('SELECT id FROM t')
  await read('SET TRANSACTION ISOLATION LEVEL SERIALIZABLE')
  await read('ROLLBACK')
  expect(userSession.place).toBeUndefined()
})

test('a table opens at once while the user’s statement runs', async () => {
  await read('BEGIN; INSERT INTO t VALUES (3)')
  const slow = provider.executeQuery({ connectionId: 'test', sql: 'SELECT pg_sleep(60)', queryId: 'slow' })
  await eventually(() => expect(provider.getActive('test').queries.isIdle).toBe(false))
  expect(await lookAt('SELECT id FROM t')).toHaveLength(2)
  expect(await provider.cancelQuery('test', 'slow')).toBe(true)
  await slow
})

test('more reads than sessions wait for each other, and can be cancelled meanwhile', async () => {
  const all = Array.from({ length: 25 }, () => lookAt('SELECT * FROM slow'))
  const last = look('SELECT * FROM slow', 'last')
  expect(await provider.cancelQuery('test', 'last')).toBe(true)
  expect((await last).error).toBe('Query cancelled.')
  for (const rows of await Promise.all(all)) expect(rows).toHaveLength(2)
})

test('the user’s session keeps what was set there, and the program’s reads keep to the connection’s own', async () => {
  await read('SET search_path = test')
  await Promise.all([lookAt('SELECT id FROM t'), lookAt('SELECT id FROM t')])
  expect(await lookAt('SELECT id FROM t')).toEqual([{ id: 1 }, { id: 2 }])
  await read('BEGIN; UPDATE t SET id = id + 1; CREATE TEMP TABLE t (id int)')
  expect(await lookAt('SELECT id FROM t')).toEqual([{ id: 1 }, { id: 2 }])
  expect(await read('SELECT id FROM test.t')).toEqual([{ id: 100 }])
  expect(await read('SHOW search_path')).toEqual([{ search_path: 'test' }])
  await read('ROLLBACK')
})

test.each([
  ['temporary tables', 'CREATE TEMP TABLE own AS SELECT 7 AS id', 'SELECT id FROM own', 7, undefined],
  ['the schema path test', 'SET search_path = test', 'SELECT id FROM t', 99, [{ id: 1 }, { id: 2 }]],
])('rows read with %s can be exported, and others read without them', async (own, setUp, sql, id, others) => {
  expect((await run(`SET timezone = 'UTC'; SELECT id FROM t`)).ownSession).toBeUndefined()
  expect((await run('SET search_path = test; SELECT gone')).ownSession).toBeUndefined()
  await read(setUp)
  const shown = await run(sql)
  expect(shown).toMatchObject({ ownSession: own, resultSets: [{ rows: [{ id }] }] })
  expect((await look(sql)).resultSets[0]?.rows).toEqual(others)
  const lookAgain = () => provider.readQuery({ connectionId: 'test', sql, rerunOf: shown })
  expect((await lookAgain()).resultSets[0]?.rows).toEqual([{ id }])
  await read('BEGIN; INSERT INTO public.t VALUES (3)')
  expect((await lookAgain()).resultSets[0]?.rows).toEqual([{ id }])
  await read('ROLLBACK; DISCARD TEMP; RESET search_path')
  expect((await lookAgain()).error).toContain('Your SQL session has changed')
})

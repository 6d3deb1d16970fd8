/*
 * Checks on a running MariaDB server how reads made by the program relate to the session in which
 * the user's own statements run. The helpers run and read work in the user's session, which keeps
 * its database, variables and transaction from call to call, while look and lookAt go through
 * provider.readQuery. Most cases put the session into some state first and then compare what both
 * ways see. They share one server and one connection, so each case has to leave the session
 * usable.
 */
import { beforeEach, expect, test } from 'vitest'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { eventually } from '@/providers/testing/eventually'
import { connectProvider, describeProfile } from './testing/testProvider'

describeWithMariadb('what the program reads from a MySQL server', async (server) => {
  const { provider, run, read } = await connectProvider(
    server,
    `CREATE DATABASE shop; CREATE DATABASE test2; CREATE TABLE shop.t (id int PRIMARY KEY);
     CREATE TABLE shop.log (id int) ENGINE = MyISAM; CREATE TABLE test2.t (id int); INSERT INTO test2.t VALUES (99);
     CREATE FUNCTION shop.purge() RETURNS int BEGIN DELETE FROM shop.t; INSERT INTO shop.log VALUES (1); RETURN 1; END`,
  )
  // ROLLBACK comes first: a transaction left open by a failed case would otherwise swallow the
  // fresh rows. The temporary table has to go too, as it belongs to the session and outlives a
  // case.
  beforeEach(async () => {
    await run('ROLLBACK')
    await read('DROP TEMPORARY TABLE IF EXISTS shop.own')
    await read('DELETE FROM shop.t; INSERT INTO shop.t VALUES (1), (2)')
  })

  const look = (sql: string, queryId?: string) => provider.readQuery({ connectionId: 'test', sql, queryId })
  const lookAt = async (sql: string) => {
    const { error, resultSets } = await look(sql)
    expect(error).toBeUndefined()
    return resultSets[0]?.rows
  }

  test.each([
    'SELECT shop.purge()',
    'DELETE FROM shop.t',
    'SELECT 1; DELETE FROM shop.t',
    'DROP TABLE shop.t',
  ])('a read can change nothing: %s', async (sql) => {
    expect((await look(sql)).error).toMatch(/READ ONLY transaction|SQL syntax/)
    // The second attempt runs while the user has an open transaction with a change of its own,
    // which the refused read must neither end nor undo: rows 1 and 2 plus this 3 make the three
    // found after COMMIT.
    await read('BEGIN; INSERT INTO shop.t VALUES (3)')
    expect((await look(sql)).error).toMatch(/READ ONLY transaction|SQL syntax/)
    await read('COMMIT')
    expect(await read('SELECT id FROM shop.t')).toHaveLength(3)
    // The log is a MyISAM table, so a row written by purge would survive any rollback and show up
    // here.
    expect(await read('SELECT id FROM shop.log')).toEqual([])
  })

  test('statements reach the database that the user went to, whatever the program reads meanwhile', async () => {
    await read('USE test2')
    await read('SET @mark = 5')
    await Promise.all([lookAt('SELECT id FROM shop.t'), lookAt('SELECT SLEEP(0.05) FROM shop.t')])
    await read('BEGIN; UPDATE t SET id = id + @mark')
    expect(await lookAt('SELECT id FROM test2.t')).toEqual([{ id: 104 }])
    expect(await lookAt('SELECT id FROM shop.t')).toEqual([{ id: 1 }, { id: 2 }])
    await read('ROLLBACK')
  })

  test('a table opens at once while the user’s statement runs', async () => {
    await read('BEGIN; UPDATE shop.t SET id = 3 WHERE id = 2')
    const sql = 'SELECT SLEEP(60)'
    const slow = provider.executeQuery({ connectionId: 'test', sql, queryId: 'slow' })
    // Waits until the slow statement occupies the session; an earlier read would prove nothing.
    await eventually(() => expect(provider.getActive('test').queries.isIdle).toBe(false))
    // Id 2 is still there because the session is busy: the read goes past it and sees the
    // committed rows, not the pending change to 3.
    expect(await lookAt('SELECT id FROM shop.t')).toEqual([{ id: 1 }, { id: 2 }])
    expect(await provider.cancelQuery('test', 'slow')).toBe(true)
    await slow
  })

  test('the program reads what is committed or the user’s own, never what others may still undo', async () => {
    const colleague = await provider.getActive('test').catalogPool.getConnection()
    await colleague.query('BEGIN')
    await colleague.query('INSERT INTO shop.t VALUES (2000000)')
    await read('SET autocommit = 0')
    // The colleague's row is uncommitted and must stay hidden, also when the user works without
    // autocommit.
    expect(await lookAt('SELECT id FROM shop.t')).toEqual([{ id: 1 }, { id: 2 }])
    await read('INSERT INTO shop.t VALUES (3)')
    expect(await lookAt('SELECT id FROM shop.t')).toEqual([{ id: 1 }, { id: 2 }, { id: 3 }])
    await read('ROLLBACK')
    await read('SET autocommit = 1')
    // RETURNING makes the INSERT answer with rows like a query, yet it still counts as the user's
    // own pending change.
    await read('BEGIN; INSERT INTO shop.t VALUES (4) RETURNING id')
    expect(await lookAt('SELECT id FROM shop.t')).toEqual([{ id: 1 }, { id: 2 }, { id: 4 }])
    await read('ROLLBACK')
    await colleague.query('ROLLBACK')
    colleague.release()
  })

  test('more reads than sessions wait for each other, and can be cancelled meanwhile', async () => {
    const all = Array.from({ length: 15 }, () => lookAt('SELECT SLEEP(0.1)'))
    const last = look('SELECT SLEEP(0.1)', 'last')
    // The cancel is sent while the read is still queued behind the fifteen others.
    expect(await provider.cancelQuery('test', 'last')).toBe(true)
    expect((await last).error).toBe('Query cancelled.')
    await Promise.all(all)
  })

  test('rows that only the user’s session reads can be exported, and others are read without it', async () => {
    await provider.disconnect('test')
    await provider.connect(describeProfile(server, { database: 'shop' }), server)
    await run("SET time_zone = '+02:00', sql_mode = 'ANSI'; SET search = 1")
    await run('USE nowhere')
    // USE nowhere fails, as no such database was created, so t still means shop.t and the result
    // carries no mark.
    expect((await run('SELECT id FROM t')).ownSession).toBeUndefined()
    const shown = await run('USE test2; SELECT id FROM t')
    expect(shown).toMatchObject({
      ownSession: 'the database test2',
      resultSets: [{}, { rows: [{ id: 99 }] }],
    })
    expect(provider.getActive('test').userSession.place).toBe('the database test2')
    // Passing the earlier result as rerunOf sends the read to the user's session, where t is
    // test2.t; without it the same text reads shop.t.
    const lookAgain = () =>
      provider.readQuery({ connectionId: 'test', sql: 'SELECT id FROM t', rerunOf: shown })
    expect(await lookAt('SELECT id FROM t')).toEqual([{ id: 1 }, { id: 2 }])
    expect((await lookAgain()).resultSets[0]?.rows).toEqual([{ id: 99 }])
    // The second run is asked for while the session is still in test2 but starts after the USE.
    // Its mark has to follow the state at the time it runs.
    const [, inHaste] = await Promise.all([run('USE shop; DO SLEEP(0.2)'), run('SELECT id FROM t')])
    expect(inHaste).toMatchObject({ resultSets: [{ rows: [{ id: 1 }, { id: 2 }] }] })
    expect(inHaste.ownSession).toBeUndefined()
    // The session has moved back to shop since the result was shown, so a rerun would read another
    // table and is refused.
    expect((await lookAgain()).error).toContain('Your SQL session has changed')
    await run('CREATE TEMPORARY TABLE own AS SELECT 7 AS id')
    expect((await run('SELECT id FROM own')).ownSession).toBe('temporary tables or variables')
    expect((await look('SELECT id FROM own')).error).toContain("doesn't exist")
  })
})

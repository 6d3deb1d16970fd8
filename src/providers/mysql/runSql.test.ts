/*
 * Checks on a running MariaDB server how texts of SQL are run in the user's session: the results
 * given for each statement, the error messages, cancelling, and what becomes of transactions,
 * settings and the session itself when something fails. The helpers run and read use the
 * connection named test, whose session lasts from call to call. Other connections from its pool
 * play rivals or end that session. Many cases change session or global settings and put them back,
 * because the cases after them rely on the defaults.
 */
import { utimesSync } from 'node:fs'
import { setTimeout } from 'node:timers/promises'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { analyzeSqlSafety } from '@/providers/safety/analyzeSqlSafety'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { eventually } from '@/providers/testing/eventually'
import { buildSearchPredicate } from '@/shared/sql/gridSql/filterPredicates'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { connectProvider, describeProfile } from './testing/testProvider'

describeWithMariadb('SQL on a MySQL server', async (server) => {
  const { provider, run, read } = await connectProvider(
    server,
    `CREATE DATABASE shop; CREATE TABLE shop.t (id int AUTO_INCREMENT PRIMARY KEY, name varchar(9));
     CREATE PROCEDURE shop.both() BEGIN SELECT 1 AS a; SELECT 2 AS b; END;
     CREATE PROCEDURE shop.rename() UPDATE shop.t SET name = 'd'`,
  )
  // TRUNCATE also restarts AUTO_INCREMENT, and many cases count on the first new row having id 1.
  // DELETE would not do that.
  beforeEach(() => read('TRUNCATE shop.t'))
  const insertRow = () =>
    provider.rowEditor.insertTableRow({
      connectionId: 'test',
      schema: 'shop',
      tableName: 't',
      values: { id: 2 },
    })

  /** Returns when the server is working on the query. */
  const startSlowQuery = async (sql: string) => {
    const result = provider.executeQuery({ connectionId: 'test', sql, queryId: 'slow' })
    // The state 'User sleep' belongs to SLEEP, so a text given here has to contain one. The search
    // covers the whole server and expects exactly one sleeping session.
    const findSleeping = "SELECT ID FROM information_schema.PROCESSLIST WHERE STATE = 'User sleep'"
    await eventually(async () => {
      const { resultSets } = await provider.readQuery({ connectionId: 'test', sql: findSleeping })
      expect(resultSets[0]?.rowCount).toBe(1)
    })
    // The promise is wrapped in an object because an async function that returned it bare would
    // wait for the slow query to end.
    return { result }
  }

  test('each statement of a text gives its result', async () => {
    // Four statements give six results, as the CALL answers with its two queries and a closing
    // status. The apostrophe in the last comment must not be taken for the start of a string.
    const { resultSets, error } = await run(`
      INSERT INTO shop.t (name) VALUES ('a'), ('b');
      SELECT id, name AS id, '' FROM shop.t;
      CALL shop.both();
      UPDATE shop.t SET name = 'c' WHERE id = 1; -- that's all`)
    expect(error).toBeUndefined()
    // Rows are objects, so column names have to be unique: the second id becomes id_2, and the
    // column without a name takes its position, column_3.
    expect(resultSets).toMatchObject([
      { columns: [], rows: [], rowCount: 0, affectedRows: 2 },
      {
        columns: [
          { name: 'id', isPrimaryKey: true, isIdentity: true },
          { name: 'id_2' },
          { name: 'column_3' },
        ],
        rows: [{ id: 1, id_2: 'a', column_3: '' }, { id: 2 }],
      },
      { rows: [{ a: 1 }] },
      { rows: [{ b: 2 }] },
      { columns: [], affectedRows: 0 },
      { affectedRows: 1 },
    ])
    // This column is named id by its alias but holds name, so it must not pass for the key.
    expect(resultSets[1]?.columns[1]).not.toHaveProperty('isPrimaryKey')
    expect(resultSets[1]).not.toHaveProperty('affectedRows')
    expect(resultSets[0]).not.toHaveProperty('truncated')
  })

  test('a single statement gives one result, even without rows', async () => {
    // An empty result still describes its two columns, so that a grid can show its header.
    expect((await run('SELECT * FROM shop.t')).resultSets).toMatchObject([{ rows: [], columns: [{}, {}] }])
    expect((await run('DELETE FROM shop.t')).resultSets).toMatchObject([{ affectedRows: 0 }])
  })

  test('a page of a result says how much there is', async () => {
    // MariaDB provides seq_1_to_1000 as a virtual table of the numbers 1 to 1000, so nothing has
    // to be filled in.
    const sql = 'SELECT seq FROM shop.seq_1_to_1000'
    const runPage = async (options: { page?: number; pageSize?: number }) =>
      (await provider.executeQuery({ connectionId: 'test', sql, ...options })).resultSets
    // Page 2 with 3 rows a page skips 1 to 3 and gives 4 to 6.
    const rows = [{ seq: 4 }, { seq: 5 }, { seq: 6 }]
    expect(await runPage({ page: 2, pageSize: 3 })).toMatchObject([
      { rows, rowCount: 3, totalRowCountEstimate: 1000, truncated: true },
    ])
    // Without options a result stops at 500 rows, while a pageSize of 0 lifts the limit.
    expect(await runPage({})).toMatchObject([{ rowCount: 500, truncated: true }])
    expect(await runPage({ pageSize: 0 })).toMatchObject([{ rowCount: 1000, truncated: false }])
  })

  test('texts compare as in the server’s own client, and names of functions may name tables', async () => {
    await read("INSERT INTO shop.t (name) VALUES ('London'); SET @city = 'london'")
    expect(await read('SELECT name FROM shop.t WHERE name = @city')).toEqual([{ name: 'London' }])
    // position is a function's name too. If the session ignored spaces before a parenthesis,
    // "position (id)" would be read as a call and the text would fail.
    await read('USE shop; CREATE TABLE position (id int); INSERT INTO position (id) VALUES (1)')
  })

  test('what the server tells of the last statement can be read in the next run', async () => {
    // Without strict mode the text of 12 characters is cut to the 9 of the column, which leaves
    // warning 1265. Any statement that the program slipped into the session afterwards would wipe
    // such answers out.
    await read("SET sql_mode = ''; INSERT INTO shop.t (name) VALUES ('far too long'), ('b')")
    expect(await read('SHOW WARNINGS')).toMatchObject([{ Code: 1265 }])
    await read("UPDATE shop.t SET name = 'c'")
    expect(await read('SELECT ROW_COUNT() AS changed')).toEqual([{ changed: 2 }])
    await read('CALL shop.rename()')
    expect(await read('SELECT ROW_COUNT() AS changed')).toEqual([{ changed: 2 }])
    // Two rows match although LIMIT 1 gives one, and FOUND_ROWS tells the 2.
    await read('SELECT SQL_CALC_FOUND_ROWS id FROM shop.t LIMIT 1')
    expect(await read('SELECT FOUND_ROWS() AS found')).toEqual([{ found: 2 }])
    // The foreign key is bigint and refers to an int, so the server refuses the table and explains
    // it in a warning. That has to be readable after a failed run as well.
    await run('CREATE TABLE shop.part (id bigint, FOREIGN KEY (id) REFERENCES shop.t (id))')
    expect((await read('SHOW WARNINGS'))[0]).toMatchObject({ Code: 150 })
    await read('SET sql_mode = DEFAULT')
  })

  test('a failure tells the server’s answer', async () => {
    // The result of the first statement is dropped: a failed text gives no results, just the error
    // and the place.
    expect(await run('SELECT 1; SELECT x FROM shop.nowhere')).toMatchObject({
      resultSets: [],
      error: "[Code ER_NO_SUCH_TABLE] Table 'shop.nowhere' doesn't exist\nStopped at statement 2, line 1.",
    })
    expect(
      (await run('CREATE TABLE shop.c (a int CHECK (a > 0)); INSERT INTO shop.c VALUES (0)')).error,
    ).toMatch(/^\[Code 4025\] CONSTRAINT `c.a` failed/)
    // LOCAL would have the client send a file from its own machine, which is refused.
    expect((await run("LOAD DATA LOCAL INFILE '/etc/hosts' INTO TABLE shop.t")).error).toContain('local')
  })

  test('what is typed means what the server makes of it; what the program writes means the same in any mode', async () => {
    // The global mode reaches sessions opened from now on, so the connection ansi gets it and test
    // keeps its own.
    await read("SET GLOBAL sql_mode = 'ANSI,NO_BACKSLASH_ESCAPES'")
    await provider.connect(describeProfile(server, { id: 'ansi' }), server)
    const runThere = async (sql: string) => {
      const { error, resultSets } = await provider.executeQuery({ connectionId: 'ansi', sql })
      expect(error).toBeUndefined()
      return resultSets[0]?.rows
    }
    const judge = async (sql: string) =>
      analyzeSqlSafety(await provider.writeInUsualMode('ansi', sql), 'mysql').findings.map(({ code }) => code)
    try {
      // With NO_BACKSLASH_ESCAPES the string ends right after the backslash and the DROP is a real
      // statement. Read in the usual mode, the backslash would escape the quote and hide the DROP
      // within the string.
      expect(await judge(String.raw`SELECT 'C:\'; DROP TABLE shop.t; -- '`)).toContain('DROP_STATEMENT')
      await runThere(String.raw`INSERT INTO shop.t (name) VALUES ('C:\temp'), ('it''s')`)
      // In ANSI mode "id" is a column. Taken for a string, it would make the condition one that
      // looks at no column.
      expect(await judge('DELETE FROM shop.t WHERE "id" = 2')).toEqual([])
      await runThere('DELETE FROM shop.t WHERE "id" = 2')
      const condition = buildSearchPredicate('name', ':\\t', 'varchar', 'mysql')
      const path = formatSqlStringLiteral('C:\\temp', 'mysql')
      // The same literal and search condition have to find the row 'C:\temp' in both modes, though
      // a bare backslash means different things in them. The loop ends with the empty mode, on
      // which the last check depends.
      for (const mode of ['ANSI,NO_BACKSLASH_ESCAPES', '']) {
        await runThere(`SET sql_mode = '${mode}'`)
        expect(await runThere(`SELECT id FROM shop.t WHERE name = ${path} AND ${condition}`)).toEqual([
          { id: 1 },
        ])
      }
      // The session is now in the empty mode, where both "a" are strings. The condition is true
      // for each row, and the judgement has to follow that change.
      expect(await judge('DELETE FROM shop.t WHERE "a" = "a"')).not.toEqual([])
    } finally {
      await read('SET GLOBAL sql_mode = DEFAULT')
      await provider.disconnect('ansi')
    }
  })

  test('a transaction goes on from run to run, and no edit falls into it', async () => {
    await read('BEGIN; INSERT INTO shop.t (id) VALUES (1)')
    // Reading the catalog between two runs must not end the transaction, which the later checks
    // still find open.
    await provider.getCatalog('test')
    expect(await insertRow()).toMatchObject({
      ok: false,
      error: 'A transaction that you began is still open: run COMMIT or ROLLBACK, then try again.',
    })
    // A failed statement doesn't close a transaction from an earlier run either: row 1 is still
    // there to be seen and rolled back.
    expect((await run('SELECT x')).error).toContain('Unknown column')
    expect(await read('SELECT id FROM shop.t')).toEqual([{ id: 1 }])
    await read('ROLLBACK')
    expect(await insertRow()).toMatchObject({ ok: true })
    expect(await read('SELECT id FROM shop.t')).toEqual([{ id: 2 }])
  })

  test('a session without autocommit stays the user’s', async () => {
    await read('SET autocommit = 0')
    // Without autocommit the INSERT opens a transaction by itself. Neither the setting nor that
    // transaction may be lost to the program's own reading.
    await provider.getCatalog('test')
    await read('INSERT INTO shop.t (id) VALUES (1)')
    await read('ROLLBACK')
    expect(await read('SELECT id FROM shop.t')).toEqual([])
    await read('SET autocommit = 1')
  })

  test('a running query can be cancelled, once, and one that waits for the session too', async () => {
    const { result } = await startSlowQuery('SELECT SLEEP(60)')
    const waiting = provider.executeQuery({
      connectionId: 'test',
      sql: 'TRUNCATE shop.t',
      queryId: 'waiting',
    })
    // The query's id counts only together with its connection, so another connection can't cancel
    // it.
    expect(await provider.cancelQuery('other', 'slow')).toBe(false)
    // The waiting TRUNCATE is cancelled before it starts, and the query that occupies the session
    // keeps running until its own cancel.
    expect(await provider.cancelQuery('test', 'waiting')).toBe(true)
    expect((await waiting).error).toBe('Query cancelled.')
    expect(await provider.cancelQuery('test', 'slow')).toBe(true)
    expect((await result).error).toBe('Query cancelled.')
    expect(await provider.cancelQuery('test', 'slow')).toBe(false)
  })

  test('“cancelled” stands alone only where the server has undone all', async () => {
    // The copy is a MyISAM table and keeps what was changed before a cancel. In the procedure the
    // UPDATE commits on its own before the sleep, since no transaction is open.
    await read(`INSERT INTO shop.t (name) VALUES ('a'), ('a'), ('a');
      CREATE TABLE shop.simple ENGINE = MyISAM SELECT * FROM shop.t;
      CREATE PROCEDURE shop.steps() BEGIN UPDATE shop.t SET name = 'b'; SELECT SLEEP(9); END`)
    const cancel = async (sql: string) => {
      const { result } = await startSlowQuery(sql)
      expect(await provider.cancelQuery('test', 'slow')).toBe(true)
      return (await result).error
    }
    // Row 1 is finished at once and gets 'c0', as SLEEP(0) returns 0. Row 2 then sleeps for 9
    // seconds, so the cancel strikes between the two.
    const update = (table: string) => `UPDATE ${table} SET name = CONCAT('c', SLEEP(IF(id = 2, 9, 0)))`

    expect(await cancel(update('shop.simple'))).toMatch(/^Query cancelled\.\nTables without transactions/)
    expect(await read("SELECT id FROM shop.simple WHERE name = 'c0'")).toEqual([{ id: 1 }])
    const [folder] = await read('SELECT @@datadir AS path')
    // Sets the times of the MyISAM data file back to 1970, so that shop.simple no longer looks
    // freshly changed when the next case updates shop.t alone. It works because the server's data
    // folder is on the same machine.
    utimesSync(`${folder?.path}/shop/simple.MYD`, 0, 0)
    expect(await cancel(update('shop.t'))).toBe('Query cancelled.')
    expect(await read("SELECT id FROM shop.t WHERE name <> 'a'")).toEqual([])
    expect(await cancel('CALL shop.steps()')).toMatch(/^Query cancelled\.\nIt may have taken effect/)
    expect(await read("SELECT id FROM shop.t WHERE name = 'b'")).toHaveLength(3)

    // A temporary MEMORY table knows no transactions either, and the hint has to appear for it as
    // well.
    const create = 'CREATE TEMPORARY TABLE shop.own ENGINE = MEMORY SELECT * FROM shop.t'
    expect(await cancel(`${create}; ${update('shop.own')}`)).toContain('Tables without transactions')
    await read('DROP TABLE shop.simple')
  })

  test('a cancel that comes late never ends the next statement', async () => {
    for (let round = 0; round < 20; round += 1) {
      const sql = 'SELECT SLEEP(0.005)'
      const quick = provider.executeQuery({ connectionId: 'test', sql, queryId: 'quick' })
      // Pauses of 0 to 9 ms around a statement of about 5 ms let the cancel arrive before, near
      // and after its end.
      await setTimeout(round % 10)
      // The cancel isn't awaited, so the INSERT is already queued behind the quick query. One
      // stray cancel would leave fewer than 20 rows at the end.
      void provider.cancelQuery('test', 'quick')
      await Promise.all([quick, read('INSERT INTO shop.t () VALUES ()')])
    }
    expect(await read('SELECT id FROM shop.t')).toHaveLength(20)
  })

  test('a failed text undoes the transaction that it began, or tells what it left', async () => {
    const failing = 'INSERT INTO shop.nowhere VALUES (1)'
    const insert = 'INSERT INTO shop.t (name) VALUES (1)'
    expect((await run(`BEGIN; ${insert}; ${failing}; COMMIT`)).error).toMatch(
      /\nThe open transaction was rolled back.\nStopped at statement 3, line 1.\nNothing of the text/,
    )
    expect(await read('SELECT id FROM shop.t')).toEqual([])
    const script = `${insert}; SELECT ';'; -- ;\n${insert};\n\n${failing}; ${insert}`
    expect(await run(script)).toMatchObject({
      error: expect.stringMatching(
        /\nStopped at statement 4, line 4.\nAll before it took effect: go on from there.$/,
      ),
      stoppedAt: script.indexOf(failing),
    })
    expect(await read('SELECT id FROM shop.t')).toHaveLength(2)
    // The server tells a query's columns before it fails.
    expect((await run(`SELECT 1; SELECT POW(9999, 9999); ${insert}`)).error).toMatch(/at statement 2, line 1/)
    expect((await run(`SELECT 1; ${failing}`)).error).toMatch(/at statement 2, line 1/)
    // The first insert is committed before BEGIN and stays, while the DELETE after it is undone.
    // The table now has 3 rows.
    expect((await run(`${insert}; BEGIN; DELETE FROM shop.t; ${failing}`)).error).toMatch(
      /rolled back.\nStopped at statement 4, line 1.\nOnly what stands before statement 2 took effect/,
    )
    // This transaction was opened by an earlier run, so a failing text must leave it open: COMMIT
    // still saves the insert, the fourth row.
    await read('BEGIN')
    await run(`${insert}; ${failing}`)
    await read('COMMIT')
    expect(await read('SELECT id FROM shop.t')).toHaveLength(4)
  })

  // In the first four cases a row is committed before the failure: by autocommit, by a second
  // BEGIN, which commits implicitly, by COMMIT AND CHAIN, or inside a procedure. For the procedure
  // no statement can be named, as its commit doesn't show in the text. In the last case the insert
  // itself opens the transaction and is undone with it, which leaves 0 rows.
  test.each([
    ['INSERT INTO shop.t (id) VALUES (1) RETURNING id; BEGIN', 'Only what stands before statement 2', 1],
    ['BEGIN; INSERT INTO shop.t (id) VALUES (1); BEGIN', 'Only what stands before statement 3', 1],
    ['BEGIN; INSERT INTO shop.t (id) VALUES (1); COMMIT AND CHAIN', 'Only what stands before statement 3', 1],
    ['BEGIN; CALL shop.save_and_go_on()', 'Earlier statements of the text may have', 1],
    [
      'SET autocommit = 0; INSERT INTO shop.t (id) VALUES (1) RETURNING id',
      'Only what stands before statement 2',
      0,
    ],
  ])('a failure after "%s" tells what was committed', async (begin, told, rows) => {
    await read(`CREATE OR REPLACE PROCEDURE shop.save_and_go_on()
      BEGIN INSERT INTO shop.t (id) VALUES (1); COMMIT; START TRANSACTION; END`)
    const { error } = await run(
      `${begin}; INSERT INTO shop.t (id) VALUES (2); INSERT INTO shop.nowhere VALUES (1)`,
    )
    // Restored before the checks, so that a failing check can't leave later cases without
    // autocommit.
    await read('SET autocommit = 1')
    expect(error).toContain(told)
    expect(await read('SELECT id FROM shop.t')).toHaveLength(rows)
  })

  test('a failed text keeps nobody out, and leaves the session’s settings as the user had them', async () => {
    const settings = () =>
      read(`SELECT @@foreign_key_checks, @@sql_mode, @@time_zone, @@autocommit, @@sql_notes, @@lock_wait_timeout,
        @@character_set_client, @@collation_connection`)
    // The fixed id makes the second insert fail on a duplicate key.
    const insert = 'INSERT INTO shop.t (id) VALUES (1)'
    const dump = `/*!40101 SET NAMES latin1, @old = @@time_zone, time_zone = '+03:00', sql_mode = '' */;
      SET collation_connection = 'latin1_bin', foreign_key_checks = 0, lock_wait_timeout = 5, last_insert_id = 7;
      LOCK TABLES shop.t WRITE; ${insert}; ${insert}; UNLOCK TABLES`
    // These values differ from the server's defaults, so the later comparison fails if the session
    // is merely reset instead of put back.
    await read("SET sql_notes = 0, @@lock_wait_timeout = 9, time_zone = '+05:00'")
    await read('SET NAMES utf8mb4 COLLATE utf8mb4_bin')
    const before = await settings()
    expect((await run(dump)).error).toMatch(/statement 5, line 3.\nAll before it.*\nSettings and locks/)
    expect(await settings()).toEqual(before)
    const others = provider.getActive('test').pool
    // Another session gets 1 second to change the table. If the lock were still held, this would
    // fail.
    await others.query("SET STATEMENT lock_wait_timeout = 1 FOR UPDATE shop.t SET name = 'free'")
    // The start of 1970 reads as 05:00, so the user's own time zone is in force again and not the
    // +03:00 of the failed text.
    expect(await read('SELECT FROM_UNIXTIME(0) AS began')).toEqual([{ began: '1970-01-01T05:00:00.000Z' }])

    await read('BEGIN; DELETE FROM shop.t')
    // Switching autocommit from 0 back to 1 would commit the user's open transaction, including
    // the DELETE. The ROLLBACK after this run still brings the row 'free' back, so that didn't
    // happen.
    await run(`SET autocommit = 0, foreign_key_checks = 0; ${insert}; ${insert}`)
    await read('ROLLBACK; SET autocommit = 1')
    expect([await settings(), await read('SELECT name FROM shop.t')]).toEqual([before, [{ name: 'free' }]])
    // Fills in two ways of writing the setting, with and without @@, and alone or in a list.
    for (const name of ['autocommit', '@@autocommit = 0, @@foreign_key_checks'])
      await run(`SET ${name} = 0; ${insert}; UPDATE shop.nowhere SET id = 1`)
    expect(await settings()).toEqual(before)
    await read('SET @@autocommit = 0')
    // Within a SELECT this is a comparison, not an assignment. The 0 that the user chose before
    // has to stay.
    await run('SELECT x, @@autocommit = 1')
    expect(await read('SELECT @@autocommit AS is_on')).toEqual([{ is_on: 0 }])
    await read('SET @@autocommit = 1; DELETE FROM shop.t')
    await run('SELECT x')
    expect(await read('SELECT @@autocommit AS is_on')).toEqual([{ is_on: 1 }])
    await read(`SET @@foreign_key_checks = 1; ${insert}`)
    await run('SET foreign_key_checks = 0; SELECT x')
    expect(await read('SELECT @@foreign_key_checks AS is_on')).toEqual([{ is_on: 1 }])
    await read('SET @@foreign_key_checks = 0; DELETE FROM shop.t')
    // Reading a setting isn't changing it, so the failure must not reset the user's 0 to the
    // default 1.
    await run('SELECT @@foreign_key_checks, x')
    expect(await read('SELECT @@foreign_key_checks AS is_on')).toEqual([{ is_on: 0 }])
    await read('SET foreign_key_checks = 1')
    await read('SET sql_notes = DEFAULT, lock_wait_timeout = DEFAULT, time_zone = DEFAULT; SET NAMES utf8mb4')
    // None of these leaves anything to put back: the first sets nothing, the second sets the value
    // already in force, and the third gets no lock.
    for (const sql of [
      `${insert}; SELECT x`,
      'SET sql_notes = 1; SELECT x',
      'LOCK TABLES shop.nowhere WRITE',
    ])
      expect((await run(sql)).error).not.toContain('Settings')
  })

  test('what a ROLLBACK can’t undo is told', async () => {
    await read('CREATE TABLE shop.simple (id int) ENGINE = MyISAM')
    const insert = 'INSERT INTO shop.simple VALUES (1)'
    // The pattern allows no further line after the hint. It can't claim that nothing took effect,
    // as the MyISAM row stays.
    expect((await run(`BEGIN; ${insert}; INSERT INTO shop.nowhere VALUES (1)`)).error).toMatch(
      /rolled back\.\nStopped at statement 3, line 1\.\nTables without transactions[^\n]*$/,
    )
    // Here no statement fails, so the hint comes as a message instead of an error. The comment at
    // the end must not keep it from appearing.
    expect((await run(`BEGIN; ${insert}; ROLLBACK; -- all`)).messages).toEqual([
      expect.stringMatching(/^Not everything was undone/),
    ])
    // One row from each of the two runs outlived its rollback.
    expect(await read('SELECT * FROM shop.simple')).toHaveLength(2)
    await read('DROP TABLE shop.simple')
    expect((await run('BEGIN; INSERT INTO shop.t () VALUES (); ROLLBACK')).messages).toBeUndefined()
  })

  test.each([
    ['an earlier run', ['BEGIN', 'SELECT SLEEP(0.3)']],
    ['the same run', ['START TRANSACTION; SELECT SLEEP(0.3)']],
  ])('a statement waits for the busy transaction that %s opened', async (_which, texts) => {
    await insertRow()
    for (const text of texts.slice(0, -1)) await read(text)
    // The DELETE is sent while the transaction sleeps and has to run inside it afterwards. Run in
    // another session it would have been committed, and the ROLLBACK below could not bring row 2
    // back.
    await Promise.all([read(texts.at(-1) ?? ''), read('DELETE FROM shop.t')])
    await read('ROLLBACK')
    expect(await read('SELECT id FROM shop.t')).toEqual([{ id: 2 }])
  })

  test('what waits for a transaction never runs when that is lost', async () => {
    await insertRow()
    await read('SET @own = 1; BEGIN')
    // The session ends itself while the DELETE waits. On a new session that DELETE would commit at
    // once, outside the transaction it was meant for.
    const [killed, waiting] = await Promise.all([run('KILL CONNECTION_ID()'), run('DELETE FROM shop.t')])
    expect(killed.error).toMatch(/^The connection was lost, and the changes/)
    expect(waiting.error).toMatch(/^This statement was not run/)
    expect((await run('DELETE FROM shop.t')).error).toMatch(/variables\. This statement was not run\.$/)
    expect(await read('SELECT id FROM shop.t')).toEqual([{ id: 2 }])
  })

  test.each([
    ['an earlier run', [], /rolled back\.$/],
    [
      'the same run',
      ['DO SLEEP(0.3)'],
      /rolled back\.\nStopped at statement 4, line 1\.\nNothing of the text/,
    ],
  ])(
    'a deadlock takes the whole transaction that %s opened, and the error says so',
    async (_, pause, error) => {
      await read('INSERT INTO shop.t (id) VALUES (1), (2), (3), (4)')
      const rival = await provider.getActive('test').pool.getConnection()
      // Registered before anything can fail, so the connection goes back to the pool even if a
      // check below throws.
      onTestFinished(() => rival.release())
      // The server gives up the transaction that has changed less.
      await rival.query('BEGIN')
      // Three changed rows against one of the user's make the rival the heavier side, so the
      // user's transaction is the one given up.
      for (const id of [2, 3, 4]) await rival.query("UPDATE shop.t SET name = 'rival' WHERE id = ?", [id])
      const begin = "BEGIN; UPDATE shop.t SET name = 'mine' WHERE id = 1"
      if (pause.length === 0) await read(begin)
      // When one text does it all, the pause makes four statements, and the last one is named in
      // the error.
      const steps = [
        ...(pause.length ? [begin] : []),
        ...pause,
        "UPDATE shop.t SET name = 'mine' WHERE id = 2",
      ]
      const mine = run(steps.join('; '))
      // After 100 ms the user's side holds row 1 and waits for row 2, or is still in its pause and
      // will ask for it soon. The rival holds row 2 and now asks for row 1, which closes the
      // circle.
      await setTimeout(100)
      await rival.query('SELECT * FROM shop.t WHERE id = 1 FOR UPDATE')
      await rival.query('ROLLBACK')
      expect((await mine).error).toMatch(error)
      // The change to row 1 came before the deadlock and is gone as well, because the server rolls
      // back the whole transaction.
      expect(await read('SELECT name FROM shop.t WHERE id = 1')).toEqual([{ name: null }])
    },
  )

  test.each([
    'SET @limit = 15',
    'SELECT 15 INTO @limit',
    'SELECT @limit := 15',
    'CALL shop.find_limit(@limit)',
  ])('a statement that may rely on the lost session of "%s" isn’t run', async (sql) => {
    await read('CREATE OR REPLACE PROCEDURE shop.find_limit(OUT found int) SET found = 15')
    await read(sql)
    const [row] = await read('SELECT CONNECTION_ID() AS id')
    // The kill comes from another connection, so the user's session learns of it only with its
    // next statement.
    await provider.getActive('test').pool.query('KILL ?', [row?.id])
    expect((await run('DELETE FROM shop.t WHERE id <= @limit')).error).toMatch(
      /variables. This statement was not/,
    )
  })

  test('a transaction whose connection broke is gone, and the next run has a new one', async () => {
    const [row] = await read('BEGIN; INSERT INTO shop.t (id) VALUES (1); SELECT CONNECTION_ID() AS id')
    await provider.getActive('test').pool.query('KILL ?', [row?.id])
    // On a fresh session COMMIT would succeed with nothing to commit, and the user would believe
    // the row was saved. The loss has to be reported instead.
    expect((await run('COMMIT')).error).toBe(
      'The connection was lost, and the changes of the open transaction were rolled back.',
    )
    expect(await read('SELECT * FROM shop.t')).toEqual([])
  })

  test('a result tells that it may stem from temporary tables of a procedure', async () => {
    await read('CREATE PROCEDURE shop.fill() CREATE TEMPORARY TABLE shop.found AS SELECT 1 AS a')
    // The text of the CALL doesn't show that the procedure creates a temporary table, so the hint
    // has to allow for what a procedure may have done.
    await read('CALL shop.fill()')
    expect(await run('SELECT * FROM shop.found')).toMatchObject({
      ownSession: expect.stringContaining('temporary tables'),
    })
  })
})

/*
 * Runs the Oracle row editor through the real client against a scripted server, and checks the
 * SQL, the bind types and the outcome the editor reports. Each test passes a function that answers
 * a statement, and connectToVisits puts one described table into the connection's catalog. An edit
 * goes from the editor through the client to that function. What was sent is then read from the
 * log, which also holds commits, rollbacks and breaks in order, and from the statements with their
 * binds.
 */
import { createRequire } from 'node:module'
import { setImmediate } from 'node:timers/promises'
import oracledb from 'oracledb'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { describeTestColumn } from '@/providers/testing/testColumn'
import type { RowValues } from '@/shared/data/cellValue'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { connectScripted } from './testing/connectScripted'
import type { ScriptedAnswer, SentStatement } from './testing/scriptServer'

const visits = { connectionId: 'test', schema: 'SCOTT', tableName: 'VISITS' }

/** A connection whose catalog has the one table. */
const connectToVisits = async (
  answer: (statement: SentStatement) => ScriptedAnswer | Error | Promise<ScriptedAnswer>,
) => {
  const connected = await connectScripted(answer)
  const columns = [
    describeTestColumn('ID', { dataType: 'NUMBER', isPrimaryKey: true, isIdentity: true, nullable: false }),
    describeTestColumn('DAY', { dataType: 'DATE' }),
    describeTestColumn('AT', { dataType: 'TIMESTAMP(6)' }),
    describeTestColumn('SEEN', { dataType: 'TIMESTAMP(6) WITH TIME ZONE' }),
    describeTestColumn('NOTE', { dataType: 'VARCHAR2', defaultValue: "'new'" }),
    describeTestColumn('TOWN', { dataType: 'NVARCHAR2' }),
  ]
  const table = { schema: 'SCOTT', name: 'VISITS', fullName: 'SCOTT.VISITS', kind: 'table' as const }
  // The catalog is set by hand, so no catalog query shows up in the log. The data types above
  // decide how a value is bound: a DATE column gives a DATE bind, an NVARCHAR2 column an NVARCHAR2
  // one.
  connected.provider.getActive('test').lastCatalog = catalogWith({
    dialect: 'oracle',
    tables: [{ ...table, columns, indexes: [], foreignKeys: [] }],
  })
  return { ...connected, rowEditor: connected.provider.rowEditor }
}

// In Berlin the clocks jumped from 02:00 to 03:00 on 2024-03-31, so 02:30 doesn't exist there that
// day. A time converted through the local zone would come out shifted, and the test below would
// see it.
beforeEach(() => void vi.stubEnv('TZ', 'Europe/Berlin'))
afterEach(() => vi.unstubAllEnvs())

test('an edit finds its row by times and large numbers, whatever the session’s language', async () => {
  const { rowEditor, log, statements } = await connectToVisits(() => ({ affectedRows: 1 }))
  // ID is 2^53 + 1, which a JavaScript number can't hold: it would round to 9007199254740992. AT
  // has microseconds, which a Date would cut to milliseconds. Both must reach the server digit by
  // digit, or the WHERE would miss the row.
  const primaryKey = {
    ID: '9007199254740993',
    DAY: '2024-03-31T02:30:00.000Z',
    AT: '2024-03-31T02:30:00.123456Z',
    SEEN: '2024-07-01T10:00:00.500Z',
  }
  // The edits share one primary key, so the editor joins them into a single UPDATE with four
  // assignments.
  const edit = (name: string, newValue: string | null) => ({
    primaryKey,
    column: name,
    newValue,
    oldValue: null,
  })
  const applied = await rowEditor.applyTableEdits({
    ...visits,
    primaryKeyColumns: ['ID', 'DAY', 'AT', 'SEEN'],
    updates: [
      edit('NOTE', '2024-03-31T02:30:00.000Z'),
      edit('DAY', '2024-02-01'),
      edit('AT', '2024-02-01 08:15'),
      edit('SEEN', null),
    ],
  })
  expect(applied).toMatchObject({ ok: true, rowsAffected: 1, statementsExecuted: 1 })
  expect(log).toEqual([
    'UPDATE "SCOTT"."VISITS" SET "NOTE" = :val_0, "DAY" = :val_1, "AT" = :val_2, "SEEN" = :val_3' +
      ' WHERE "ID" = :pk_0 AND "DAY" = :pk_1 AND "AT" = :pk_2 AND "SEEN" = :pk_3',
    'commit',
  ])
  // The type of the column decides, not the look of the text: NOTE gets a string that reads like a
  // time and keeps it as VARCHAR2. A day without a time becomes midnight, and 08:15 stays 08:15 in
  // UTC terms. Null goes out as a VARCHAR2 bind even for a time column.
  expect(statements[0]).toMatchObject({
    autoCommit: false,
    binds: {
      val_0: ['VARCHAR2', '2024-03-31T02:30:00.000Z'],
      val_1: ['DATE', '2024-02-01T00:00:00.000Z'],
      val_2: ['TIMESTAMP', '2024-02-01T08:15:00.000Z'],
      val_3: ['VARCHAR2', null],
      pk_0: ['NUMBER', '9007199254740993'],
      pk_1: ['DATE', primaryKey.DAY],
      pk_2: ['TIMESTAMP', primaryKey.AT],
      pk_3: ['TIMESTAMP WITH TIME ZONE', primaryKey.SEEN],
    },
  })
})

// The key "note" finds the column NOTE in spite of its case. An empty row still needs a column to
// name, so NOTE, described above with a default value, is inserted as DEFAULT.
test.each<[RowValues, string]>([
  [{ note: 'hi' }, 'INSERT INTO "SCOTT"."VISITS" ("NOTE") VALUES (:p0) RETURNING ROWID INTO :out_rowid'],
  [{}, 'INSERT INTO "SCOTT"."VISITS" ("NOTE") VALUES (DEFAULT) RETURNING ROWID INTO :out_rowid'],
])('a new row %o comes back as the server stored it', async (values, insert) => {
  // The script stores 'HI' where 'hi' was sent, so the test can tell a row that was read back from
  // one that merely repeats the input.
  const { rowEditor, log, statements } = await connectToVisits(({ sql }) =>
    sql.startsWith('INSERT')
      ? { affectedRows: 1, rowId: 'AAAB' }
      : {
          columns: [
            ['ID', oracledb.DB_TYPE_NUMBER],
            ['NOTE', oracledb.DB_TYPE_CLOB],
          ],
          rows: [['7', 'HI']],
        },
  )
  expect(await rowEditor.insertTableRow({ ...visits, values })).toMatchObject({
    ok: true,
    rowsAffected: 1,
    insertedRow: { ID: 7, NOTE: 'HI' },
  })
  // The new row is read by its ROWID before the commit, within the same transaction.
  expect(log).toEqual([insert, 'SELECT * FROM "SCOTT"."VISITS" WHERE ROWID = :rid', 'commit'])
  expect(statements[1]?.binds).toEqual({ rid: ['VARCHAR2', 'AAAB'] })
})

test('a text keeps letters that the database’s own character set lacks', async () => {
  const { rowEditor, statements } = await connectToVisits(() => ({ affectedRows: 1 }))
  await rowEditor.insertTableRow({ ...visits, values: { TOWN: 'Łódź' } })
  // The answer has no ROWID, so no SELECT follows the insert, and statements[1] below is the
  // second insert.
  expect(statements[0]?.binds).toEqual({ p0: ['NVARCHAR2', 'Łódź'] })
  // Five characters 300 times make 1500, which the client is given as an NCLOB instead of an
  // NVARCHAR2.
  const long = 'Łódź '.repeat(300)
  await rowEditor.insertTableRow({ ...visits, values: { TOWN: long } })
  expect(statements[1]?.binds).toEqual({ p0: ['NCLOB', long] })
})

test('a change of the table that was made before the stop arrived is told as made', async () => {
  // The scripted answer stays open until finish is called. The stub is replaced as soon as the
  // statement arrives, so the test must wait for the log first.
  let finish = (_answer: ScriptedAnswer) => {}
  const { provider, log } = await connectToVisits(() => new Promise((resolve) => (finish = resolve)))
  const { prototype } = createRequire(import.meta.url)('oracledb').Connection
  const interrupt = prototype.break
  // The answer comes in first, one turn of the event loop lets the client take it, and the real
  // break runs last. That is the race where a stop arrives too late.
  vi.spyOn(prototype, 'break').mockImplementationOnce(async function (this: object) {
    finish({})
    await setImmediate()
    await interrupt.call(this)
  })
  const altered = provider.rowEditor.alterTable(visits, 'ALTER TABLE "VISITS" ADD "LATE" NUMBER', 'alter')
  await vi.waitFor(() => expect(log).toHaveLength(1))
  // False says that nothing was stopped, which has to agree with the success that alterTable
  // reports.
  expect(await provider.cancelQuery('test', 'alter')).toBe(false)
  expect(await altered).toEqual({ ok: true })
})

test('an edit gives up on a row that stays locked', async () => {
  // Faking just these two leaves setImmediate and promises running, which the scripted client
  // needs to go on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  // A promise that doesn't settle stands for a row locked by another session.
  const { rowEditor, log } = await connectToVisits(() => new Promise(() => {}))
  const edit = rowEditor.deleteTableRow({ ...visits, primaryKeyValues: { ID: 7 } })
  await vi.waitFor(() => expect(log).toHaveLength(1))
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await edit).toMatchObject({ ok: false, error: expect.stringContaining('may have locked the row') })
  // The first entry is the DELETE. The statement has to be broken off before the rollback can use
  // the connection.
  expect(log.slice(1)).toEqual(['break', 'rollback'])
})

test('a change of the table may take as long as it needs', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  // The answer takes 60 seconds, three times what the locked row above was given, and no limit may
  // cut it short.
  const { rowEditor, log } = await connectToVisits(
    () => new Promise((resolve) => setTimeout(resolve, 60_000, {})),
  )
  const altered = rowEditor.alterTable(visits, 'CREATE INDEX "NOTES" ON "SCOTT"."VISITS" ("NOTE");')
  await vi.waitFor(() => expect(log).toHaveLength(1))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await altered).toEqual({ ok: true })
})

test('text that is no date or number is left to the server', async () => {
  const { rowEditor, statements } = await connectToVisits(() => ({ affectedRows: 1 }))
  // None of these can be converted: a decimal comma, a 30th of February, a month by name. They go
  // as plain text instead of being guessed at, so the 30th doesn't roll over to 1 March.
  await rowEditor.insertTableRow({ ...visits, values: { ID: '1,5', DAY: '2024-02-30', AT: '15-JAN-24' } })
  expect(statements[0]?.binds).toEqual({
    p0: ['VARCHAR2', '1,5'],
    p1: ['VARCHAR2', '2024-02-30'],
    p2: ['VARCHAR2', '15-JAN-24'],
  })
})

test('what fails or hits two rows is undone', async () => {
  const { rowEditor, log } = await connectToVisits(({ sql }) =>
    sql.startsWith('DELETE')
      ? { affectedRows: 2 }
      : new Error('ORA-01400: cannot insert NULL into ("SCOTT"."VISITS"."NOTE")'),
  )
  // The failed column is taken from the server's message, which quotes schema, table and column.
  expect(await rowEditor.insertTableRow({ ...visits, values: { NOTE: null } })).toMatchObject({
    ok: false,
    failedColumn: 'NOTE',
    error: expect.stringContaining('ORA-01400'),
  })
  expect(await rowEditor.deleteTableRow({ ...visits, primaryKeyValues: { ID: 7 } })).toMatchObject({
    ok: false,
    error: 'Delete aborted and rolled back: matched 2 rows instead of a single primary-key row.',
  })
  // The INSERT's text doesn't matter here. What remains shows a rollback after either failure and
  // no commit.
  expect(log.filter((entry) => !entry.startsWith('INSERT'))).toEqual([
    'rollback',
    'DELETE FROM "SCOTT"."VISITS" WHERE "ID" = :p0',
    'rollback',
  ])
})

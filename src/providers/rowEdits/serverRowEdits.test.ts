/*
 * Checks the row editor against a scripted session instead of a database, one dialect at a time.
 * Each test hands over the answers in the order in which the statements will ask for them, then
 * compares the result, the SQL and the bound parameters. The log also records begin, commit,
 * rollback and the return of the session, so the order of these steps is tested along with the
 * statements.
 */
import { expect, test } from 'vitest'
import { RunningQueries } from '@/providers/common/runningQueries'
import { describeTestColumn } from '@/providers/testing/testColumn'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { ParameterizedStatement } from './parameterizedStatement'
import type { StatementOutcome } from './rowEditDriver'
import { createRowEditor } from './rowEditor'

/**
 * One column of each kind that an INSERT treats differently: Id is generated by the server, Name
 * can be written, and Total is computed.
 */
const columns = [
  describeTestColumn('Id', { isPrimaryKey: true, isIdentity: true, nullable: false }),
  describeTestColumn('Name'),
  describeTestColumn('Total', { isComputed: true }),
]

/** A server whose answers are given; what it was asked is kept. */
const createServer = (
  dialect: SqlDialect,
  answers: (Partial<StatementOutcome> | Error)[],
  tableColumns = columns,
) => {
  // Statements and transaction steps share one list, which lets a test prove their order; the
  // parameters are kept apart in `bound`.
  const log: string[] = []
  const bound: ParameterizedStatement[] = []
  const editor = createRowEditor({
    dialect,
    describeTarget: () => ({ readOnly: false, columns: tableColumns }),
    getQueries: () => new RunningQueries(),
    withSession: async (_table, use) => {
      const result = await use({
        begin: async () => void log.push('begin'),
        run: async (statement) => {
          log.push(statement.sql)
          bound.push(statement)
          // Answers are used up from the front, one for each statement. When none is left, the
          // spread of undefined adds nothing and the statement reports one affected row and no
          // rows.
          const answer = answers.shift()
          if (answer instanceof Error) throw answer
          return { rows: [], affectedRows: 1, ...answer }
        },
        commit: async () => void log.push('commit'),
        // The failing rollback makes each test that reaches it also prove that the second error
        // neither hides the first nor stops what follows.
        rollback: async () => {
          log.push('rollback')
          throw new Error('the connection is gone')
        },
        stop: async () => {},
        isLost: () => false,
      })
      // Reached only if `use` resolves. After a failed statement this entry therefore shows that
      // the error was turned into a result inside the session and not thrown through it.
      log.push('given back')
      return result
    },
  })
  return { editor, log, bound }
}

const orders = { connectionId: 'c', schema: 'main', tableName: 'Orders' }
/**
 * The server's Id is a bigint, while the row that the editor returns is expected to hold the
 * number 7.
 */
const stored = { Id: 7n, Name: 'Ann', Total: 3 }
const insertedRow = { Id: 7, Name: 'Ann', Total: 3 }

test('PostgreSQL returns the new row with the insert', async () => {
  const { editor, log, bound } = createServer('postgres', [{ rows: [stored] }])
  // The lower-case names must find their columns: the SQL quotes "Name" as the catalog spells it,
  // and the computed Total is left out although a value was sent.
  const result = await editor.insertTableRow({ ...orders, values: { name: 'Ann', total: 9 } })
  expect(result).toMatchObject({ ok: true, rowsAffected: 1, insertedRow })
  expect(log).toEqual([
    'begin',
    'INSERT INTO "main"."Orders" ("Name") VALUES ($1) RETURNING *',
    'commit',
    'given back',
  ])
  expect(bound[0]?.positionalParams).toEqual(['Ann'])
})

test('MySQL’s new row is read by its generated number, or by the key that was sent', async () => {
  // The generated number comes as text here and is looked up in the identity column Id.
  const generated = createServer('mysql', [{ newRowId: '7' }, { rows: [stored] }])
  expect(await generated.editor.insertTableRow({ ...orders, values: {} })).toMatchObject({ insertedRow })
  expect(generated.log).toContain('INSERT INTO `main`.`Orders` () VALUES ()')
  expect(generated.log).toContain('SELECT * FROM `main`.`Orders` WHERE `Id` = ? LIMIT 1')

  const keys = [
    describeTestColumn('a', { isPrimaryKey: true }),
    describeTestColumn('b', { isPrimaryKey: true }),
  ]
  // A newRowId of 0 stands for no generated number, so the row is sought by the key that was sent.
  // The conditions follow the order of the sent values, b before a, in the catalog's spelling.
  const sent = createServer('mysql', [{ newRowId: 0 }, { rows: [{ a: 1, b: 2 }] }], keys)
  await sent.editor.insertTableRow({ ...orders, values: { B: 2, a: 1 } })
  expect(sent.log[2]).toBe('SELECT * FROM `main`.`Orders` WHERE `b` = ? AND `a` = ? LIMIT 1')

  // Half of a key can't pick out one row. The insert still counts as done, and insertedRow holds
  // just what was sent.
  const unknown = createServer('mysql', [{ newRowId: 0 }], keys)
  const result = await unknown.editor.insertTableRow({ ...orders, values: { a: 1 } })
  expect(result).toMatchObject({ ok: true, insertedRow: { a: 1 } })
})

test('Oracle’s new row is read by its address', async () => {
  // With no values sent, Name takes DEFAULT, being the one column that is neither generated nor
  // computed. The preview leaves out the RETURNING clause, which only serves to fetch the address.
  const { editor, log, bound } = createServer('oracle', [{ newRowId: 'AAAB' }, { rows: [stored] }])
  expect(await editor.insertTableRow({ ...orders, values: {} })).toMatchObject({
    insertedRow,
    sqlPreview: 'INSERT INTO "main"."Orders" ("Name") VALUES (DEFAULT);',
  })
  expect(log.slice(1, 3)).toEqual([
    'INSERT INTO "main"."Orders" ("Name") VALUES (DEFAULT) RETURNING ROWID INTO :out_rowid',
    'SELECT * FROM "main"."Orders" WHERE ROWID = :rid',
  ])
  // The name of the output parameter travels beside the SQL; the address it brings back is bound
  // as `rid` in the SELECT.
  expect(bound[0]?.rowIdParam).toBe('out_rowid')
  expect(bound[1]?.namedParams).toEqual({ rid: 'AAAB' })
})

test('SQL Server inserts anew without OUTPUT when the table has triggers', async () => {
  // SQL Server reports 334 when OUTPUT without INTO meets a table with triggers; the editor knows
  // the case by this number.
  const conflict = Object.assign(new Error('The target table has triggers.'), { number: 334 })
  // The second answer claims 0 affected rows, yet the result must say 1.
  const { editor, log } = createServer('tsql', [
    conflict,
    { rows: [{ __inserted_id: 7 }], affectedRows: 0 },
    { rows: [stored] },
  ])
  expect(await editor.insertTableRow({ ...orders, values: { Name: 'Ann' } })).toMatchObject({
    ok: true,
    rowsAffected: 1,
    insertedRow,
  })
  // The first transaction is rolled back before the second begins, and both use the same session,
  // which is given back once.
  expect(log).toEqual([
    'begin',
    'INSERT INTO [main].[Orders] ([Name]) OUTPUT INSERTED.* VALUES (@p0)',
    'rollback',
    'begin',
    'INSERT INTO [main].[Orders] ([Name]) VALUES (@p0); SELECT SCOPE_IDENTITY() AS __inserted_id;',
    'SELECT TOP (1) * FROM [main].[Orders] WHERE [Id] = @p0',
    'commit',
    'given back',
  ])
})

test('a failure tells the server’s own text, even when undoing fails too', async () => {
  // The code goes in front of the message, and the column at fault is expected in the result as
  // well.
  const error = Object.assign(new Error('null value in column "Name" violates not-null constraint'), {
    code: '23502',
  })
  const { editor, log } = createServer('postgres', [error])
  expect(await editor.insertTableRow({ ...orders, values: { Name: null } })).toMatchObject({
    ok: false,
    error: `[Code 23502] ${error.message}`,
    failedColumn: 'Name',
  })
  expect(log.slice(-2)).toEqual(['rollback', 'given back'])
})

// The key column Part is null, so it becomes IS NULL and takes no parameter. An object is bound as
// JSON text, while true stays a boolean for SQL Server and MySQL and becomes 1 for Oracle and
// PostgreSQL.
test.each<[SqlDialect, string, Partial<ParameterizedStatement>]>([
  [
    'tsql',
    'UPDATE [main].[Orders] SET [Name] = @val_0, [On] = @val_1 WHERE [Id] = @pk_0 AND [Part] IS NULL',
    { namedParams: { val_0: '{"a":1}', val_1: true, pk_0: 7 } },
  ],
  [
    'oracle',
    'UPDATE "main"."Orders" SET "Name" = :val_0, "On" = :val_1 WHERE "Id" = :pk_0 AND "Part" IS NULL',
    { namedParams: { val_0: '{"a":1}', val_1: 1, pk_0: 7 } },
  ],
  [
    'postgres',
    'UPDATE "main"."Orders" SET "Name" = $1, "On" = $2 WHERE "Id" = $3 AND "Part" IS NULL',
    { positionalParams: ['{"a":1}', 1, 7] },
  ],
  [
    'mysql',
    'UPDATE `main`.`Orders` SET `Name` = ?, `On` = ? WHERE `Id` = ? AND `Part` IS NULL',
    { positionalParams: ['{"a":1}', true, 7] },
  ],
])('%s binds the values of an edit', async (dialect, sql, params) => {
  const { editor, bound } = createServer(dialect, [])
  // Both edits carry this key and must meet in one UPDATE. Matching an array also checks its
  // length, so a second statement would fail the test.
  const primaryKey = { Id: 7, Part: null }
  await editor.applyTableEdits({
    ...orders,
    primaryKeyColumns: ['Id', 'Part'],
    updates: [
      { primaryKey, column: 'Name', newValue: { a: 1 }, oldValue: null },
      { primaryKey, column: 'On', newValue: true, oldValue: null },
    ],
  })
  expect(bound).toMatchObject([{ sql, ...params }])
})

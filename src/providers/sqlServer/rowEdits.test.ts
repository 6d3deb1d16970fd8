/*
 * Edits rows and tables through a provider whose server gives scripted answers, and checks both
 * the outcome and the exact statements that were sent. The connection is shared by all tests, and
 * its catalog is read once before them. Each test may replace the default answers with
 * `answerEach`, which also starts the list of requests anew. `readSent` then shows the statements
 * without the trimmings that go along with them.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import { changed, rowsOf } from './testing/answers'
import { answerCatalog } from './testing/sampleCatalog'
import type { AnswerPart } from './testing/tdsTokens'
import { connectProvider } from './testing/testProvider'

const { server, provider } = await connectProvider()
const { rowEditor } = provider
const orders = { connectionId: 'test', schema: 'dbo', tableName: 'Orders' }

beforeAll(async () => {
  server.answerWith(answerCatalog)
  await provider.getCatalog('test')
})

/** The counts are what triggers report and the statement itself; the last row is the one that counts. */
const countRows = (count: number) => rowsOf({ '': 'int' }, [count])
/**
 * The first pattern that fits decides, so a narrower one has to stand before a wider one. A text
 * that fits none, such as BEGIN or COMMIT, simply succeeds.
 */
const answerEach = (...answers: [RegExp, AnswerPart[]][]) =>
  server.answerWith(({ sql }) => answers.find(([text]) => text.test(sql))?.[1])
/**
 * Drops the session resets, a SET in front of BEGIN and the row count query at the end: `SET
 * LOCK_TIMEOUT 20000; BEGIN TRANSACTION` is shown as `BEGIN TRANSACTION`.
 */
const readSent = () =>
  server.requests
    .filter(({ sql }) => sql !== '(reset)')
    .map(({ sql, parameters }) => [sql.replace(/^SET .*; (?=BEGIN)|;\nSELECT @@ROWCOUNT$/g, ''), parameters])

// Three counts of 1 for a single changed row. Added up they would make 3, and the edit would look
// as if it had hit too many rows.
beforeEach(() => answerEach([/^(UPDATE|DELETE)/, [changed(1), changed(1), countRows(1)]]))

const edit = (column: string, newValue: CellValue, Id: CellValue = 7) => ({
  primaryKey: { Id },
  column,
  newValue,
  oldValue: null,
})

test('rows that triggers change don’t count', async () => {
  expect(await rowEditor.deleteTableRow({ ...orders, primaryKeyValues: { Id: 7 } })).toMatchObject({
    ok: true,
    rowsAffected: 1,
  })
  expect(readSent()).toEqual([
    ['BEGIN TRANSACTION', {}],
    ['DELETE FROM [dbo].[Orders] WHERE [Id] = @p0', { p0: 7 }],
    ['COMMIT TRANSACTION', {}],
  ])
  // A transaction belongs to its session: a DELETE sent through another one would run outside it
  // and couldn't be rolled back.
  expect(new Set(server.requests.map(({ session }) => session)).size).toBe(1)

  // The keys 7 and 8 need a statement each. Only the last count of each is taken, so the sum is 2
  // and not 6.
  const updates = [edit('Name', 'Ann'), edit('Name', 'Bob', 8)]
  expect(await rowEditor.applyTableEdits({ ...orders, primaryKeyColumns: ['Id'], updates })).toMatchObject({
    ok: true,
    rowsAffected: 2,
    statementsExecuted: 2,
  })
})

test('a delete that would take more than one row is rolled back', async () => {
  answerEach([/^DELETE/, [changed(3), countRows(3)]])
  expect(await rowEditor.deleteTableRow({ ...orders, primaryKeyValues: { Id: 7 } })).toMatchObject({
    ok: false,
    error: 'Delete aborted and rolled back: matched 3 rows instead of a single primary-key row.',
  })
  // How many rows match is known only once the DELETE has run, so it's the transaction that lets
  // the editor take it back.
  expect(readSent().at(-1)).toEqual(['ROLLBACK TRANSACTION', {}])
})

test('values reach the server in its own forms', async () => {
  const updates = [
    edit('Name', null),
    edit('Placed', '2024-01-15T10:00:00.123Z'),
    edit('Note', '2024-01-15T10:00:00.123Z'),
    edit('Weight', 1e300),
    edit('Price', 1.5),
    edit('Share', -1.5e-10),
    edit('Paid', true),
  ]
  await rowEditor.applyTableEdits({ ...orders, primaryKeyColumns: ['Id'], updates })
  // Entry 0 is BEGIN TRANSACTION. All seven edits have the key 7 and so make one UPDATE.
  expect(readSent()[1]).toEqual([
    'UPDATE [dbo].[Orders] SET [Name] = NULL, [Placed] = @val_1, [Note] = @val_2, [Weight] = @val_3, [Price] = @val_4, [Share] = @val_5, [Paid] = @val_6 WHERE [Id] = @pk_0',
    {
      val_1: '2024-01-15T10:00:00.123',
      val_2: '2024-01-15T10:00:00.123Z',
      val_3: 1e300,
      val_4: 1.5,
      val_5: '-0.00000000015',
      val_6: true,
      pk_0: 7,
    },
  ])
})

test('a new row comes back as it was stored', async () => {
  answerEach([/^INSERT/, [rowsOf({ Id: 'int', Name: 'nvarchar' }, [9, 'Ann']), countRows(1)]])
  // `name` finds the column `Name` in spite of its case, and `Version` is left out of the INSERT.
  expect(await rowEditor.insertTableRow({ ...orders, values: { name: 'Ann', Version: 'x' } })).toMatchObject({
    ok: true,
    rowsAffected: 1,
    insertedRow: { Id: 9, Name: 'Ann' },
  })
  expect(readSent()[1]).toEqual([
    'INSERT INTO [dbo].[Orders] ([Name]) OUTPUT INSERTED.* VALUES (@p0)',
    { p0: 'Ann' },
  ])
})

test('the new row of a table with triggers is read by its number', async () => {
  // SQL Server refuses OUTPUT without INTO on a table that has triggers. The editor then rolls
  // back, begins again, inserts without OUTPUT and fetches the row by its identity value.
  const conflict = { kind: 'error' as const, number: 334, text: "The target table 'Orders' has triggers." }
  answerEach(
    [/OUTPUT/, [conflict]],
    [/SCOPE_IDENTITY/, [changed(1), changed(1), rowsOf({ __inserted_id: 'decimal' }, [90000]), countRows(1)]],
    [/^SELECT TOP/, [rowsOf({ Id: 'int', Name: 'nvarchar' }, [9, 'Ann']), countRows(1)]],
  )
  expect(await rowEditor.insertTableRow({ ...orders, values: { Name: 'Ann' } })).toMatchObject({
    ok: true,
    rowsAffected: 1,
    insertedRow: { Id: 9, Name: 'Ann' },
  })
  expect(readSent().map(([sql]) => sql)).toEqual([
    'BEGIN TRANSACTION',
    'INSERT INTO [dbo].[Orders] ([Name]) OUTPUT INSERTED.* VALUES (@p0)',
    'ROLLBACK TRANSACTION',
    'BEGIN TRANSACTION',
    'INSERT INTO [dbo].[Orders] ([Name]) VALUES (@p0); SELECT SCOPE_IDENTITY() AS __inserted_id;',
    'SELECT TOP (1) * FROM [dbo].[Orders] WHERE [Id] = @p0',
    'COMMIT TRANSACTION',
  ])
  // The identity comes as a decimal, given above in its raw form 90000, and has to reach the key
  // as the number 9.
  expect(readSent()[5]?.[1]).toEqual({ p0: 9 })
})

test('a memory-optimized table is edited with the isolation that it asks for, always in a transaction', async () => {
  // Within a transaction at READ COMMITTED, SQL Server wants a hint such as WITH (SNAPSHOT) for
  // these tables.
  const refusal = { kind: 'error' as const, number: 41_368, text: 'Accessing memory optimized tables …' }
  const updates = [edit('Name', 'Ann'), edit('Name', 'Bob', 8)]
  const applyAll = () => rowEditor.applyTableEdits({ ...orders, primaryKeyColumns: ['Id'], updates })
  const readUpdates = () => readSent().map(([sql]) => String(sql).replace(/ SET.*/, ''))
  const [plain, hinted] = ['', ' WITH (SNAPSHOT)'].map((hint) => `UPDATE [dbo].[Orders]${hint}`)
  // SNAPSHOT has to stand first, since the hinted statement begins with UPDATE as well and would
  // be refused again.
  answerEach([/SNAPSHOT/, [changed(1), countRows(1)]], [/^UPDATE/, [refusal]])
  expect(await applyAll()).toMatchObject({ ok: true, rowsAffected: 2 })
  // One refusal is enough: the second update carries the hint from the start.
  expect(readUpdates()).toEqual(['BEGIN TRANSACTION', plain, hinted, hinted, 'COMMIT TRANSACTION'])

  // This time the refusal also ends the transaction. The hinted UPDATE must not follow, for it
  // would run on its own and last at once.
  answerEach([/^UPDATE/, [refusal, { kind: 'rollback' }]])
  expect(await applyAll()).toMatchObject({ ok: false })
  expect(readUpdates()).toEqual(['BEGIN TRANSACTION', plain, 'ROLLBACK TRANSACTION'])
})

test('a memory-optimized table is changed without a transaction, which it refuses', async () => {
  const refusal = {
    kind: 'error' as const,
    number: 12_331,
    text: 'DDL statements … inside user transactions …',
  }
  const alter = 'ALTER TABLE [dbo].[Orders] ADD [Late] int'
  // The request being answered is already the last in the list, so `at(-2)` is the one before it.
  // ALTER is refused right after BEGIN and passes after ROLLBACK.
  server.answerWith(({ sql }) =>
    sql.startsWith('ALTER') && server.requests.at(-2)?.sql.includes('BEGIN') ? [refusal] : undefined,
  )
  expect(await rowEditor.alterTable(orders, `${alter};`)).toEqual({ ok: true })
  expect(readSent().map(([sql]) => sql)).toEqual([
    ...['BEGIN TRANSACTION', alter],
    ...['ROLLBACK TRANSACTION', alter],
  ])

  server.answerWith(({ sql }) => {
    if (!sql.startsWith('ALTER')) return undefined
    return [server.requests.at(-2)?.sql.includes('BEGIN') ? refusal : { kind: 'silence' }]
  })
  const stopped = rowEditor.alterTable(orders, alter, 'alter')
  // The fourth statement is the second ALTER, the one without a transaction. Cancelling before it
  // has arrived would test something else.
  await vi.waitFor(() => expect(readSent()).toHaveLength(4))
  expect(await provider.cancelQuery('test', 'alter')).toBe(true)
  // No transaction can undo this ALTER, so the message has to admit that it may have lasted.
  expect(await stopped).toMatchObject({
    ok: false,
    error: expect.stringMatching(/^Query cancelled\.\nIt may have taken effect/),
  })
})

test('a change of the table may take as long as it needs, but waits only 20 seconds for others', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  answerEach([/^CREATE/, [{ kind: 'silence' }]])
  const altered = rowEditor.alterTable(orders, 'CREATE INDEX [Names] ON [dbo].[Orders] ([Name]);', 'index')
  await vi.waitFor(() => expect(readSent()).toHaveLength(2))
  // This is an hour. Had a time limit ended the statement meanwhile, there would be nothing left
  // to cancel and `cancelQuery` would give false.
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(await provider.cancelQuery('test', 'index')).toBe(true)
  expect(await altered).toEqual({ ok: false, error: 'Query cancelled.' })
  // Looks at the raw requests, because `readSent` cuts this SET off.
  expect(server.requests.map(({ sql }) => sql)).toContainEqual(expect.stringContaining('LOCK_TIMEOUT 20000;'))
})

test.each([
  "Cannot insert the value NULL into column 'Name', table 'shop.dbo.Orders'; column does not allow nulls.",
  "Der Wert NULL kann in die Spalte 'Name', Tabelle 'shop.dbo.Orders', nicht eingefügt werden.",
])('a refused row names its column, whatever the login’s language: %s', async (text) => {
  // The two texts share the error number and the quoted names, so the column has to be found by
  // these and not by the words around them.
  answerEach([/^INSERT/, [{ kind: 'error', number: 515, text, line: 1 }]])
  expect(await rowEditor.insertTableRow({ ...orders, values: {} })).toMatchObject({
    ok: false,
    error: `[Msg 515, Line 1] ${text}`,
    failedColumn: 'Name',
  })
})

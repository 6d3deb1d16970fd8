import { expect, test } from 'vitest'
import { startPostgres } from '@/providers/testing/startPostgres'
import { connectProvider, describeProfile } from './testing/testProvider'

const server = await startPostgres()
const { provider, read } = await connectProvider(
  server,
  `CREATE TABLE goods (id serial PRIMARY KEY, name text NOT NULL DEFAULT 'new', price numeric(8, 2), facts jsonb);
   CREATE TABLE log (entry text);
   CREATE FUNCTION note() RETURNS trigger LANGUAGE plpgsql AS
     'BEGIN INSERT INTO log SELECT TG_OP FROM generate_series(1, 3); RETURN NULL; END';
   CREATE TRIGGER noted AFTER INSERT OR UPDATE OR DELETE ON goods FOR EACH ROW EXECUTE FUNCTION note()`,
)
const { rowEditor } = provider
const goods = { connectionId: 'test', schema: 'public', tableName: 'goods' }

test('a new row comes back as the server stored it', async () => {
  const values = { price: '9.5', facts: { size: [1, 2] } }
  expect(await rowEditor.insertTableRow({ ...goods, values })).toMatchObject({
    ok: true,
    rowsAffected: 1,
    insertedRow: { id: 1, name: 'new', price: '9.50', facts: '{"size": [1, 2]}' },
  })
  expect(await rowEditor.insertTableRow({ ...goods, values: {} })).toMatchObject({ insertedRow: { id: 2 } })
  expect(await rowEditor.insertTableRow({ ...goods, values: { name: null } })).toMatchObject({
    ok: false,
    failedColumn: 'name',
    error: expect.stringContaining('[Code 23502] null value in column "name"'),
  })
})

test('edits are made together or not at all', async () => {
  const edit = (id: number, column: string, newValue: string) => ({
    primaryKey: { id },
    column,
    newValue,
    oldValue: null,
  })
  const apply = (...updates: ReturnType<typeof edit>[]) =>
    rowEditor.applyTableEdits({ ...goods, primaryKeyColumns: ['id'], updates })
  expect(await apply(edit(1, 'name', 'chair'), edit(2, 'name', 'table'))).toMatchObject({
    ok: true,
    rowsAffected: 2,
    statementsExecuted: 2,
  })
  expect(await apply(edit(1, 'name', 'stool'), edit(2, 'price', 'cheap'))).toMatchObject({
    ok: false,
    rowsAffected: 0,
    error: expect.stringContaining('invalid input syntax for type numeric'),
  })
  expect(await read('SELECT name FROM goods ORDER BY id')).toEqual([{ name: 'chair' }, { name: 'table' }])
})

test('edited rows come back as the server stored them', async () => {
  await read("INSERT INTO goods (id, name, price) VALUES (20, 'lamp', 1)")
  const updates = [{ primaryKey: { id: 20 }, column: 'price', newValue: '2.345', oldValue: null }]
  const request = { ...goods, primaryKeyColumns: ['id'], updates }
  expect(await rowEditor.applyTableEdits({ ...request, readBack: true })).toMatchObject({
    storedRows: [{ id: 20, name: 'lamp', price: '2.35' }],
  })
})

test('one row is deleted, never more', async () => {
  await read("INSERT INTO goods (id, name) VALUES (10, 'twin'), (11, 'twin')")
  const remove = (primaryKeyValues: { id: number } | { name: string }) =>
    rowEditor.deleteTableRow({ ...goods, primaryKeyValues })
  expect(await remove({ name: 'twin' })).toMatchObject({
    ok: false,
    error: 'Delete aborted and rolled back: matched 2 rows instead of a single primary-key row.',
  })
  expect(await remove({ id: 10 })).toMatchObject({ ok: true, rowsAffected: 1 })
  expect(await remove({ id: 10 })).toMatchObject({ ok: true, rowsAffected: 0 })
  expect(await read("SELECT id FROM goods WHERE name = 'twin'")).toEqual([{ id: 11 }])
})

test('a read-only connection edits nothing', async () => {
  await provider.connect(describeProfile(server, { id: 'reader', readOnly: true }), server)
  expect(await rowEditor.insertTableRow({ ...goods, connectionId: 'reader', values: {} })).toMatchObject({
    ok: false,
  })
  await provider.disconnect('reader')
})

test('an edit waits for a lock less long than the client does for an answer', async () => {
  await read("CREATE TABLE waits (longest text DEFAULT current_setting('lock_timeout'))")
  expect(await rowEditor.insertTableRow({ ...goods, tableName: 'waits', values: {} })).toMatchObject({
    insertedRow: { longest: '20s' },
  })
})

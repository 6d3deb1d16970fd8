/*
 * Runs the row editor against a real SQLite database in memory and reads the tables back
 * afterwards. Most of the checks concern transactions: what a failed change leaves behind, and how
 * the editor behaves beside a transaction that is already open. All tests share one provider, but
 * each gets a new connection and with it a new database.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { SqliteProvider } from '@/providers/sqlite/sqliteProvider'
import { describeProfile } from '@/providers/sqlite/testing/testDatabase'
import type { CellValue } from '@/shared/data/cellValue'

const provider = new SqliteProvider()
const editor = provider.rowEditor

const people = { connectionId: 'test', schema: 'main', tableName: 'people' }

const edit = (id: CellValue, column: string, newValue: CellValue) => ({
  primaryKey: { id },
  column,
  newValue,
  oldValue: null,
})

/**
 * Fails the test on any SQL error. That makes a bare run('BEGIN') a check of its own: SQLite
 * refuses BEGIN inside a transaction, so it passes only if the editor left none open.
 */
const run = async (sql: string) => {
  const { resultSets, error } = await provider.executeQuery({ connectionId: 'test', sql })
  expect(error).toBeUndefined()
  return resultSets[0]?.rows.map((row) => Object.values(row))
}

const readAll = () => run('SELECT id, name, active FROM people ORDER BY id')

// Two rows with the same `active` value, a name that may not be NULL but has a default, and a key
// that SQLite numbers itself: the tests below rely on all of these.
beforeEach(async () => {
  await provider.connect(describeProfile(':memory:'))
  await run(`CREATE TABLE people (id INTEGER PRIMARY KEY, name TEXT NOT NULL DEFAULT 'new', active);
    INSERT INTO people VALUES (1, 'Ann', 1), (2, 'Bob', 1)`)
})

afterEach(() => provider.disconnect('test'))

test('edits of a row become one statement, and the last edit of a cell counts', async () => {
  // The edits of row 1 are split up on purpose, and its name is edited twice: 'Anna' must never
  // reach the SQL.
  const updates = [
    edit(1, 'name', 'Anna'),
    edit(2, 'active', false),
    edit(1, 'active', null),
    edit(1, 'name', "O'Hara"),
    edit(99, 'name', 'nobody'),
  ]
  const result = await editor.applyTableEdits({ ...people, primaryKeyColumns: ['id'], updates })
  // Three statements run but only two rows change, since no row has the id 99; that is not a
  // failure. The name stays ahead of `active` in the first UPDATE because a replaced edit keeps
  // its place.
  expect(result).toEqual({
    ok: true,
    rowsAffected: 2,
    statementsExecuted: 3,
    storedRows: [],
    sqlPreview: [
      `UPDATE "people" SET "name" = 'O''Hara', "active" = NULL WHERE "id" = 1;`,
      `UPDATE "people" SET "active" = 0 WHERE "id" = 2;`,
      `UPDATE "people" SET "name" = 'nobody' WHERE "id" = 99;`,
    ].join('\n'),
  })
  expect(await readAll()).toEqual([
    [1, "O'Hara", null],
    [2, 'Bob', 0],
  ])
})

// The first UPDATE succeeds by itself, so finding 'Ann' again proves that it was rolled back.
test('a failed edit undoes the edits before it', async () => {
  const updates = [edit(1, 'name', 'Anna'), edit(2, 'name', null)]
  const result = await editor.applyTableEdits({ ...people, primaryKeyColumns: ['id'], updates })
  expect(result).toMatchObject({
    ok: false,
    rowsAffected: 0,
    statementsExecuted: 0,
    error: 'NOT NULL constraint failed: people.name',
  })
  expect((await readAll())?.[0]).toEqual([1, 'Ann', 1])
  await run('BEGIN')
})

test('the user’s own open transaction is neither ended nor undone', async () => {
  // The transaction is opened outside the editor and stays open. At the end Ann is still deleted
  // and Bob unchanged: none of the three refused requests rolled back the user's DELETE or made a
  // change of its own.
  await run('BEGIN; DELETE FROM people WHERE id = 1')
  const updates = [edit(2, 'name', 'Bobby')]
  const results = [
    await editor.applyTableEdits({ ...people, primaryKeyColumns: ['id'], updates }),
    await editor.insertTableRow({ ...people, values: {} }),
    await editor.deleteTableRow({ ...people, primaryKeyValues: { id: 2 } }),
  ]
  for (const result of results) {
    expect(result).toMatchObject({
      ok: false,
      error: expect.stringMatching(/within a transaction.*COMMIT or ROLLBACK/),
    })
  }
  expect(await readAll()).toEqual([[2, 'Bob', 1]])
})

test('requests at the same moment do not fall into each other’s transactions', async () => {
  // The second insert breaks NOT NULL. If it shared a transaction with its neighbours, its
  // rollback would take Cid or the delete with it.
  const results = await Promise.all([
    editor.insertTableRow({ ...people, values: { name: 'Cid' } }),
    editor.insertTableRow({ ...people, values: { name: null } }),
    editor.deleteTableRow({ ...people, primaryKeyValues: { id: 1 } }),
  ])
  expect(results.map(({ ok }) => ok)).toEqual([true, false, true])
  expect(await readAll()).toEqual([
    [2, 'Bob', 1],
    [3, 'Cid', null],
  ])
})

test('a new row comes back as it was stored', async () => {
  // The id 3 follows the highest one in the table, 2, and the name comes from the column's
  // default; neither was sent, so the row must have been read back.
  expect(await editor.insertTableRow({ ...people, values: {} })).toEqual({
    ok: true,
    rowsAffected: 1,
    sqlPreview: 'INSERT INTO "people" DEFAULT VALUES;',
    insertedRow: { id: 3, name: 'new', active: null },
  })
  expect(await editor.insertTableRow({ ...people, values: { name: 'Dee', active: true } })).toMatchObject({
    sqlPreview: `INSERT INTO "people" ("name", "active") VALUES ('Dee', 1);`,
    insertedRow: { id: 4, name: 'Dee', active: 1 },
  })
})

test('a refused row names the column at fault', async () => {
  expect(await editor.insertTableRow({ ...people, values: { id: 1 } })).toEqual({
    ok: false,
    rowsAffected: 0,
    sqlPreview: 'INSERT INTO "people" ("id") VALUES (1);',
    error: 'UNIQUE constraint failed: people.id',
    failedColumn: 'id',
  })
})

test('a delete that finds several rows deletes none, and one that finds none is no failure', async () => {
  // `active` stands in for the key because it isn't unique: both rows hold 1, while none holds 7.
  const remove = (active: CellValue) => editor.deleteTableRow({ ...people, primaryKeyValues: { active } })
  expect(await remove(1)).toEqual({
    ok: false,
    rowsAffected: 0,
    sqlPreview: 'DELETE FROM "people" WHERE "active" = 1;',
    error: 'Delete aborted and rolled back: matched 2 rows instead of a single primary-key row.',
  })
  expect(await remove(7)).toMatchObject({ ok: true, rowsAffected: 0 })
  expect(await readAll()).toHaveLength(2)
})

test('a constraint that is checked at the end of the transaction undoes it', async () => {
  await run(`PRAGMA foreign_keys = ON;
    CREATE TABLE pets (owner REFERENCES people DEFERRABLE INITIALLY DEFERRED)`)
  const result = await editor.insertTableRow({ ...people, tableName: 'pets', values: { owner: 50 } })
  expect(result).toMatchObject({ ok: false, error: 'FOREIGN KEY constraint failed' })
  // A COMMIT that fails on a deferred constraint leaves SQLite's transaction open, so this BEGIN
  // works only after a rollback.
  await run('BEGIN')
})

test('an edit whose key is NULL in several rows changes none of them', async () => {
  // SQLite allows NULL, even repeatedly, in a primary key that isn't an INTEGER one. The condition
  // `IS NULL` then finds both rows, and the edit has to be undone.
  await run(
    "CREATE TABLE codes (id TEXT PRIMARY KEY, name); INSERT INTO codes VALUES (NULL, 'a'), (NULL, 'b')",
  )
  const request = {
    ...people,
    tableName: 'codes',
    primaryKeyColumns: ['id'],
    updates: [edit(null, 'name', 'c')],
  }
  expect(await editor.applyTableEdits(request)).toMatchObject({
    ok: false,
    error: expect.stringContaining('matched 2 rows'),
  })
  expect(await run('SELECT name FROM codes')).toEqual([['a'], ['b']])
})

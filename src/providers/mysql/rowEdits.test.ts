/*
 * Checks on a running MariaDB server that the row editor writes what was typed, reports what the
 * server stored and touches no more rows than asked. Inserts, edits and deletes go through
 * provider.rowEditor, while read looks at the tables independently afterwards. The tables are
 * chosen for awkward types and keys: numbers beyond the exact range of a JavaScript number, bits,
 * floats, shapes, computed columns and a table without a key. They are shared by the cases, so
 * later ones use ids of their own.
 */
import { expect, test } from 'vitest'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { connectProvider, describeProfile } from './testing/testProvider'

describeWithMariadb('row edits on a MySQL server', async (server) => {
  // The first id of goods is 2^53 + 1, which a JavaScript number can't hold, so ids have to travel
  // as text. Both triggers on goods write two rows to a table with its own AUTO_INCREMENT; neither
  // that count nor those ids may show up in the answer to an edit.
  const { provider, read } = await connectProvider(
    server,
    `CREATE DATABASE shop; USE shop;
     CREATE TABLE goods (
       id bigint AUTO_INCREMENT PRIMARY KEY, name varchar(40) NOT NULL DEFAULT 'new', price decimal(8, 2),
       since datetime, text varchar(40), doubled decimal(9, 2) AS (price * 2)) AUTO_INCREMENT = 9007199254740993;
     CREATE TABLE log (id int AUTO_INCREMENT PRIMARY KEY, entry text);
     CREATE TRIGGER noted AFTER INSERT ON goods FOR EACH ROW INSERT INTO log (entry) VALUES ('a'), ('b');
     CREATE TRIGGER removed AFTER DELETE ON goods FOR EACH ROW INSERT INTO log (entry) VALUES ('a'), ('b');
     CREATE TABLE pairs (a int, b varchar(9), c int DEFAULT 7, PRIMARY KEY (a, b));
     CREATE TABLE masks (id int PRIMARY KEY, bits bit(16), label text);
     CREATE TABLE wide (id bit(64) PRIMARY KEY, bits bit(64));
     CREATE TABLE rates (rate float PRIMARY KEY, note text);
     CREATE TABLE loose (a int, day date)`,
  )
  await provider.getCatalog('test')
  const { rowEditor } = provider
  const table = (tableName: string) => ({ connectionId: 'test', schema: 'shop', tableName })
  const insert = (tableName: string, values: RowValues) =>
    rowEditor.insertTableRow({ ...table(tableName), values })

  test('a new row comes back as the server stored it', async () => {
    const at = '2024-01-15T10:00:00.000Z'
    // The same text goes into a datetime and a varchar column: the first is converted for the
    // server and back, the second stays as typed. The 1 given for doubled doesn't count, since the
    // server computes 9.50 * 2 = 19.00.
    expect(await insert('goods', { price: '9.5', since: at, text: at, doubled: 1 })).toMatchObject({
      ok: true,
      rowsAffected: 1,
      insertedRow: {
        id: '9007199254740993',
        name: 'new',
        price: '9.50',
        since: at,
        text: at,
        doubled: '19.00',
      },
    })
    // A row without any values is allowed. Its id is the previous one plus 1, which rounding to a
    // JavaScript number would have lost.
    expect(await insert('goods', {})).toMatchObject({ insertedRow: { id: '9007199254740994' } })
    expect(await insert('goods', { since: '2024-01-15T10:00Z' })).toMatchObject({
      insertedRow: { since: at },
    })
    expect(await insert('pairs', { a: 1, b: 'x' })).toMatchObject({ insertedRow: { a: 1, b: 'x', c: 7 } })
    // The table loose has no primary key, and the insert still reports its row.
    expect(await insert('loose', { a: 1, day: at })).toMatchObject({ ok: true, insertedRow: { a: 1 } })
    expect(await insert('goods', { name: null })).toMatchObject({
      ok: false,
      failedColumn: 'name',
      error: "[Code ER_BAD_NULL_ERROR] Column 'name' cannot be null",
    })
  })

  test('edits are made together or not at all', async () => {
    await read('INSERT INTO shop.goods (id) VALUES (1), (2)')
    const edit = (id: number, column: string, newValue: CellValue) => ({
      primaryKey: { id },
      column,
      newValue,
      oldValue: null,
    })
    const apply = (...updates: ReturnType<typeof edit>[]) =>
      rowEditor.applyTableEdits({ ...table('goods'), primaryKeyColumns: ['id'], updates })
    const since = '2024-01-15T10:00:00.000Z'
    // A single quote, a backslash and double quotes together show that the value survives being
    // written as a literal.
    const name = `it's \\ "new"`
    // The third edit breaks NOT NULL after two good ones, so the count must be 0 and not 2.
    expect(await apply(edit(1, 'name', name), edit(2, 'since', since), edit(2, 'name', null))).toMatchObject({
      ok: false,
      rowsAffected: 0,
    })
    expect(await apply(edit(1, 'name', name), edit(2, 'since', since))).toMatchObject({
      ok: true,
      rowsAffected: 2,
      statementsExecuted: 2,
      sqlPreview: expect.stringContaining("'2024-01-15T10:00:00.000'"),
    })
    // Ids below 3 leave out the rows of the case before. Row 2 keeps the default name 'new', as
    // the edit of its name was refused.
    const rows = await read('SELECT name, since FROM shop.goods WHERE id < 3 ORDER BY id')
    expect(rows).toEqual([
      { name, since: null },
      { name: 'new', since },
    ])
  })

  test('a refused edit tells that a table without transactions keeps the edits before it', async () => {
    await read(`CREATE TABLE shop.simple (id int PRIMARY KEY, name varchar(9) NOT NULL) ENGINE = MyISAM;
      INSERT INTO shop.simple VALUES (1, 'a'), (2, 'b')`)
    const apply = (...newValues: CellValue[]) => {
      const updates = newValues.map((newValue, index) => ({
        primaryKey: { id: index + 1 },
        column: 'name',
        newValue,
        oldValue: null,
      }))
      return rowEditor.applyTableEdits({ ...table('simple'), primaryKeyColumns: ['id'], updates })
    }
    // The pattern ends right after the server's message: with no edit before the refused one,
    // nothing was kept and no hint is due.
    expect(await apply(null)).toMatchObject({ error: expect.stringMatching(/cannot be null$/) })
    expect(await apply('c', null)).toMatchObject({
      error: expect.stringMatching(/cannot be null\nTables without transactions, .* keep/),
    })
    expect(await read('SELECT name FROM shop.simple')).toEqual([{ name: 'c' }, { name: 'b' }])
  })

  test('edited rows come back as the server stored them', async () => {
    await read('INSERT INTO shop.goods (id) VALUES (3)')
    const updates = [{ primaryKey: { id: 3 }, column: 'price', newValue: '4', oldValue: null }]
    // With readBack the answer holds the whole stored row, so the computed column follows too:
    // 4.00 * 2 = 8.00.
    const request = { ...table('goods'), primaryKeyColumns: ['id'], updates, readBack: true }
    expect(await rowEditor.applyTableEdits(request)).toMatchObject({
      storedRows: [{ id: 3, price: '4.00', doubled: '8.00' }],
    })
  })

  test('digits typed into a column of bits are stored as their number', async () => {
    // Sent as a string, '5' would be stored as its character code, 53. The label shows that digits
    // meant for a text column keep their zeros.
    expect(await insert('masks', { id: 1, bits: '5', label: '007' })).toMatchObject({
      insertedRow: { bits: 5, label: '007' },
    })
    const updates = [{ primaryKey: { id: 1 }, column: 'bits', newValue: '12', oldValue: null }]
    const request = { ...table('masks'), primaryKeyColumns: ['id'], updates }
    // The missing quotes are the point: '12' as a string would put the two bytes of its
    // characters, 12594, into the column.
    expect((await rowEditor.previewTableEdits(request)).sqlPreview).toContain('`bits` = 12 ')
    await rowEditor.applyTableEdits(request)
    expect(await read('SELECT bits FROM shop.masks')).toEqual([{ bits: 12 }])
  })

  // The columns of the key are taken from the object itself, so callers give the key just once.
  const change = (tableName: string, primaryKey: RowValues, column: string, newValue: CellValue) =>
    rowEditor.applyTableEdits({
      ...table(tableName),
      primaryKeyColumns: Object.keys(primaryKey),
      updates: [{ primaryKey, column, newValue, oldValue: null }],
    })

  test('a server that isn’t strict changes no typed value silently', async () => {
    // Without strict mode the server would turn 'n/a' into 0 and cut off texts that are too long,
    // with no more than a warning. The computed columns initial and amount can't hold 'abc'
    // unchanged either, which must not make an edit of code fail.
    await read(`CREATE TABLE shop.people (id int PRIMARY KEY, age int, size decimal(5, 1), code varchar(3),
      must int NOT NULL, initial varchar(1) AS (code) STORED, amount int AS (code) STORED);
      INSERT INTO shop.people (id, age, size, code, must) VALUES (1, 1, 1, '1', 1); SET GLOBAL sql_mode = ''`)
    // A global sql_mode applies to sessions opened after it was set, so this case needs a new
    // connection.
    await provider.connect(describeProfile(server, { id: 'lax' }), server)
    await provider.getCatalog('lax')
    const people = { ...table('people'), connectionId: 'lax' }
    // Hides the outer change within this case, since these edits must go through the lax
    // connection.
    const change = (column: string, newValue: CellValue) =>
      rowEditor.applyTableEdits({
        ...people,
        primaryKeyColumns: ['id'],
        updates: [{ primaryKey: { id: 1 }, column, newValue, oldValue: null }],
      })
    try {
      // Left to itself, the server would store 30, 0 and 2147483647 for these three.
      for (const typed of ['030 123', 'n/a', 99_999_999_999])
        expect(await change('age', typed)).toMatchObject({ ok: false, error: expect.stringContaining('age') })
      expect(await change('code', 'abcd')).toMatchObject({ ok: false })
      const values = { id: 2, age: 'n/a' }
      // The refused insert must leave no row behind: the same id 2 is inserted successfully a few
      // steps later.
      expect(await rowEditor.insertTableRow({ ...people, values })).toMatchObject({ failedColumn: 'age' })
      // Rounding to the scale of the column is accepted, unlike a value that is cut or replaced:
      // 2.25 becomes 2.3.
      expect(await change('size', '2.25')).toMatchObject({ ok: true })
      expect(await change('code', 'abc')).toMatchObject({ ok: true })
      // The user typed nothing for must, so the 0 that the server fills in is no changed value and
      // the insert passes.
      expect(await rowEditor.insertTableRow({ ...people, values: { id: 2 } })).toMatchObject({ ok: true })
      expect(await read('SELECT id, age, size, code, must FROM shop.people')).toEqual([
        { id: 1, age: 1, size: '2.3', code: 'abc', must: 1 },
        { id: 2, age: null, size: null, code: null, must: 0 },
      ])
    } finally {
      // The mode is global and would reach the connections of later cases if it stayed.
      await read('SET GLOBAL sql_mode = DEFAULT')
      await provider.disconnect('lax')
    }
  })

  test('a shape is edited as the text that shows it', async () => {
    await read('CREATE TABLE shop.places (id int PRIMARY KEY, spot point, area geometry)')
    // The table is newer than the catalog read at the top, so the catalog is read again to make
    // the column types known.
    await provider.getCatalog('test')
    const row = {
      id: 1,
      spot: 'SRID=4326;POINT(10.75 59.9)',
      area: 'POLYGON((0 0,4 0,4 4,0 0),(1 1,2 1,2 2,1 1))',
    }
    // The SRID prefix has to survive the round trip, and so does the polygon's second ring, its
    // hole.
    expect(await insert('places', row)).toMatchObject({ ok: true, insertedRow: row })
    for (const area of [
      'LINESTRING(0 0,1.5 -1e-7)',
      'MULTIPOINT(1 2,3 4)',
      'MULTILINESTRING((0 0,1 1),(2 2,3 3))',
      'MULTIPOLYGON(((0 0,4 0,4 4,0 0)),((5 5,6 5,6 6,5 5)))',
      'GEOMETRYCOLLECTION(POINT(1 2),GEOMETRYCOLLECTION(LINESTRING(0 0,1 1)))',
      'GEOMETRYCOLLECTION EMPTY',
    ]) {
      expect(await change('places', { id: 1 }, 'area', area)).toMatchObject({ ok: true })
      expect(await read('SELECT * FROM shop.places')).toEqual([{ ...row, area }])
    }
    // Put into the statement as it stands, this text would end the value and set id as well. It is
    // no shape, so the edit is refused.
    expect(await change('places', { id: 1 }, 'area', "x'), id = ('2")).toMatchObject({ ok: false })
  })

  test('all 64 bits of a column are written, and find their row', async () => {
    // The id is 2^64 - 1, the largest value of 64 bits, and bits is 2^53 + 1, the first whole
    // number that a JavaScript number can't hold.
    const [id, bits] = ['18446744073709551615', '9007199254740993']
    expect(await insert('wide', { id, bits: id })).toMatchObject({ insertedRow: { id, bits: id } })
    expect(await change('wide', { id }, 'bits', bits)).toMatchObject({
      rowsAffected: 1,
      sqlPreview: expect.stringContaining(`\`bits\` = ${bits} `),
    })
    expect(await read('SELECT * FROM shop.wide')).toEqual([{ id, bits }])
    // One more than the largest value needs 65 bits and has to be refused, not clipped.
    expect(await change('wide', { id }, 'bits', '18446744073709551616')).toMatchObject({ ok: false })
    const removed = await rowEditor.deleteTableRow({ ...table('wide'), primaryKeyValues: { id } })
    expect(removed).toMatchObject({ rowsAffected: 1 })
  })

  test('a float key finds its row, and none of two rows that show the same', async () => {
    // The server shows floats with six significant digits, so 1.234567 and 1.23457 both read
    // 1.23457, while 3.1415927 reads 3.14159 and has no double.
    await read('INSERT INTO shop.rates (rate) VALUES (0.1), (1.234567), (1.23457), (3.1415927), (1e30)')
    const readRates = () => read('SELECT * FROM shop.rates ORDER BY rate')
    for (const { rate = null } of await readRates()) await change('rates', { rate }, 'note', 'found')
    // Both rows that show 1.23457 stay without a note: the key can't tell which is meant, so
    // neither is changed.
    expect((await readRates()).map(({ note }) => note)).toEqual(['found', null, null, 'found', 'found'])
    // A float holds 0.1 less exactly than the decimal number in SQL, so a plain comparison with
    // 0.1 would match no row.
    const removed = await rowEditor.deleteTableRow({ ...table('rates'), primaryKeyValues: { rate: 0.1 } })
    expect(removed).toMatchObject({ rowsAffected: 1 })
  })

  test('one row is deleted, never more', async () => {
    await read('INSERT INTO shop.goods (id) VALUES (10); INSERT INTO shop.loose (a) VALUES (5), (5)')
    const remove = (tableName: string, primaryKeyValues: RowValues) =>
      rowEditor.deleteTableRow({ ...table(tableName), primaryKeyValues })
    expect(await remove('goods', { id: 10 })).toMatchObject({ ok: true, rowsAffected: 1 })
    // The row is already gone. That counts as success with 0 rows, not as an error.
    expect(await remove('goods', { id: 10 })).toMatchObject({ ok: true, rowsAffected: 0 })

    // This case reads no catalog on the new connection, and loose has no primary key. The editor
    // is told that a = 5 is a key, and must notice by the count that it isn't.
    await provider.connect(describeProfile(server, { id: 'fresh' }), server)
    const twins = { ...table('loose'), connectionId: 'fresh', primaryKeyValues: { a: 5 } }
    expect(await rowEditor.deleteTableRow(twins)).toMatchObject({
      ok: false,
      error: 'Delete aborted and rolled back: matched 2 rows instead of a single primary-key row.',
    })
    await provider.disconnect('fresh')
    expect(await read('SELECT a FROM shop.loose WHERE a = 5')).toHaveLength(2)
  })

  test('a read-only connection edits nothing', async () => {
    await provider.connect(describeProfile(server, { id: 'reader', readOnly: true }), server)
    // An empty row for goods is accepted on the normal connection, so the refusal here comes from
    // readOnly alone.
    const request = { ...table('goods'), connectionId: 'reader', values: {} }
    expect(await rowEditor.insertTableRow(request)).toMatchObject({ ok: false })
    await provider.disconnect('reader')
  })
})

/*
 * Tests the catalog and the DDL of tables without an Oracle server. An in-memory DuckDB holds
 * tables named like the server's dictionary views, and `consult` runs in it each statement that
 * the provider sends to the scripted server. So the real SQL decides what is found, and the rows
 * include many that it has to leave out or put in order. Single tests answer some statements
 * themselves, to make a part fail or to play the server's DDL writer. The dictionary is filled
 * once, before the tests, which only read it.
 */
import { DuckDBInstance } from '@duckdb/node-api'
import oracledb from 'oracledb'
import { afterAll, expect, test } from 'vitest'
import { getOwnerName } from './readCatalog'
import { connectScripted } from './testing/connectScripted'
import type { SentStatement } from './testing/scriptServer'

/** The server's views, as far as the catalog reads them, in a database that runs its statements. */
const dictionary = await (await DuckDBInstance.create(':memory:')).connect()
afterAll(() => dictionary.closeSync())
// Many rows are here to be left out: the nested table, the overflow segment, the hidden column,
// the package, the trigger with a `BIN$` name, and the index on a table of HR. Columns and key
// parts are inserted out of order, so the result is right only if the statements or the code sort
// by `COLUMN_ID` and the positions. `FK_OTHER` refers to a `PK_ORDERS` of HR, which has the same
// name as the login's own constraint: a join by name alone would link `LINE` to the wrong table.
await dictionary.run(`
  CREATE TABLE USER_TABLES (TABLE_NAME TEXT, NUM_ROWS INT, NESTED TEXT, IOT_TYPE TEXT);
  INSERT INTO USER_TABLES VALUES
    ('ORDERS', 1200, 'NO', NULL), ('Items', 0, 'NO', 'IOT'),
    ('NOTES_TAB', 3, 'YES', NULL), ('SYS_IOT_OVER_71', 1, 'NO', 'IOT_OVERFLOW');

  CREATE TABLE USER_VIEWS (VIEW_NAME TEXT);
  INSERT INTO USER_VIEWS VALUES ('OPEN_ORDERS');

  CREATE TABLE USER_TAB_COLS (TABLE_NAME TEXT, COLUMN_NAME TEXT, DATA_TYPE TEXT, NULLABLE TEXT, DATA_DEFAULT TEXT,
    DATA_LENGTH INT, DATA_PRECISION INT, DATA_SCALE INT, COLUMN_ID INT, IDENTITY_COLUMN TEXT, VIRTUAL_COLUMN TEXT,
    HIDDEN_COLUMN TEXT);
  INSERT INTO USER_TAB_COLS VALUES
    ('ORDERS', 'TOTAL', 'NUMBER', 'Y', '"NET" * 1.2', 22, 10, 2, 3, 'NO', 'YES', 'NO'),
    ('ORDERS', 'ID', 'NUMBER', 'N', '"SCOTT"."ISEQ$$_1".nextval', 22, NULL, 0, 1, 'YES', 'NO', 'NO'),
    ('ORDERS', 'PLACED', 'TIMESTAMP(6)', 'N', 'SYSTIMESTAMP ' || chr(10), 11, NULL, 6, 2, 'NO', 'NO', 'NO'),
    ('ORDERS', 'BILL', 'XMLTYPE', 'Y', NULL, 2000, NULL, NULL, 4, 'NO', 'YES', 'NO'),
    ('ORDERS', 'SYS_NC00005$', 'BLOB', 'Y', NULL, 4000, NULL, NULL, NULL, 'NO', 'NO', 'YES'),
    ('Items', 'ORDER_ID', 'NUMBER', 'N', NULL, 22, NULL, NULL, 1, 'NO', 'NO', 'NO'),
    ('Items', 'LINE', 'NUMBER', 'N', NULL, 22, NULL, NULL, 2, 'NO', 'NO', 'NO'),
    ('OPEN_ORDERS', 'ID', 'NUMBER', 'N', NULL, 22, NULL, 0, 1, 'NO', 'NO', 'NO');

  CREATE TABLE USER_CONSTRAINTS
    (OWNER TEXT, CONSTRAINT_NAME TEXT, CONSTRAINT_TYPE TEXT, TABLE_NAME TEXT, R_OWNER TEXT, R_CONSTRAINT_NAME TEXT);
  INSERT INTO USER_CONSTRAINTS VALUES
    (USER, 'PK_ORDERS', 'P', 'ORDERS', NULL, NULL), (USER, 'PK_ITEMS', 'P', 'Items', NULL, NULL),
    (USER, 'FK_ORDER', 'R', 'Items', USER, 'PK_ORDERS'), (USER, 'FK_OTHER', 'R', 'Items', 'HR', 'PK_ORDERS');
  CREATE TABLE USER_CONS_COLUMNS (CONSTRAINT_NAME TEXT, COLUMN_NAME TEXT, POSITION INT);
  INSERT INTO USER_CONS_COLUMNS VALUES
    ('PK_ORDERS', 'ID', 1), ('PK_ITEMS', 'LINE', 2), ('PK_ITEMS', 'ORDER_ID', 1),
    ('FK_ORDER', 'ORDER_ID', 1), ('FK_OTHER', 'LINE', 1);

  CREATE TABLE USER_INDEXES
    (INDEX_NAME TEXT, INDEX_TYPE TEXT, TABLE_OWNER TEXT, TABLE_NAME TEXT, UNIQUENESS TEXT);
  INSERT INTO USER_INDEXES VALUES
    ('PK_ITEMS', 'IOT - TOP', USER, 'Items', 'UNIQUE'), ('BY_DATE', 'NORMAL', USER, 'ORDERS', 'NONUNIQUE'),
    ('THEIRS', 'NORMAL', 'HR', 'ORDERS', 'NONUNIQUE');
  CREATE TABLE USER_IND_COLUMNS (INDEX_NAME TEXT, TABLE_NAME TEXT, COLUMN_NAME TEXT, COLUMN_POSITION INT);
  INSERT INTO USER_IND_COLUMNS VALUES
    ('PK_ITEMS', 'Items', 'LINE', 2), ('PK_ITEMS', 'Items', 'ORDER_ID', 1), ('BY_DATE', 'ORDERS', 'PLACED', 1),
    ('THEIRS', 'ORDERS', 'ID', 1);

  CREATE TABLE USER_PROCEDURES (OBJECT_NAME TEXT, OBJECT_TYPE TEXT);
  INSERT INTO USER_PROCEDURES VALUES ('SHIP', 'PROCEDURE'), ('TAX', 'FUNCTION'), ('BILLING', 'PACKAGE');
  CREATE TABLE USER_TRIGGERS (TRIGGER_NAME TEXT, DESCRIPTION TEXT, WHEN_CLAUSE TEXT, TRIGGER_BODY TEXT);
  INSERT INTO USER_TRIGGERS VALUES
    ('AUDITED', 'audited AFTER DELETE ON orders FOR EACH ROW' || chr(10), 'old.id > 0', 'BEGIN NULL; END;'),
    ('BIN$aB3+x==$0', 'x', NULL, 'BEGIN NULL; END;')`)

/**
 * Answers a statement by running its text as it is; binds aren't passed on.
 */
const consult = async ({ sql }: SentStatement) => {
  const result = await dictionary.runAndReadAll(sql)
  const rows = result.getRowsJson()
  const columns = result.columnNames().map((name, index): [string, oracledb.DbType] => {
    // The type is judged by the values: one number is enough, even among nulls. A column with only
    // nulls, or a result without rows, counts as text.
    const isNumeric = rows.some((row) => typeof row[index] === 'number')
    return [name, isNumeric ? oracledb.DB_TYPE_NUMBER : oracledb.DB_TYPE_VARCHAR]
  })
  return { columns, rows }
}

test('the catalog shows what the login owns and can open', async () => {
  const { provider } = await connectScripted(consult)
  const catalog = await provider.getCatalog('test')
  // The catalog that was returned is also the one kept for the connection, the same object and not
  // a copy.
  expect(provider.getActive('test').lastCatalog).toBe(catalog)
  const schema = 'SCOTT'
  // Properties that aren't named here may have any value, but arrays must match in length. So the
  // package, the dropped trigger and further views would fail the test. The trigger's text is put
  // together from three columns, with the line break behind the description removed and the
  // condition set in parentheses.
  expect(catalog).toMatchObject({
    databaseName: 'sales',
    dialect: 'oracle',
    schemas: [schema],
    procedures: [{ fullName: 'SCOTT.SHIP', kind: 'procedure' }],
    functions: [{ fullName: 'SCOTT.TAX', kind: 'function' }],
    triggers: [
      {
        fullName: 'SCOTT.AUDITED',
        kind: 'trigger',
        definition:
          'CREATE OR REPLACE TRIGGER audited AFTER DELETE ON orders FOR EACH ROW\nWHEN (old.id > 0)\nBEGIN NULL; END;',
      },
    ],
    views: [{ schema, name: 'OPEN_ORDERS', kind: 'view', columns: [{ name: 'ID' }], indexes: [] }],
  })

  // Tables come sorted by name, and the rest must be empty, which proves that the nested and the
  // overflow table are gone.
  const [items, orders, ...others] = catalog.tables
  expect(others).toEqual([])
  const target = { schema, table: 'ORDERS', column: 'ID' }
  // An estimate of 0 rows is shown as none. Both columns belong to the key, in the order of their
  // positions, and only `ORDER_ID` has a target, since the other constraint leads to HR.
  expect(items).toMatchObject({
    schema,
    name: 'Items',
    rowCountEstimate: undefined,
    columns: [
      { name: 'ORDER_ID', isPrimaryKey: true, isForeignKey: true, foreignKeyTarget: target },
      { name: 'LINE', isPrimaryKey: true, isForeignKey: false },
    ],
    indexes: [{ name: 'PK_ITEMS', columns: ['ORDER_ID', 'LINE'], isUnique: true, isPrimary: false }],
    foreignKeys: [
      {
        name: 'FK_ORDER',
        column: 'ORDER_ID',
        referencedSchema: schema,
        referencedTable: 'ORDERS',
        referencedColumn: 'ID',
      },
    ],
  })
  // The columns follow `COLUMN_ID`, not the order of the rows. `TOTAL` and `BILL` are both marked
  // virtual, but only `TOTAL` has an expression, so only it counts as computed. The default of
  // `PLACED` loses its trailing blank and line break.
  expect(orders).toMatchObject({
    fullName: 'SCOTT.ORDERS',
    rowCountEstimate: 1200,
    columns: [
      { name: 'ID', dataType: 'NUMBER', nullable: false, isIdentity: true, scale: 0, ordinalPosition: 1 },
      { name: 'PLACED', dataType: 'TIMESTAMP(6)', defaultValue: 'SYSTIMESTAMP', isComputed: false },
      { name: 'TOTAL', nullable: true, isComputed: true, maxLength: 22, precision: 10, scale: 2 },
      { name: 'BILL', defaultValue: null, isComputed: false, precision: null },
    ],
    indexes: [{ name: 'BY_DATE', columns: ['PLACED'], isUnique: false, type: 'NORMAL' }],
  })
})

test('a part that can’t be read leaves no catalog, and the session goes back', async () => {
  const { provider } = await connectScripted((statement) =>
    statement.sql.includes('USER_TRIGGERS') ? new Error('ORA-00942: no such view') : consult(statement),
  )
  await expect(provider.getCatalog('test')).rejects.toThrow('ORA-00942: no such view')
  expect(provider.getActive('test').lastCatalog).toBeUndefined()
  // All eight are held at once before the first is closed, so the pool must still be able to lend
  // that many after the failure.
  const sessions = Array.from({ length: 8 }, () => provider.getActive('test').pool.acquire())
  for (const session of await Promise.all(sessions)) await session.close()
})

test('the server writes a table’s DDL; where it can’t, the catalog does', async () => {
  const { provider, statements } = await connectScripted((statement) => {
    if (!statement.sql.includes('GET_DDL')) return consult(statement)
    // A bind is a pair of type and value, so the name is at index 1. Only `ORDERS` gets DDL from
    // the server.
    if (statement.binds.tbl?.[1] !== 'ORDERS') return new Error('ORA-31603: object not found')
    return { columns: [['DDL', oracledb.DB_TYPE_CLOB]], rows: [['\n  CREATE TABLE "SCOTT"."ORDERS" (…)\n ']] }
  })
  const read = (name: string) => provider.getTableDdl('test', 'SCOTT', name)
  expect(await read('ORDERS')).toBe('CREATE TABLE "SCOTT"."ORDERS" (…)')
  // The server is asked for its DDL before anything else, with the names as binds and not in the
  // text.
  expect(statements[0]?.binds).toEqual({ tbl: ['VARCHAR2', 'ORDERS'], own: ['VARCHAR2', 'SCOTT'] })
  // After the server's error the text is built from the catalog. The view is found although its
  // name is given in lower case, and the text keeps the name as given. No precision with a scale
  // of 0 becomes `NUMBER(*, 0)`.
  expect(await read('open_orders')).toBe(
    'CREATE TABLE "SCOTT"."open_orders" (\n  "ID" NUMBER(*, 0) NOT NULL\n);',
  )
  expect(await read('NOWHERE')).toBe('-- Object SCOTT.NOWHERE not found')
})

// A plain name is read in capitals and a quoted one as written. In `app[scott]` the name in
// brackets owns the schema, not the one that logs in. Without a name the result is `USER`.
test.each([
  ['scott', 'SCOTT'],
  ['"Scott"', 'Scott'],
  ['app[scott]', 'SCOTT'],
  [undefined, 'USER'],
])('%s owns the schema %s', (username, owner) => {
  expect(getOwnerName(username)).toBe(owner)
})

/*
 * Runs the MySQL provider against a MariaDB server and compares its catalog and DDL with a schema
 * made for the purpose. The tests share one connection, `test`, and its two databases, so whatever
 * a test drops or creates it has to put back. Definitions are checked by running them, not just by
 * their wording.
 */
import { expect, test } from 'vitest'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { connectProvider, describeProfile } from './testing/testProvider'

describeWithMariadb('the catalog of a MySQL server', async (server) => {
  const { provider, run } = await connectProvider(
    server,
    `CREATE DATABASE sales; CREATE DATABASE empty;
     CREATE TABLE sales.customers (
       id int unsigned AUTO_INCREMENT PRIMARY KEY, name varchar(40) NOT NULL DEFAULT 'new', credit decimal(10, 2),
       doubled decimal(12, 2) AS (credit * 2) STORED, tripled decimal(12, 2) AS (credit * 3) VIRTUAL,
       KEY by_name (name, credit), UNIQUE KEY by_credit (credit));
     CREATE TABLE sales.orders (year int, number int, customer int unsigned REFERENCES customers (id),
       PRIMARY KEY (number, year));
     CREATE TABLE sales.lines (order_year int, order_number int, CONSTRAINT to_order
       FOREIGN KEY (order_number, order_year) REFERENCES orders (number, year));
     CREATE VIEW sales.rich AS SELECT name FROM sales.customers WHERE credit > 1000;
     CREATE FUNCTION empty.one() RETURNS int RETURN 1;
     CREATE PROCEDURE sales.tidy() SELECT 1;
     CREATE TRIGGER sales.named BEFORE INSERT ON sales.orders FOR EACH ROW SET NEW.year = 2026;
     INSERT INTO sales.customers (credit) VALUES (1), (2), (3)`,
  )

  test('holds every table with its columns, keys and indexes', async () => {
    const catalog = await provider.getCatalog('test')
    expect(catalog).toMatchObject({ databaseName: 'Test', dialect: 'mysql', schemas: ['sales'] })
    // Sorted by name, not in the order in which the tables were made. `empty` is no schema above,
    // though it holds a function.
    expect(catalog.tables.map(({ fullName }) => fullName)).toEqual([
      'sales.customers',
      'sales.lines',
      'sales.orders',
    ])
    const [customers, lines] = catalog.tables
    // `credit` stands in a unique index and can still be null. The indexes come by name regardless
    // of case, so `PRIMARY` is last, while the columns within `by_name` keep the order of the
    // index.
    expect(customers).toMatchObject({
      kind: 'table',
      rowCountEstimate: 3,
      storageSizeBytes: expect.any(Number),
      columns: [
        { name: 'id', dataType: 'int(10) unsigned', nullable: false, isPrimaryKey: true, isIdentity: true },
        { name: 'name', dataType: 'varchar(40)', maxLength: 40, defaultValue: "'new'", isForeignKey: false },
        {
          name: 'credit',
          nullable: true,
          defaultValue: null,
          precision: 10,
          scale: 2,
          isComputed: false,
          ordinalPosition: 3,
        },
        { name: 'doubled', isComputed: true },
        { name: 'tripled', isComputed: true },
      ],
      indexes: [
        { name: 'by_credit', columns: ['credit'], isUnique: true, isPrimary: false },
        { name: 'by_name', columns: ['name', 'credit'], isUnique: false },
        { name: 'PRIMARY', columns: ['id'], isUnique: true, isPrimary: true, type: 'BTREE' },
      ],
    })
    const key = { name: 'to_order', referencedSchema: 'sales', referencedTable: 'orders' }
    // The table begins with `order_year`, but the key begins with `order_number`. Columns must be
    // paired by their place in the key: paired by their place in the table, `order_year` would
    // point to `number`.
    expect(lines).toMatchObject({
      columns: [{ isForeignKey: true, foreignKeyTarget: { table: 'orders', column: 'year' } }, {}],
      foreignKeys: [
        { ...key, column: 'order_number', referencedColumn: 'number' },
        { ...key, column: 'order_year', referencedColumn: 'year' },
      ],
    })
    expect(catalog.views).toMatchObject([{ name: 'rich', kind: 'view', columns: [{ name: 'name' }] }])
    // `toMatchObject` passes over fields it isn't told about, so the missing estimate needs a
    // check of its own.
    expect(catalog.views[0]?.rowCountEstimate).toBeUndefined()
    expect(catalog.functions).toMatchObject([{ fullName: 'empty.one', kind: 'function' }])
    expect(catalog.procedures).toMatchObject([{ fullName: 'sales.tidy' }])
    expect(catalog.triggers).toMatchObject([{ fullName: 'sales.named' }])
  })

  test('tells routines and triggers as the statements that make them', async () => {
    const readAll = async () => {
      const { functions, procedures, triggers } = await provider.getCatalog('test')
      return [...functions, ...procedures, ...triggers]
    }
    const made = await readAll()
    for (const { kind, fullName, definition = '' } of made) {
      // `USE sales` holds for the function of `empty` as well, so its definition has to name its
      // database, or it would be made again in the wrong one. A missing definition becomes an
      // empty text: the object is then dropped for good and the comparison below fails.
      expect(await run(`USE sales; DROP ${kind} ${fullName}; ${definition}`)).not.toHaveProperty('error')
    }
    expect(await readAll()).toEqual(made)
  })

  test('keeps to the database that the connection names', async () => {
    // Opens a second connection beside `test`, limited to one database. The catalog then bears
    // that database's name instead of the profile's.
    await provider.connect(describeProfile(server, { id: 'one', database: 'empty' }), server)
    const catalog = await provider.getCatalog('one')
    expect(catalog).toMatchObject({ databaseName: 'empty', schemas: [], tables: [], procedures: [] })
    expect(catalog.functions).toHaveLength(1)
    await provider.disconnect('one')
  })

  test('tells views and tables as the statements that make them', async () => {
    const table = await provider.getTableDdl('test', 'sales', 'customers')
    expect(table).toMatch(/^CREATE TABLE `customers` \([\s\S]*;$/)
    // The table's statement names no database, so it can be run in `empty`. Its closing semicolon
    // lets `DROP TABLE` follow directly, which leaves `empty` without tables again.
    expect((await run(`USE empty; ${table} DROP TABLE customers`)).error).toBeUndefined()
    // A view, unlike a table, is told with its database in front of the name.
    expect(await provider.getTableDdl('test', 'sales', 'rich')).toMatch(
      /^CREATE .* VIEW `sales`\.`rich` AS .*;$/,
    )
    // An unknown name gives an SQL comment instead of an error.
    expect(await provider.getTableDdl('test', 'sales', 'none')).toBe('-- Object sales.none not found')
  })
})

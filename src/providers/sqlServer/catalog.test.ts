/*
 * Checks how the provider reads a SQL Server catalog, using a scripted server in place of a real
 * one. Each test hands `server.answerWith` a function that picks the answer by the text and
 * parameters of the request, then asks the provider and compares the result. One server and one
 * provider serve the whole run, so a script stays in force until the next test replaces it.
 */
import { expect, test } from 'vitest'
import { rowsOf } from './testing/answers'
import { answerCatalog } from './testing/sampleCatalog'
import { connectProvider } from './testing/testProvider'

const { server, provider } = await connectProvider()

test('an object’s source is the server’s own; of a table it is made', async () => {
  const sources: Record<string, string> = { 'dbo.Late': 'CREATE VIEW dbo.Late AS SELECT 1 AS a' }
  server.answerWith((request) =>
    request.sql.includes('@obj')
      ? [rowsOf({ def: 'nvarchar' }, [sources[String(request.parameters.obj)] ?? null])]
      : answerCatalog(request),
  )
  expect(await provider.getTableDdl('test', 'dbo', 'Late')).toBe('CREATE VIEW dbo.Late AS SELECT 1 AS a')
  expect(await provider.getTableDdl('test', 'dbo', 'None')).toBe('-- Object dbo.None not found')
  // The table is found despite the other letter case, and the statement repeats the names as they
  // were asked for.
  expect(await provider.getTableDdl('test', 'DBO', 'customers')).toBe(
    'CREATE TABLE [DBO].[customers] (\n  [Id] int IDENTITY(1, 1) NOT NULL,\n  PRIMARY KEY ([Id])\n);',
  )
})

test('the catalog is read while a transaction has changed the schema', async () => {
  // Tells which reads a schema lock would hold up. `CATALOG_SQL` reads uncommitted but still
  // matches through `.definition`; `CATALOG_WITHOUT_DEFINITIONS_SQL` matches neither pattern and
  // gets its answer.
  const waits = (sql: string) =>
    (/\bsys\./.test(sql) && !/READ UNCOMMITTED/.test(sql)) ||
    /INFORMATION_SCHEMA|(?:_ID|_NAME|_DEFINITION|PROPERTY)\(|\.definition/i.test(sql)
  const refusal = { kind: 'error' as const, number: 1222, text: 'Lock request time out period exceeded.' }
  server.answerWith((request) => (waits(request.sql) ? [refusal, refusal] : answerCatalog(request)))
  expect((await provider.getCatalog('test')).tables).toHaveLength(2)
})

test('the catalog shows what the server’s views tell', async () => {
  server.answerWith(answerCatalog)
  const catalog = await provider.getCatalog('test')
  // The schema `audit` has only a trigger here, and so is missing from `schemas`.
  expect(catalog).toMatchObject({
    connectionId: 'test',
    databaseName: 'Test',
    dialect: 'tsql',
    schemas: ['Sales', 'dbo'],
    views: [{ fullName: 'dbo.Late', kind: 'view', rowCountEstimate: 0, indexes: [], foreignKeys: [] }],
    procedures: [{ fullName: 'dbo.Archive', kind: 'procedure', definition: undefined }],
    functions: [{ fullName: 'Sales.Total', kind: 'function', definition: 'CREATE FUNCTION Sales.Total …' }],
    triggers: [{ fullName: 'audit.Watch', kind: 'trigger' }],
  })
  const [customers, orders] = catalog.tables
  expect(customers).toMatchObject({ name: 'Customers', rowCountEstimate: 3, foreignKeys: [], indexes: [] })
  expect(orders).toMatchObject({
    rowCountEstimate: 5_000_000_000,
    indexes: [
      { name: 'IX_Placed', columns: ['Placed', 'Customer'], isUnique: false, isPrimary: false },
      { name: 'PK_Orders', columns: ['Id'], isUnique: true, isPrimary: true, type: 'CLUSTERED' },
    ],
    foreignKeys: [{ name: 'FK_Customer', column: 'Customer', referencedTable: 'Customers' }],
  })
  expect(orders?.columns).toHaveLength(10)
  // A `defaultValue` of null means no default, while '(NULL)' is the text of a default that
  // exists.
  expect(orders?.columns.slice(0, 3)).toEqual([
    {
      name: 'Id',
      dataType: 'int',
      nullable: false,
      isPrimaryKey: true,
      isForeignKey: false,
      foreignKeyTarget: undefined,
      defaultValue: null,
      maxLength: null,
      precision: 10,
      scale: 0,
      ordinalPosition: 1,
      isIdentity: true,
      isComputed: false,
    },
    expect.objectContaining({
      isForeignKey: true,
      foreignKeyTarget: { schema: 'dbo', table: 'Customers', column: 'Id' },
    }),
    expect.objectContaining({ dataType: 'nvarchar', nullable: true, maxLength: 50, defaultValue: '(NULL)' }),
  ])
  // The server writes this column itself, so it counts as computed.
  expect(orders?.columns.at(-1)).toMatchObject({
    name: 'Version',
    dataType: 'rowversion',
    isComputed: true,
  })
})

test('a catalog that can’t be read leaves the last one', async () => {
  server.answerWith(() => [{ kind: 'error', number: 229, text: 'The SELECT permission was denied.' }])
  const before = provider.getActive('test').lastCatalog
  await expect(provider.getCatalog('test')).rejects.toThrow('permission was denied')
  // `toBe` asks for the very same object, not an equal copy.
  expect(provider.getActive('test').lastCatalog).toBe(before)
})

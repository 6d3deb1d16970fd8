/*
 * Checks the CREATE templates at three depths. Tables of cases pin down the schema and name rules,
 * then parts of the generated text for several dialects. The SQLite templates are also run against
 * a real database in memory, which shows that their syntax and quoting hold. The last test covers
 * the reasons for refusing a kind.
 */
import Database from 'better-sqlite3'
import { expect, it } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import {
  buildCreateObjectTemplate,
  type CreateObjectTemplateOptions,
  resolveEffectiveSchema,
} from './buildCreateObjectTemplate'
import type { CreatableObjectKind } from './creatableObjectKind'
import { getCreatableObjectLabel, supportsCreatableObjectKind } from './creatableObjects'
import { sanitizeIdentifierFragment } from './sanitizeIdentifierFragment'

// The rows with "main" show the difference between dialects: SQLite drops it in any letter case,
// while Postgres keeps it as an ordinary schema name.
it.each<[SqlDialect, string | undefined, string | undefined]>([
  ['sqlite', 'Main', undefined],
  ['sqlite', ' aux ', 'aux'],
  ['postgres', ' sales ', 'sales'],
  ['postgres', 'main', 'main'],
  ['postgres', undefined, 'public'],
  ['tsql', ' ', 'dbo'],
  ['oracle', undefined, undefined],
])('an object for %s in schema %j is created in %j', (dialect, schema, expected) => {
  expect(resolveEffectiveSchema(dialect, schema)).toBe(expected)
})

// A run of other characters becomes a single underscore, so the two letters "öß" give one.
// Underscores already inside a name stay, those at its ends go, and a name with nothing left
// becomes "Object".
it.each([
  ['Order Details', 'Order_Details'],
  ['  dbo.Sales-2024 ', 'dbo_Sales_2024'],
  ['a__b', 'a__b'],
  ['_x_', 'x'],
  ['Größe', 'Gr_e'],
  ['№!', 'Object'],
])('makes %j a part of a name: %s', (raw, fragment) => {
  expect(sanitizeIdentifierFragment(raw)).toBe(fragment)
})

/**
 * Each entry lists parts that the SQL must contain. The name "№ ]" shows both treatments at once:
 * quoted as a table name its bracket is doubled, while the constraint name gets the fragment, here
 * "Object".
 */
const texts: Array<[CreatableObjectKind, CreateObjectTemplateOptions, string[]]> = [
  [
    'table',
    { dialect: 'tsql', objectName: 'Order Details' },
    ['CREATE TABLE [dbo].[Order Details] (', '[DF_Order_Details_CreatedAt]', '[PK_Order_Details]'],
  ],
  ['table', { dialect: 'tsql', objectName: '№ ]' }, ['[dbo].[№ ]]]', '[PK_Object]']],
  ['table', { dialect: 'mysql' }, ['CREATE TABLE `NewTable` (\n  `id` INT']],
  [
    'view',
    { dialect: 'postgres', schema: 'sales', targetTableName: 'orders' },
    ['CREATE OR REPLACE VIEW "sales"."vw_orders" AS\nSELECT *\nFROM "sales"."orders";'],
  ],
  ['view', { dialect: 'oracle' }, ['"vw_NewView" AS\nSELECT 1 AS "SAMPLE_VALUE"\nFROM DUAL;']],
  ['view', { dialect: 'tsql' }, ['AS\nSELECT 1 AS [SampleValue];\nGO']],
  ['procedure', { dialect: 'tsql' }, ['CREATE OR ALTER PROCEDURE [dbo].[usp_NewProcedure]\n  @SearchTerm']],
  ['procedure', { dialect: 'duckdb' }, ['-- Stored procedures are not supported on duckdb.']],
  ['function', { dialect: 'sqlite' }, ['-- SQL functions via DDL are not supported on sqlite.']],
  [
    'trigger',
    { dialect: 'postgres', objectName: 'trg x' },
    [
      'FUNCTION "public"."trg_x_fn"()\nRETURNS',
      'CREATE TRIGGER "trg x"\nAFTER INSERT ON "public"."TargetTable"',
    ],
  ],
  [
    'trigger',
    { dialect: 'tsql', schema: 'dbo', targetTableName: 'orders' },
    ['TRIGGER [dbo].[trg_orders_AfterInsert]\nON [dbo].[orders]\nAFTER INSERT'],
  ],
]

it.each(texts)('the template of a %s for %j', (kind, options, parts) => {
  const { sql } = buildCreateObjectTemplate(kind, options)
  // Only these parts are compared, so other lines of a template may change without failing the
  // test.
  for (const part of parts) expect(sql).toContain(part)
})

it('a trigger tab tells its table', () => {
  const titleOf = (targetTableName?: string) =>
    buildCreateObjectTemplate('trigger', { dialect: 'tsql', targetTableName }).tabTitle
  expect(titleOf('orders')).toBe('New Trigger (orders)')
  // A blank table name counts as none, or the title would end in empty parentheses.
  expect(titleOf(' ')).toBe('New Trigger')
  expect(getCreatableObjectLabel('procedure')).toBe('New Stored Procedure…')
})

it('SQLite runs its templates', () => {
  const db = new Database(':memory:')
  // The attached database plays the part of a second schema, and its table name has a space to
  // test the quoting.
  db.exec(`ATTACH ':memory:' AS sales; CREATE TABLE sales."order items" (id INTEGER)`)
  // The first object tests quotes inside a name, the second a schema and default names made from
  // the target. A view and a trigger may share a name in SQLite.
  const objects: CreateObjectTemplateOptions[] = [
    { dialect: 'sqlite', objectName: 'a "b"', targetTableName: 'NewTable' },
    { dialect: 'sqlite', schema: 'sales', targetTableName: 'order items' },
  ]
  // The default name makes this "NewTable", the target of the first object. It must exist before
  // the loop, because SQLite refuses a trigger on an unknown table.
  db.exec(buildCreateObjectTemplate('table', { dialect: 'sqlite' }).sql)
  for (const options of objects) {
    db.exec(buildCreateObjectTemplate('view', options).sql)
    db.exec(buildCreateObjectTemplate('trigger', options).sql)
  }
  // The inserts also fire both triggers, so their bodies run too.
  db.exec(`INSERT INTO NewTable ("Name") VALUES ('first'); INSERT INTO sales."order items" VALUES (1)`)
  expect(db.prepare('SELECT "Id", "Name" FROM "a ""b"""').get()).toEqual({ Id: 1, Name: 'first' })
  // The view's name was never given: "order items" became "order_items" behind "vw_".
  expect(db.prepare('SELECT id FROM sales.vw_order_items').pluck().get()).toBe(1)
  db.close()
})

it('says why a source cannot create an object', () => {
  // Maps support to undefined, so one comparison covers both outcomes.
  const reasonOf = (dialect: SqlDialect, kind: CreatableObjectKind, isReadOnly?: boolean) => {
    const support = supportsCreatableObjectKind(dialect, kind, isReadOnly)
    return support.supported ? undefined : support.reason
  }
  expect(reasonOf('tsql', 'procedure')).toBeUndefined()
  expect(reasonOf('sqlite', 'trigger')).toBeUndefined()
  expect(reasonOf('tsql', 'table', true)).toBe('This data source is read-only')
  expect(reasonOf('sqlite', 'function', true)).toBe('This data source is read-only')
  expect(reasonOf('duckdb', 'view')).toBe('This data source is read-only')
  expect(reasonOf('sqlite', 'procedure')).toBe('SQLite does not support stored procedures')
  expect(reasonOf('sqlite', 'function')).toBe('SQLite does not support SQL functions via DDL')
})

/*
 * Pins down the schema text that a model receives and the ranking that decides which tables are in
 * it. The builders `columnOf` and `tableOf` supply plain defaults, so each test spells out just
 * the properties it is about. Expected texts and scores are exact: a change of wording, weight or
 * limit has to be made here as well.
 */
import { expect, test } from 'vitest'
import type { SchemaContextOptions } from '@/shared/ai/schemaContext'
import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { buildSchemaContext } from './buildSchemaContext'
import { createRelevanceScorer, extractSqlReferencedTokens } from './tableRelevance'

/**
 * Not nullable by default, so a plain column is written with `NOT NULL`.
 */
const columnOf = (name: string, more: Partial<CatalogColumn> = {}): CatalogColumn => ({
  name,
  dataType: 'int',
  nullable: false,
  isPrimaryKey: false,
  isForeignKey: false,
  ordinalPosition: 1,
  ...more,
})

const tableOf = (name: string, more: Partial<CatalogTable> = {}): CatalogTable => ({
  schema: 'dbo',
  name,
  fullName: `dbo.${name}`,
  kind: 'table',
  columns: [],
  indexes: [],
  foreignKeys: [],
  ...more,
})

// The word "secret" stands in the DDL and in a default value, and 777 is the row estimate; the
// exact match proves that none of them gets through. The key on `NOTE` must find the column `Note`
// despite its case, and its empty schema must give `notes(id)` without a leading dot.
test('a table is told by its columns and keys, never by its defaults, size or own DDL', () => {
  const orders = tableOf('orders', {
    ddl: "CHECK (note <> 'secret')",
    rowCountEstimate: 777,
    columns: [
      columnOf('id', { isPrimaryKey: true }),
      columnOf('buyer', { foreignKeyTarget: { schema: 'sales', table: 'customers', column: 'id' } }),
      columnOf('Note', { nullable: true, defaultValue: "'secret'" }),
    ],
    foreignKeys: [
      { name: '', column: 'NOTE', referencedSchema: '', referencedTable: 'notes', referencedColumn: 'id' },
    ],
  })
  expect(buildSchemaContext(catalogWith({ tables: [orders] })).schemaDdl).toBe(`-- Database: a (Dialect: tsql)
-- Privacy: Schema metadata only. Zero row data or credentials included.

CREATE TABLE dbo.orders (
  id int PRIMARY KEY,
  buyer int NOT NULL REFERENCES sales.customers(id),
  Note int REFERENCES notes(id)
);`)
})

// The title "Q" is passed in but must not come back, because the SQL it belongs to is blank.
test('an empty catalog says so, and an error goes along without a query', () => {
  const context = buildSchemaContext(catalogWith({}), {
    currentSql: ' ',
    currentSqlTitle: 'Q',
    currentSqlError: ' Oops ',
  })
  expect(context.schemaDdl).toMatch(/\n\n-- No tables or views available in schema catalog\.$/)
  expect(context.includedQueryError).toBe('Oops')
  expect(context).not.toHaveProperty('includedQueryTitle')
})

// Each row gives the scorer one kind of hint, so a wrong total points to the rule that changed.
test.each<[SchemaContextOptions, number]>([
  [{ promptHint: 'count the id by order' }, 1],
  [{ selectedTables: ['Customers', 'dbo.Customers'] }, 101],
  [{ currentSql: 'SELECT * FROM dbo_Customers' }, 221],
  [{ promptHint: 'customer' }, 16],
  [{ currentSqlError: 'no such column: region' }, 13],
])('%j gives the customers %i points', (options, points) => {
  const customers = tableOf('Customers', {
    columns: ['id', 'Region', 'SubRegion'].map((name) => columnOf(name)),
  })
  expect(createRelevanceScorer(options)(customers)).toBe(points)
})

// The underscore may stand for the dot between schema and name, hence `order.items` beside
// `order_items`. The bracketed `x` yields no token.
test('a name counts in each spelling that Access may have given it', () => {
  expect(extractSqlReferencedTokens('dbo.order_items [x]')).toEqual(
    new Set(['dbo.order_items', 'dbo', 'order_items', 'order.items', 'items', 'dbo.order.items']),
  )
})

// The tables run from t999 down to t740. The selected t999 leads although its name sorts last, and
// the tied rest follow by name, t740 to t798, which makes 60. The other 200 keep catalog order:
// t998 to t879 are the 120 that get named, and t799 to t878 are the 80 that are counted.
test('sixty tables are written out, the likeliest first; the others are named, then counted', () => {
  const tables = Array.from({ length: 260 }, (_, at) => tableOf(`t${999 - at}`))
  const context = buildSchemaContext(catalogWith({ tables }), { selectedTables: ['t999'] })
  expect(context).toMatchObject({ tableCount: 60, totalTableCount: 260 })
  expect(context.schemaDdl.match(/(?<=TABLE dbo\.)\w+/g)?.slice(0, 2)).toEqual(['t999', 't740'])
  expect(context.schemaDdl).toMatch(/\(200 not expanded\): dbo\.t998, .*, dbo\.t879, … \(\+80 more\)$/)
})

test('the first table is kept whatever its size, and the walk ends at the first that does not fit', () => {
  // A name of 40,000 characters comes to about 10,000 tokens, more than the default budget of
  // 8000.
  const wide = { columns: [columnOf('x'.repeat(40_000))] }
  const countOf = (...tables: CatalogTable[]) => buildSchemaContext(catalogWith({ tables })).tableCount
  expect(countOf(tableOf('a', wide), tableOf('b'))).toBe(1)
  // `c` would fit, but isn't tried once `b` has ended the walk.
  expect(countOf(tableOf('a'), tableOf('b', wide), tableOf('c'))).toBe(1)
})

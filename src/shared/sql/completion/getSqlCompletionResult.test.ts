/*
 * Exercises completion from marked SQL to the offered items and to the text after one is accepted.
 * The bar in a statement is the cursor. Most cases go through shared helpers with a default
 * catalog that holds customers, orders, Order Lines and the view open_orders. The last tests call
 * getSqlCompletionResult directly where they set onlyBegun or leave the catalog out. Order matters
 * in many expectations, so a change in ranking shows up here.
 */
import { expect, it } from 'vitest'
import { acceptAt, catalogOf, completeAt } from '@/shared/sql/testing/testCompletion'
import { matchesPrefixSubsequence } from './completionSite'
import { getSqlCompletionResult } from './getSqlCompletionResult'
import { EXPR_KEYWORDS, FROM_JOIN_KEYWORDS, SQL_FUNCTIONS } from './vocabulary'

const labelsAt = (...ask: Parameters<typeof completeAt>) => completeAt(...ask).items.map((item) => item.label)

// Letters may have gaps between them but must keep their order: o, d, t occur so in OrderDate,
// while s, r, o don't in orders.
it.each([
  ['orders', 'ord', true],
  ['OrderDate', 'odt', true],
  ['orders', 'sro', false],
  ['orders', '', true],
])('%s matches %s: %s', (candidate, prefix, expected) => {
  expect(matchesPrefixSubsequence(candidate, prefix)).toBe(expected)
})

it('offers nothing in a comment or string', () => {
  const answer = completeAt("SELECT 1; SELECT 'o|")
  // The offset 19 counts from the start of the whole text, not from the second statement, and the
  // replace range is empty.
  expect(answer).toEqual({
    items: [],
    replaceStartOffset: 19,
    replaceEndOffset: 19,
    contextKind: 'comment_or_string',
  })
})

it('knows the columns of tables that stand behind the cursor, keys first', () => {
  const labels = labelsAt('SELECT | FROM orders o JOIN customers c ON o.customer_id = c.id')
  // Both tables have an id, so those two labels carry the alias, while names found in one table
  // stay bare. Aliases and the tables of the statement follow its columns.
  expect(labels.slice(0, 11)).toEqual([
    'c.id',
    'o.id',
    'customer_id',
    'name',
    'email',
    'total',
    'placed_at',
    'c',
    'o',
    'customers',
    'orders',
  ])
  // Columns of tables that the statement doesn't name come next, then the functions from place 16
  // on, and the keywords close the list.
  expect(labels.slice(11, 16)).toEqual(['order_id', 'id', 'Order', 'Quantity', 'total'])
  expect(labels.slice(16, 16 + SQL_FUNCTIONS.length)).toContain('COALESCE')
  expect(labels).toContain('Order Lines')
  expect(labels.at(-1)).toBe('WHERE')
})

// Behind a dot nothing but members of the qualifier is offered. A catalog table works without a
// FROM, as in customers. with nothing else. An alias hides the table of its name: the derived
// orders has no named column, so its list is empty rather than that of the catalog.
it.each([
  ['SELECT o.| FROM orders o', ['id', 'customer_id', 'total', 'placed_at']],
  ['SELECT o.cu| FROM orders o', ['customer_id']],
  ['SELECT dbo.orders.| FROM orders', ['id', 'customer_id', 'total', 'placed_at']],
  ['SELECT customers.|', ['id', 'name', 'email']],
  ['SELECT x.| FROM (SELECT 1 AS a) x', ['a']],
  ['WITH r AS (SELECT total FROM orders) SELECT r.|', ['total']],
  ['SELECT orders.| FROM (SELECT 1) orders', []],
  ['SELECT * FROM dbo.|', ['customers', 'orders', 'open_orders']],
  ['SELECT nobody.|', []],
  ['SELECT constructor.|', []],
])('%s', (marked, labels) => {
  expect(labelsAt(marked)).toEqual(labels)
})

it('offers tables where one is expected', () => {
  expect(labelsAt('WITH Recent AS (SELECT 1 AS a) SELECT * FROM |')).toEqual([
    'Recent',
    'customers',
    'Order Lines',
    'orders',
    'open_orders',
    'dbo',
    'sales',
    ...FROM_JOIN_KEYWORDS.toSorted(),
  ])
  // The typed dbo matches tables through their qualified names, so customers appears but Order
  // Lines, which is in sales, doesn't.
  expect(labelsAt('SELECT * FROM dbo|')).toEqual(['customers', 'orders', 'open_orders', 'dbo'])
  expect(labelsAt('SELECT * FROM |', catalogOf([]))).toHaveLength(FROM_JOIN_KEYWORDS.length)
})

it('an empty editor shows the catalog, within bounds', () => {
  // Forty tables of five columns make 200, more than either limit lets through.
  const wide = catalogOf(Array.from({ length: 40 }, (_, index) => `t${index}: a b c d e`))
  const countOf = (marked: string) =>
    completeAt(marked, wide).items.filter((item) => item.kind === 'column').length
  expect(countOf('|')).toBe(150)
  // The five columns of t0 are all shown, and the 195 others are cut to 60.
  expect(countOf('SELECT | FROM t0')).toBe(5 + 60)
  expect(labelsAt('|', wide)).toHaveLength(150 + SQL_FUNCTIONS.length + 40 + EXPR_KEYWORDS.length)
})

it('describes what it offers', () => {
  const itemAt = (marked: string, label: string) =>
    completeAt(marked).items.find((item) => item.label === label)
  // Nothing is typed at offset 7, so the replace range starts and ends there.
  expect(itemAt('SELECT | FROM orders o', 'customer_id')).toEqual({
    label: 'customer_id',
    insertText: 'customer_id',
    kind: 'column',
    detail: 'text · FK → customers.id · orders (o)',
    documentation: 'Column `customer_id` on `orders`\nType: `text` (NULL)\nForeign Key → `customers.id`',
    sortText: '01_0001_customer_id',
    filterText: 'customer_id',
    replaceStartOffset: 7,
    replaceEndOffset: 7,
  })
  // The filter text holds the bare and the qualified name, so typing either keeps the item in the
  // open list.
  expect(itemAt('SELECT * FROM |', 'open_orders')).toMatchObject({
    kind: 'view',
    detail: 'View · dbo (2 cols)',
    documentation: 'View `dbo.open_orders` (2 columns)\nColumns: id, total',
    filterText: 'open_orders dbo.open_orders',
  })
  expect(itemAt('SELECT | FROM (SELECT 1 AS a) x', 'x')?.detail).toBe('Alias → x (1 cols)')
})

// The opening bracket belongs to the replaced text. When a schema is needed it has to stand
// outside the brackets, so [ord] becomes sales.[Order Lines] with the old closing bracket gone
// too. A keyword drops the quote that was opened before it.
it.each([
  ['SELECT * FROM [ord|', 'orders', 'SELECT * FROM [orders]'],
  ['SELECT * FROM [ord|] o', 'Order Lines', 'SELECT * FROM sales.[Order Lines] o'],
  ['SELECT * FROM sales.ord|', 'Order Lines', 'SELECT * FROM sales.[Order Lines]'],
  ['SELECT l.| FROM [Order Lines] l', 'Order', 'SELECT l.[Order] FROM [Order Lines] l'],
  ['SELECT i| FROM orders a, customers b', 'b.id', 'SELECT b.id FROM orders a, customers b'],
  ['SELECT "gr|', 'GROUP BY', 'SELECT GROUP BY'],
])('accepting in %s', (marked, label, expected) => {
  expect(acceptAt(marked, label)).toBe(expected)
})

// Catalog names with capitals need quotes, because PostgreSQL folds unquoted names to lower case.
// An alias such as U or L that was written bare must stay bare, or it would no longer match its
// own definition.
it('PostgreSQL gets quotes around capitals, but not around those the statement introduced without', () => {
  const catalog = catalogOf(['public.Users: userId* name', 'public.logs: userId'])
  const accept = (marked: string, label: string) => acceptAt(marked, label, 'postgres', catalog)
  expect(accept('SELECT * FROM |', 'Users')).toBe('SELECT * FROM "Users"')
  expect(accept('SELECT | FROM "Users" U', 'userId')).toBe('SELECT "userId" FROM "Users" U')
  // Both tables have userId, so it is qualified, and each part gets its own quotes.
  expect(accept('SELECT | FROM "Users", logs L', 'Users.userId')).toBe(
    'SELECT "Users"."userId" FROM "Users", logs L',
  )
  expect(accept('SELECT | FROM "Users", logs L', 'L.userId')).toBe('SELECT L."userId" FROM "Users", logs L')
  expect(accept('SELECT x.| FROM (SELECT 1 AS Total) x', 'Total')).toBe(
    'SELECT x.Total FROM (SELECT 1 AS Total) x',
  )
  // Quoted where it is introduced, Total must be quoted where it is used; in the case before, it
  // was bare in both places.
  expect(accept('SELECT x.| FROM (SELECT 1 AS "Total") x', 'Total')).toBe(
    'SELECT x."Total" FROM (SELECT 1 AS "Total") x',
  )
  expect(accept('WITH Recent AS (SELECT 1) SELECT * FROM |', 'recent')).toBe(
    'WITH Recent AS (SELECT 1) SELECT * FROM recent',
  )
})

it('orders with the same name in two schemas are both offered', () => {
  const catalog = catalogOf(['a.orders: id*', 'b.orders: id*'])
  const tables = completeAt('SELECT * FROM ord|', catalog).items.filter((item) => item.kind === 'table')
  expect(tables.map((item) => item.detail)).toEqual(['Table · a (1 cols)', 'Table · b (1 cols)'])
  // The two id columns share table name and column name, so they collapse into one item although
  // both tables are offered.
  expect(completeAt('SELECT id|', catalog).items.filter((item) => item.kind === 'column')).toHaveLength(1)
})

it.each([
  ['postgres', 'SELECT * FROM sales.tax'],
  ['mysql', 'SELECT * FROM tax'],
  ['sqlite', 'SELECT * FROM tax'],
] as const)('a table carries its schema where %s would miss it', (dialect, expected) => {
  // The database name differs from the schema in letter case alone, which MySQL's comparison
  // ignores, so the bare name is enough there. PostgreSQL searches public and not sales.
  const catalog = { ...catalogOf(['sales.tax: id*']), databaseName: 'Sales' }
  expect(acceptAt('SELECT * FROM ta|', 'tax', dialect, catalog)).toBe(expected)
})

it('a table named without a schema is the one that the server finds', () => {
  // The other schema comes first on purpose: taking the first namesake would give code instead of
  // id.
  const catalog = catalogOf(['other.emp: code', 'public.emp: id'])
  expect(labelsAt('SELECT * FROM emp e WHERE e.|', catalog, 'postgres')).toEqual(['id'])
  expect(labelsAt('SELECT * FROM other.emp e WHERE e.|', catalog, 'postgres')).toEqual(['code'])
})

it('leaves out what only holds the typed letters, if asked', () => {
  const sql = 'SELECT * FROM customers c JOIN orders o ON id'
  // The letters of id occur in paid in order, so a loose match would offer it; onlyBegun demands
  // that the name start with them.
  const ask = { sql, cursorOffset: sql.length, catalog: catalogOf(['orders: id*', 'customers: id* paid']) }
  const { items } = getSqlCompletionResult({ ...ask, dialect: 'sqlite', onlyBegun: true })
  expect(items.map(({ label }) => label)).toEqual(['c.id', 'o.id'])
})

it('what MySQL takes for a comment names no table', () => {
  // Customers also has an id, so counting the commented table would make the bare id ambiguous.
  expect(acceptAt('SELECT | # FROM customers\nFROM orders', 'id', 'mysql')).toBe(
    'SELECT id # FROM customers\nFROM orders',
  )
})

it('answers without a catalog', () => {
  const sql = 'SELECT * FROM '
  const answer = getSqlCompletionResult({ sql, cursorOffset: sql.length, dialect: 'sqlite' })
  // With no names to offer, the keywords are all that remains.
  expect(answer.items).toHaveLength(FROM_JOIN_KEYWORDS.length)
})

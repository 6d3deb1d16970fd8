/*
 * Checks how catalog entries and saved queries are sorted into computed groups, along with the
 * helpers that find words, trigger headers and table chips. Small builders make the entries from
 * little more than a name, a grouper sorts them, and `outline` writes the buckets as lines, so
 * that one comparison covers labels, items and the order of both. Ids and colours don't show in
 * those lines and are checked apart.
 */
import { expect, test } from 'vitest'
import type { CatalogRoutine, CatalogTable } from '@/shared/data/schemaCatalog'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { groupFunctions } from './groupFunctions'
import { groupProcedures } from './groupProcedures'
import { groupSavedQueries } from './groupSavedItems'
import { groupTables } from './groupTables'
import { extractTriggerMeta, groupTriggers } from './groupTriggers'
import { groupViews } from './groupViews'
import { singularizeStem, tokenizeIdentifier } from './nameWords'
import { extractSqlTableChips } from './queryTables'
import type { SmartBucket } from './smartBucket'

const table = (fullName: string, refersTo: string[] = [], rowCountEstimate?: number): CatalogTable => {
  // Reversed, so that the name comes first and a missing schema falls back to the default: "hr.A"
  // gives A and hr, "E" gives E and an empty schema.
  const [name = '', schema = ''] = fullName.split('.').reverse()
  const foreignKeys = refersTo.map((referencedTable) => ({
    name: '',
    column: '',
    referencedSchema: 'main',
    referencedTable,
    referencedColumn: '',
  }))
  return { schema, name, fullName, kind: 'table', rowCountEstimate, columns: [], indexes: [], foreignKeys }
}
const tables = (names: string) => names.split(' ').map((name) => table(name))

/**
 * The kind is "function" even where the tests pass these as procedures or triggers.
 */
const routine = (name: string, definition?: string): CatalogRoutine => ({
  schema: 'dbo',
  name,
  fullName: `dbo.${name}`,
  kind: 'function',
  definition,
})
const routines = (names: string) => names.split(' ').map((name) => routine(name))

/**
 * An `updatedAt` left empty is no valid date; grouping by age puts such a query under "Older".
 */
const query = (name: string, sql: string, updatedAt = ''): SavedQuery => ({
  id: name,
  connectionId: 'a',
  name,
  kind: 'sql',
  preferredMode: 'sql',
  sql,
  createdAt: '',
  updatedAt,
})

const outline = (buckets: SmartBucket<{ name: string }>[]) =>
  buckets.map(({ label, items }) => `${label}: ${items.map(({ name }) => name).join(' ')}`)

test('names fall into words, and words into stems', () => {
  expect(tokenizeIdentifier('XMLParser_item2sku-orderItems #Größe')).toEqual(
    'xml parser item 2 sku order items #größe'.split(' '),
  )
  // The last four end in "s" without being plurals and must come through whole.
  const words = 'Categories addresses taxes batches orders status analysis canvas bus'
  expect(words.split(' ').map(singularizeStem).join(' ')).toBe(
    'category address tax batch order status analysis canvas bus',
  )
})

test('tables cluster by their first word, and a table alone joins the cluster it is linked to most', () => {
  // LineItems has two links into the Order cluster and one into Product, so it joins Order, behind
  // the cluster's own tables. Shipments links to LineItems but doesn't follow it there. Plain
  // objects inherit a property called `constructor`, yet here it must count as an ordinary name.
  const buckets = groupTables([
    table('LineItems', ['Products', 'Orders', 'OrderNotes']),
    table('Shipments', ['LineItems', 'Carriers']),
    table('Returns', ['Carriers']),
    table('Carriers', [], 500),
    ...tables('Orders OrderNotes Products tbl_ProductImage OrderStatus Blog Temperatures constructor'),
  ])
  expect(outline(buckets)).toEqual([
    'Order & Related: Orders OrderNotes LineItems',
    'Product & Related: Products tbl_ProductImage',
    'Lookup & Reference: Carriers OrderStatus',
    'Audit & Logs: Blog',
    'Staging & Temp: Temperatures',
    'Core / Other Tables: Shipments Returns constructor',
  ])
  // A run of characters other than letters and digits becomes a single hyphen in the id, so " & "
  // leaves just one.
  expect(buckets[1]).toMatchObject({ id: 'smart:tables:auto:product-related', colorToken: 'series2' })
})

test('two schemas of the user are grouped by schema; each has an id of its own', () => {
  // dbo and sys together don't make two schemas of the user, so the schema doesn't decide here.
  expect(outline(groupTables(tables('dbo.A sys.B')))).toEqual(['Core / Other Tables: A B'])
  // sales leads with two tables; the others have one each and follow by name, the empty schema as
  // "default".
  expect(outline(groupTables(tables('hr.A dbo.B sales.C sales.D E')))).toEqual([
    'sales: C D',
    'dbo: B',
    'default: E',
    'hr: A',
  ])
  // a_b and A-B both give the slug "a-b", so the later one gets ":2" at its end.
  const ids = groupTables(tables('склад.A 販売.B a_b.C A-B.D'), 'schema').map(({ id }) => id)
  expect(new Set(ids).size).toBe(4)
})

test('tables by size and by links', () => {
  // 1000 and 100,000 are the lowest counts of their groups; 0 and an unknown count share one.
  const sized = [undefined, 0, 999, 1000, 100_000].map((rows) => table(String(rows), [], rows))
  expect(outline(groupTables(sized, 'size'))).toEqual([
    'Large (100k+ rows): 100000',
    'Medium (1k–100k rows): 1000',
    'Small (< 1k rows): 999',
    'Empty / Unknown: undefined 0',
  ])
  // Hub reaches three through its own link to a table that isn't in the list and the two from A,
  // one of them in lower case.
  const linked = [table('Hub', ['Gone']), table('A', ['hub', 'Hub']), table('Tree', ['Tree']), table('Alone')]
  expect(outline(groupTables(linked, 'connectivity'))).toEqual([
    'Hub Tables (3+ FKs): Hub',
    'Connected (1–2 FKs): A Tree',
    'Standalone: Alone',
  ])
})

test('views by purpose, then by prefix', () => {
  const views = tables('vw_SalesByRegion ActiveCustomers v_Customer vw_Customers Misc')
  expect(outline(groupViews(views))).toEqual([
    'Reporting & Summary: vw_SalesByRegion',
    'Active & Lookup Views: ActiveCustomers',
    'Customer Views: v_Customer vw_Customers',
    'Other Views: Misc',
  ])
  // Only Customer is shared by two views; a prefix that stands alone makes no group.
  expect(groupViews(views, 'prefix').map(({ label }) => label)).toEqual(['Customer Views', 'Other Views'])
})

test('procedures by their first verb, or by what follows it', () => {
  // The verb may also stand last, as in sp_Orders_Delete. Nothing is left of "sp_" once its prefix
  // is gone, so it tests the fallback.
  const procedures = routines('usp_GetOrders sp_Orders_Delete usp_UpdateOrder usp_LogError sp_')
  expect(outline(groupProcedures(procedures))).toEqual([
    'Read & Retrieval: usp_GetOrders',
    'Write & Updates: usp_UpdateOrder',
    'Delete & Cleanup: sp_Orders_Delete',
    'Admin, Sync & Jobs: usp_LogError',
    'General Procedures: sp_',
  ])
  expect(outline(groupProcedures(procedures, 'prefix'))).toEqual([
    'Order: usp_GetOrders sp_Orders_Delete usp_UpdateOrder',
    'Other Procedures: usp_LogError sp_',
  ])
})

test('what a function declares to return counts before its name', () => {
  // PriceList declares an INT and so isn't table-valued, with "returns" in lower case too.
  // GetOrderRows has no definition, which leaves its name to decide.
  const functions = [
    routine('Foo', 'CREATE FUNCTION Foo() RETURNS @result TABLE (a int)'),
    routine('PriceList', 'returns INT'),
    ...routines('GetOrderRows fn_CancelFee fn_FormatPhone fn_Foo'),
  ]
  expect(outline(groupFunctions(functions))).toEqual([
    'Table-Valued: Foo GetOrderRows',
    'Scalar — Formatting & Parsing: fn_FormatPhone',
    'Scalar — Math & Dates: PriceList',
    'Scalar — Validation & Lookup: fn_CancelFee',
    'General Functions: fn_Foo',
  ])
})

// The "on x" in the comment must not pass for the table, nor the column list of UPDATE OF for part
// of the timing. The last two rows have an ON that belongs to an INSERT.
test.each([
  [
    '/* on x */ CREATE TRIGGER t ON [dbo].[Order Details] after  insert, update AS',
    'dbo.Order Details',
    'AFTER INSERT, UPDATE',
  ],
  ['CREATE TRIGGER t AFTER UPDATE OF price ON products BEGIN', 'products', 'AFTER UPDATE'],
  ['INSERT INTO a VALUES (1) ON DUPLICATE KEY UPDATE n = 1', undefined, undefined],
  ['INSERT INTO a VALUES (1) ON CONFLICT ON CONSTRAINT a_key DO NOTHING', undefined, undefined],
])('the trigger %s', (definition, targetTable, timing) => {
  // `toEqual` treats an undefined property like an absent one, so either form passes.
  expect(extractTriggerMeta(routine('t', definition), 'tsql')).toEqual({ targetTable, timing })
})

test('triggers go by purpose as long as none names its table', () => {
  const triggers = routines('trg_Orders_Updated trg_Update_Totals trg_PreventDelete')
  expect(outline(groupTriggers(triggers, 'mysql'))).toEqual([
    'Audit & History: trg_Orders_Updated',
    'Validation & Integrity: trg_PreventDelete',
    'Cascade & Sync: trg_Update_Totals',
  ])
  // One trigger that names its table is enough to group by table; the other three fall into the
  // rest.
  const [named, others] = groupTriggers([...triggers, routine('t', 'AFTER INSERT ON Orders')], 'sqlite')
  expect([named?.label, others?.label, others?.items.length]).toEqual(['Orders', 'Other Triggers', 3])
})

test('saved queries by intent, table and age', () => {
  // A negative number gives a time to come, which has to count as today.
  const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString()
  const queries = [
    query('Monthly Revenue', 'SELECT 1', daysAgo(-1)),
    query('orders_report', 'SELECT 2 -- JOIN', daysAgo(1)),
    query('Count', 'SELECT COUNT (*) FROM (SELECT 1 FROM Orders) x', daysAgo(29)),
    query('Wipe', 'DELETE FROM "Order Details"'),
  ]
  const by = (strategy: string) => outline(groupSavedQueries(queries, 'sqlite', strategy))
  // An unknown strategy falls back to the first one, here the intent.
  expect(by('unheard of')).toEqual([
    'Reporting & Analytics: Monthly Revenue Count',
    'Lookups & Exploration: orders_report',
    'Admin & Maintenance: Wipe',
  ])
  // The rest stays last although it holds the most queries.
  expect(by('table')).toEqual([
    'Order Details: Wipe',
    'Orders: Count',
    'Ad-Hoc / Unbound: Monthly Revenue orders_report',
  ])
  expect(by('recency')).toEqual([
    'Today: Monthly Revenue',
    'This Week: orders_report',
    'This Month: Count',
    'Older: Wipe',
  ])
})

test('the chips of a query are its first three tables, each once', () => {
  // The second Orders differs only in case and brackets, so the first spelling stands for both.
  // The temporary table and the commented JOIN don't count, which makes `d` the fourth and cuts it
  // off.
  const sql =
    'SELECT * FROM [dbo].[Orders] JOIN dbo.orders JOIN #tmp JOIN Größen /* JOIN x */ JOIN Selection JOIN d'
  expect(extractSqlTableChips(query('q', sql), 'tsql')).toEqual(['dbo.Orders', 'Größen', 'Selection'])
})

test('a query from a damaged file has the chips of its text', () => {
  // `JSON.parse` returns `any`, so this passes as a SavedQuery despite its unusable table entries;
  // the chips must then come from `sql`.
  const damaged = JSON.parse(
    '{ "sql": "SELECT * FROM Orders", "queryGraphIr": { "tables": [null, { "name": 5 }] } }',
  )
  expect(extractSqlTableChips(damaged, 'sqlite')).toEqual(['Orders'])
})

/*
 * Checks how canvas cards get their aliases, their suggested joins and the catalog's spelling.
 * Tables are written as short texts, and a card uses its table's name as id and alias, so an
 * expected join id or label can be read straight from the case.
 */
import { describe, expect, it } from 'vitest'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { makeTableAlias } from './addCanvasTable'
import { blankWizardIr } from './defaultWizardIr'
import { detectCanvasAutoJoins } from './detectCanvasAutoJoins'
import { hydrateWizardIrWithCatalog } from './hydrateWizardIrWithCatalog'
import type { QueryGraphTable } from './queryGraphIr'

// "Customers" tries "c", then "cu", and then numbers the first of them: "c2", not "cu2". "X" has
// no second letter to add, so it goes from "x" to "x2" and "x3". Only the first three words give
// initials, and a name without Latin letters or digits falls back to "t".
it.each([
  ['Customers', [], 'c'],
  ['Customers', ['C'], 'cu'],
  ['Categories', ['c'], 'ca'],
  ['Customers', ['c', 'cu'], 'c2'],
  ['X', ['x', 'x2'], 'x3'],
  ['OrderItems', [], 'oi'],
  ['OrderInvoices', ['oi'], 'oi2'],
  ['order_line_item_notes', [], 'oli'],
  ['№ — !', [], 't'],
])('%s beside %j is called %s', (name, taken, alias) => {
  expect(makeTableAlias(name, taken)).toBe(alias)
})

/** Columns that begin with "*" are the primary key. A type may follow: "day:DATE". */
const table = (fullName: string, columns: string, foreignKey?: [string, string, string]): CatalogTable => {
  // Reversed, so that a name without a dot still lands in name and leaves the schema empty.
  const [name = '', schema = ''] = fullName.split('.').reverse()
  return {
    schema,
    name,
    fullName,
    kind: 'table',
    columns: columns.split(' ').map((column, index) => ({
      name: column.replace(/\*|:.*/g, ''),
      dataType: column.split(':')[1] ?? 'int',
      nullable: true,
      isPrimaryKey: column.startsWith('*'),
      isForeignKey: false,
      ordinalPosition: index + 1,
    })),
    indexes: [],
    foreignKeys: foreignKey
      ? [
          {
            name: 'fk',
            column: foreignKey[0],
            referencedSchema: schema,
            referencedTable: foreignKey[1],
            referencedColumn: foreignKey[2],
          },
        ]
      : [],
  }
}

const card = (name: string, schema = ''): QueryGraphTable => ({
  id: name,
  schema,
  name,
  alias: name,
  position: { x: 0, y: 0 },
  selectedColumns: [],
})

describe('joins found on the canvas', () => {
  // Orders and Customers are paired twice, by the declared key and by the shared name CustomerID,
  // but must come out once. Returns has a key called Id, which Notes reaches through the singular:
  // "return" plus "id".
  const tables = [
    table('Orders', '*OrderID CustomerID', ['CustomerID', 'customers', 'CustomerID']),
    table('Customers', '*CustomerID Name'),
    table('Returns', '*Id order_id'),
    table('Notes', '*Id return_ID'),
  ]
  const catalog = catalogWith({ tables })
  const labels = (names: string[]) =>
    detectCanvasAutoJoins(
      catalog,
      names.map((name) => card(name)),
      [],
    ).map(({ label }) => label)

  it.each([
    [['Orders', 'Customers'], ['Customers.CustomerID → Orders.CustomerID']],
    [['Orders', 'Returns'], ['Orders.OrderID → Returns.order_id']],
    [['Returns', 'Notes'], ['Returns.Id → Notes.return_ID']],
    [['Customers', 'Returns'], []],
    [['Orders'], []],
    [['Orders', 'Unknown'], []],
  ])('%j: %j', (names, found) => {
    expect(labels(names)).toEqual(found)
  })

  // Members and Payments also share "id", which doesn't count. Members and Notes share both
  // MemberNo and Name, so neither is chosen. "#" and "%" have no letters and must not match each
  // other as empty keys. The last two names would both shrink to "2025" if only Latin letters were
  // kept.
  it('joins files by the one column that two of them share', () => {
    const files = [
      'Members MemberNo Name id',
      'Payments id memberno Paid',
      'Notes Name MemberNo',
      'Visits id Day',
      'Cities # 名称2025',
      'Prices % 金额2025',
    ]
    // The first word is the table's name, the rest are its columns.
    const tables = files.map((text) => table(text.split(' ')[0] ?? '', text.split(' ').slice(1).join(' ')))
    const cards = tables.map(({ name }) => card(name))
    const found = detectCanvasAutoJoins(catalogWith({ tables, dialect: 'duckdb' }), cards, [])
    expect(found.map(({ label }) => label)).toEqual([
      'Members.MemberNo → Payments.memberno',
      'Payments.memberno → Notes.MemberNo',
    ])
  })

  // A zero has different causes: the shared column is a day or an amount, the types differ (Kunde
  // is int on one side and VARCHAR on the other), or two columns are shared, as with Datum and
  // Region. A column without a type is int.
  it.each([
    ['Datum:DATE Umsatz', 'Datum:DATE Kosten', 0],
    ['Monat:VARCHAR Umsatz', 'Monat:VARCHAR Kosten', 0],
    ['Year Sales', 'Year Costs', 0],
    ['Laden Betrag:DOUBLE', 'Posten Betrag:DOUBLE', 0],
    ['Shop Revenue', 'Item Revenue', 0],
    ['Active:BOOLEAN Shop', 'Active:BOOLEAN Item', 0],
    ['Kunde Umsatz', 'Kunde:VARCHAR Ort', 0],
    ['Datum:DATE Region:VARCHAR Umsatz', 'Datum:DATE Region:VARCHAR Kosten', 0],
    ['Datum:DATE Kunde Umsatz', 'Kunde Ort:VARCHAR', 1],
    ['Region:VARCHAR Umsatz', 'region:VARCHAR Ziel', 1],
    ['email:VARCHAR Umsatz', 'E_Mail:VARCHAR Ort', 1],
  ])('joins files only by what can name things: "%s" and "%s" by %i', (one, other, count) => {
    const tables = [table('One', one), table('Other', other)]
    const found = detectCanvasAutoJoins(
      catalogWith({ tables, dialect: 'duckdb' }),
      [card('One'), card('Other')],
      [],
    )
    expect(found).toHaveLength(count)
  })

  it('leaves out a pair that the user has joined, in either direction', () => {
    const cards = [card('Orders'), card('Customers')]
    const [proposal] = detectCanvasAutoJoins(catalog, cards, [])
    expect(proposal?.join).toMatchObject({
      id: 'join-Customers-Orders-CustomerID-CustomerID',
      joinType: 'INNER',
    })
    // Runs the other way from the proposal, with other letter case and another join type. It must
    // still count as the same join.
    const drawn = {
      id: 'drawn',
      sourceTableId: 'Orders',
      sourceColumn: 'customerid',
      targetTableId: 'Customers',
      targetColumn: 'CUSTOMERID',
      joinType: 'LEFT' as const,
    }
    expect(detectCanvasAutoJoins(catalog, cards, [drawn])).toEqual([])
  })
})

it("gives a parsed graph the catalog's spelling and leaves its expressions alone", () => {
  const tables = [table('dbo.Customers', '*CustomerID CompanyName'), table('dbo.Orders', 'CustomerId')]
  // A card with SQL of its own is spelled after its derivedColumns, not after the catalog: "n"
  // becomes "N".
  const derived = {
    ...card('s'),
    subquerySql: 'SELECT 1 AS N',
    derivedColumns: ['N'],
    selectedColumns: ['n'],
  }
  const column = { id: 'c', expression: 'companyname', aggregate: 'NONE', show: true } as const
  // The column "gone" is not in the catalog and must survive as written. The card "orders" names
  // no schema and receives "dbo".
  const hydrated = hydrateWizardIrWithCatalog(
    {
      ...blankWizardIr('tsql'),
      tables: [
        { ...card('CUSTOMERS', 'DBO'), selectedColumns: ['companyname', 'gone'] },
        card('orders'),
        derived,
      ],
      joins: [
        {
          id: 'j',
          sourceTableId: 'CUSTOMERS',
          sourceColumn: 'customerid',
          targetTableId: 'orders',
          targetColumn: 'CUSTOMERID',
          joinType: 'INNER',
        },
      ],
      columns: [column],
    },
    catalogWith({ tables }),
  )
  // All three cards start at 0, 0 and come out side by side, 280 apart.
  expect(hydrated.tables).toMatchObject([
    {
      schema: 'dbo',
      name: 'Customers',
      selectedColumns: ['CompanyName', 'gone'],
      position: { x: 40, y: 20 },
    },
    { schema: 'dbo', name: 'Orders', position: { x: 320, y: 20 } },
    { schema: '', name: 's', selectedColumns: ['N'], position: { x: 600, y: 20 } },
  ])
  // Each end takes the spelling of its own table, so the two differ in their last letter.
  expect(hydrated.joins).toMatchObject([{ sourceColumn: 'CustomerID', targetColumn: 'CustomerId' }])
  expect(hydrated.columns).toEqual([column])
})

// A schema that was written is kept even when the catalog lacks that table: archive.orders must
// not turn into shop.orders. Without a schema, "orders" has one match and receives it, while
// "items" is in both shop and old and so stays without one.
it.each([
  ['archive.orders', 'archive.orders'],
  ['SHOP.ORDERS', 'shop.orders'],
  ['orders', 'shop.orders'],
  ['items', '.items'],
  ['old.ITEMS', 'old.items'],
])('the card of %s stays that table, as %s', (written, spelled) => {
  // The schema is undefined when there is no dot, and the card's default of an empty text then
  // applies.
  const [name = '', schema] = written.split('.').reverse()
  const tables = [table('shop.orders', 'id'), table('shop.items', 'id'), table('old.items', 'id')]
  const ir = { ...blankWizardIr('mysql'), tables: [card(name, schema)] }
  const [hydrated] = hydrateWizardIrWithCatalog(ir, catalogWith({ tables })).tables
  expect(`${hydrated?.schema}.${hydrated?.name}`).toBe(spelled)
})

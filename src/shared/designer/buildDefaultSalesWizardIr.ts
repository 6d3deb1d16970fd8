/*
 * Builds a ready-made query graph over three catalog tables and gives null when one can't be used.
 * The tables become cards in a row, two joins link them, and six grid rows group, total, count and
 * filter. Joins and rows take their ids and aliases from the cards, so the cards come first.
 */
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { formatCardColumn, rowOfColumn } from './addCanvasTable'
import { blankWizardIr } from './defaultWizardIr'
import { joinColumns } from './graphEdits'
import type { QueryGraphAggregate, QueryGraphIr, QueryGraphTable } from './queryGraphIr'

const card = (
  { schema, name }: CatalogTable,
  alias: string,
  x: number,
  selectedColumns: string[],
): QueryGraphTable => ({
  id: `tbl-${name.toLowerCase()}`,
  schema,
  name,
  alias,
  position: { x, y: 20 },
  selectedColumns,
})

/** The columns of each table that the canvas uses. */
const SALES_COLUMNS = {
  customers: ['CustomerID', 'CompanyName', 'Region'],
  orders: ['OrderID', 'CustomerID', 'OrderDate', 'Status'],
  orderitems: ['OrderID', 'Quantity', 'UnitPrice'],
}

/**
 * The canvas that greets the user of the sales sample: revenue and orders by customer, the highest first. Null for a
 * database that lacks any of it.
 */
export const buildDefaultSalesWizardIr = (catalog: SchemaCatalog): QueryGraphIr | null => {
  // The table name matches in any case, the columns only in this exact spelling. An orders table
  // without "Status" counts as not found.
  const find = (name: keyof typeof SALES_COLUMNS) =>
    catalog.tables.find(
      (table) =>
        table.name.toLowerCase() === name &&
        SALES_COLUMNS[name].every((wanted) => table.columns.some((column) => column.name === wanted)),
    )
  const customers = find('customers')
  const orders = find('orders')
  const orderItems = find('orderitems')
  if (!customers || !orders || !orderItems) return null
  // The keys equal the aliases, so a join or row can look up its card by alias. The x values are
  // 280 apart, as placeInRow spaces them.
  const cards = {
    c: card(customers, 'c', 24, ['CompanyName', 'Region']),
    o: card(orders, 'o', 304, ['OrderDate', 'Status']),
    oi: card(orderItems, 'oi', 584, ['Quantity', 'UnitPrice']),
  }
  type Alias = keyof typeof cards
  const join = (one: Alias, other: Alias, columnName: string) =>
    joinColumns(
      `join-${one}-${other}`,
      { tableId: cards[one].id, columnName },
      { tableId: cards[other].id, columnName },
    )
  const row = (number: number, alias: Alias, column: string, aggregate: QueryGraphAggregate) =>
    rowOfColumn(`col-${number}`, cards[alias], column, catalog, aggregate)
  // The price has no row of its own. It is joined to the quantity's expression, and the row's SUM
  // then wraps the product: SUM(Quantity * UnitPrice).
  const price = formatCardColumn('oi', 'UnitPrice', catalog.dialect)
  const quantity = row(3, 'oi', 'Quantity', 'SUM')
  return {
    ...blankWizardIr(catalog.dialect),
    tables: Object.values(cards),
    joins: [join('c', 'o', 'CustomerID'), join('o', 'oi', 'OrderID')],
    columns: [
      row(1, 'c', 'CompanyName', 'GROUP_BY'),
      row(2, 'c', 'Region', 'GROUP_BY'),
      {
        ...quantity,
        expression: `${quantity.expression} * ${price}`,
        alias: 'TotalRevenue',
        sort: 'DESC',
        sortOrder: 1,
      },
      { ...row(4, 'o', 'OrderID', 'COUNT_DISTINCT'), alias: 'OrderCount' },
      { ...row(5, 'o', 'Status', 'WHERE'), criteria: "= 'Fulfilled'", show: false },
      { ...row(6, 'o', 'OrderDate', 'WHERE'), criteria: ">= '2026-01-01'", show: false },
    ],
  }
}

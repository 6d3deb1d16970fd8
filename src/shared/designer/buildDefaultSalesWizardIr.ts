import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { formatCardColumn } from './addCanvasTable'
import { blankWizardIr } from './defaultWizardIr'
import type { QueryGraphIr, QueryGraphTable } from './queryGraphIr'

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
  const column = (alias: string, name: string) => formatCardColumn(alias, name, catalog.dialect)
  return {
    ...blankWizardIr(catalog.dialect),
    tables: [
      card(customers, 'c', 24, ['CompanyName', 'Region']),
      card(orders, 'o', 304, ['OrderDate', 'Status']),
      card(orderItems, 'oi', 584, ['Quantity', 'UnitPrice']),
    ],
    joins: [
      {
        id: 'join-c-o',
        sourceTableId: 'tbl-customers',
        sourceColumn: 'CustomerID',
        targetTableId: 'tbl-orders',
        targetColumn: 'CustomerID',
        joinType: 'INNER',
        cardinality: '1:∞',
      },
      {
        id: 'join-o-oi',
        sourceTableId: 'tbl-orders',
        sourceColumn: 'OrderID',
        targetTableId: 'tbl-orderitems',
        targetColumn: 'OrderID',
        joinType: 'INNER',
        cardinality: '1:∞',
      },
    ],
    columns: [
      {
        id: 'col-1',
        tableId: 'tbl-customers',
        tableAlias: 'c',
        expression: column('c', 'CompanyName'),
        aggregate: 'GROUP_BY',
        show: true,
      },
      {
        id: 'col-2',
        tableId: 'tbl-customers',
        tableAlias: 'c',
        expression: column('c', 'Region'),
        aggregate: 'GROUP_BY',
        show: true,
      },
      {
        id: 'col-3',
        tableId: 'tbl-orderitems',
        tableAlias: 'oi',
        expression: `${column('oi', 'Quantity')} * ${column('oi', 'UnitPrice')}`,
        alias: 'TotalRevenue',
        aggregate: 'SUM',
        sort: 'DESC',
        sortOrder: 1,
        show: true,
      },
      {
        id: 'col-4',
        tableId: 'tbl-orders',
        tableAlias: 'o',
        expression: column('o', 'OrderID'),
        alias: 'OrderCount',
        aggregate: 'COUNT_DISTINCT',
        show: true,
      },
      {
        id: 'col-5',
        tableId: 'tbl-orders',
        tableAlias: 'o',
        expression: column('o', 'Status'),
        aggregate: 'WHERE',
        criteria: "= 'Fulfilled'",
        show: false,
      },
      {
        id: 'col-6',
        tableId: 'tbl-orders',
        tableAlias: 'o',
        expression: column('o', 'OrderDate'),
        aggregate: 'WHERE',
        criteria: ">= '2026-01-01'",
        show: false,
      },
    ],
  }
}

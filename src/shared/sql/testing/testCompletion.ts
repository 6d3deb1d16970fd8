/*
 * Lets completion tests describe a catalog in short lines of text and mark the cursor inside the
 * SQL. The lines are parsed into tables and views, and a small shop catalog serves tests that
 * bring none. One helper returns the raw completion result, and the other builds on it to show the
 * text after an item is accepted.
 */
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import {
  getSqlCompletionResult,
  type SqlCompletionResult,
} from '@/shared/sql/completion/getSqlCompletionResult'

/** `dbo.orders: id* customer_id>customers.id total` has a primary and a foreign key. */
const readTable = (text: string, kind: CatalogTable['kind'] = 'table'): CatalogTable => {
  // Only a colon with a space ends the name, so a table name may contain spaces. A column name
  // can't, since spaces separate the columns.
  const [fullName = '', columns = ''] = text.split(': ')
  // Reversing puts the name first, so "orders" alone gets the schema "main".
  const [name = '', schema = 'main'] = fullName.split('.').reverse()
  return {
    schema,
    name,
    fullName,
    kind,
    columns: columns.split(' ').map((column, index) => {
      const [columnName = '', target] = column.split('>')
      // "customers.id" splits into table and column. The target is placed in the schema of the
      // table being read.
      const [table = '', targetColumn = ''] = target?.split('.') ?? []
      return {
        name: columnName.replace('*', ''),
        dataType: column.includes('*') ? 'int' : 'text',
        nullable: !column.includes('*'),
        isPrimaryKey: column.includes('*'),
        isForeignKey: target !== undefined,
        foreignKeyTarget: target ? { schema, table, column: targetColumn } : undefined,
        ordinalPosition: index + 1,
      }
    }),
    indexes: [],
    foreignKeys: [],
  }
}

export const catalogOf = (tables: string[], views: string[] = []): SchemaCatalog => {
  const objects = [...tables.map((text) => readTable(text)), ...views.map((text) => readTable(text, 'view'))]
  // The set lists a schema once, however many objects share it.
  return catalogWith({
    schemas: [...new Set(objects.map((object) => object.schema))],
    tables: objects.filter((object) => object.kind === 'table'),
    views: objects.filter((object) => object.kind === 'view'),
  })
}

const shop = catalogOf(
  [
    'dbo.orders: id* customer_id>customers.id total placed_at',
    'dbo.customers: id* name email',
    'sales.Order Lines: order_id>orders.id Quantity Order',
  ],
  ['dbo.open_orders: id total'],
)

/** Completes at the "|" in the text. */
export const completeAt = (
  marked: string,
  catalog: SchemaCatalog | undefined = shop,
  dialect: SqlDialect = 'tsql',
): SqlCompletionResult => {
  // The offset stays right after the mark is removed, as only text behind it moves: "sel|" gives
  // offset 3 in "sel".
  const cursorOffset = marked.indexOf('|')
  // The copy takes on the requested dialect, so catalog and request agree and the shared shop
  // stays unchanged.
  const known = catalog && { ...catalog, dialect }
  return getSqlCompletionResult({ sql: marked.replace('|', ''), cursorOffset, catalog: known, dialect })
}

/** The text after the item with the label is accepted. */
export const acceptAt = (
  marked: string,
  label: string,
  dialect?: SqlDialect,
  catalog?: SchemaCatalog,
): string | undefined => {
  // Arguments left out arrive as undefined, which brings in the defaults of the called helper.
  const item = completeAt(marked, catalog, dialect).items.find((each) => each.label === label)
  const sql = marked.replace('|', '')
  // The inserted text replaces the item's own range, which need not end at the cursor. Without a
  // matching label the result is undefined.
  return item && sql.slice(0, item.replaceStartOffset) + item.insertText + sql.slice(item.replaceEndOffset)
}

import { insertRows } from '@/backend/samples/kit/rows'
import { loadDatabaseSync, type SqliteDatabase } from '@/providers/sqlite/engine'
import { quoteIdent } from '@/shared/sql/quoting'
import { PLANNED_SELL_THROUGH } from './forecastWorkbook'
import { makeCustomers } from './makeCustomers'
import { makeOrders } from './makeOrders'
import { makeProducts } from './makeProducts'
import { SCHEMA } from './salesSchema'

export const SAMPLE_DB_SCHEMA_VERSION = 2

/**
 * Builds the whole database in the file, which may hold an earlier one and tables of the user's own. Those
 * stay, and after a failure everything is as it was.
 */
export const createSalesSqlite = (path: string): void => {
  const DatabaseSync = loadDatabaseSync()
  const database = new DatabaseSync(path)
  try {
    database.pragma('journal_mode = WAL')
    // A table couldn't be dropped if one of the user's refers to it. A transaction can't change this setting.
    database.pragma('foreign_keys = OFF')
    database.transaction(seedSalesDatabase).immediate(database)
  } finally {
    database.close()
  }
}

/** In stock is what the last fourth quarter would have sold of it. */
export const seedSalesDatabase = (database: SqliteDatabase): void => {
  dropSchema(database)
  database.exec(SCHEMA)
  const customers = makeCustomers()
  const products = makeProducts()
  const { orders, items } = makeOrders(customers, products)
  insertRows(database, { Customers: customers, Products: products, Orders: orders, OrderItems: items })
  database.exec(`UPDATE Products SET InStock = (
    SELECT ROUND(SUM(Quantity) / ${PLANNED_SELL_THROUGH}) FROM OrderItems INNER JOIN Orders USING (OrderID)
    WHERE ProductID = Products.ProductID AND OrderDate BETWEEN '2025-10-01' AND '2025-12-31'
  )`)
  database.pragma(`user_version = ${SAMPLE_DB_SCHEMA_VERSION}`)
}

/** Drops everything with one of the names, even if the user has replaced a table by a view. */
const dropSchema = (database: SqliteDatabase): void => {
  const names = [...SCHEMA.matchAll(/^CREATE \w+ (\w+)/gm)].map(([, name = '']) => name.toLowerCase())
  const objects = database
    .prepare<[], { type: string; name: string }>('SELECT type, name FROM sqlite_schema')
    .all()
  for (const { type, name } of objects) {
    // Dropping a table also drops its indexes and triggers.
    if (names.includes(name.toLowerCase()))
      database.exec(`DROP ${type} IF EXISTS ${quoteIdent(name, 'sqlite')}`)
  }
}

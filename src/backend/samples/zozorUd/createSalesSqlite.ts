import { insertRows } from '@/backend/samples/kit/rows'
import { loadDatabaseSync, type SqliteDatabase } from '@/providers/sqlite/engine'
import { quoteIdent } from '@/shared/sql/quoting'
import { makeCustomers } from './makeCustomers'
import { makeOrders } from './makeOrders'
import { makeProducts } from './makeProducts'
import { SALES_SCHEMA } from './salesSchema'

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
    // A table to which one of the user's refers could not be dropped. No transaction can change this.
    database.pragma('foreign_keys = OFF')
    database.transaction(rebuild).immediate(database)
  } finally {
    database.close()
  }
}

const rebuild = (database: SqliteDatabase): void => {
  dropSchema(database)
  for (const { type, name, definition } of SALES_SCHEMA) database.exec(`CREATE ${type} ${name} ${definition}`)
  const customers = makeCustomers()
  const products = makeProducts()
  const { orders, items } = makeOrders(customers, products)
  insertRows(database, { Customers: customers, Products: products, Orders: orders, OrderItems: items })
  database.pragma(`user_version = ${SAMPLE_DB_SCHEMA_VERSION}`)
}

/** Whatever has one of the names goes, also where the user has put a view in the place of a table. */
const dropSchema = (database: SqliteDatabase): void => {
  const names = SALES_SCHEMA.map(({ name }) => name.toLowerCase())
  const objects = database
    .prepare<[], { type: string; name: string }>('SELECT type, name FROM sqlite_schema')
    .all()
  for (const { type, name } of objects) {
    // A table takes its indexes and triggers along.
    if (names.includes(name.toLowerCase()))
      database.exec(`DROP ${type} IF EXISTS ${quoteIdent(name, 'sqlite')}`)
  }
}

/*
 * Builds a small sales catalog for tests, in SQLite's dialect unless another is given. Each table
 * is written as a name and a line of column names, and everything else about it is filled in
 * alike.
 */
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { catalogWith } from '@/shared/data/testing/testCatalog'

/**
 * Names are split at single spaces, and the first becomes the primary key: in Orders that is
 * OrderID, at position 1. CustomerID there isn't marked as a foreign key.
 */
const table = (name: string, columns: string): CatalogTable => ({
  schema: 'main',
  name,
  fullName: name,
  kind: 'table',
  columns: columns.split(' ').map((column, index) => ({
    name: column,
    dataType: 'int',
    nullable: true,
    isPrimaryKey: index === 0,
    isForeignKey: false,
    ordinalPosition: index + 1,
  })),
  indexes: [],
  foreignKeys: [],
})

/** The tables of the sales sample that its ready-made canvas needs. */
export const salesCatalog = (dialect: SqlDialect = 'sqlite'): SchemaCatalog =>
  catalogWith({
    dialect,
    tables: [
      table('Customers', 'CustomerID CompanyName Region'),
      table('Orders', 'OrderID CustomerID OrderDate Status'),
      table('OrderItems', 'OrderItemID OrderID Quantity UnitPrice'),
    ],
  })

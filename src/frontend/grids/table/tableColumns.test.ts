/*
 * Checks which source gives a column its type when page and catalog differ.
 */
import { expect, test } from 'vitest'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { tableColumns } from './tableColumns'

test('a loaded column has the type that the catalog knows', () => {
  const column = { nullable: true, isPrimaryKey: false, isForeignKey: false, ordinalPosition: 1 }
  const table: CatalogTable = {
    schema: 'shop',
    name: 'goods',
    fullName: 'shop.goods',
    kind: 'table',
    columns: [{ ...column, name: 'price', dataType: 'decimal(8,2)' }],
    indexes: [],
    foreignKeys: [],
  }
  // The catalog has no 'added later', so that column keeps the loaded 'decimal', while 'price'
  // takes 'decimal(8,2)' from the catalog.
  const loaded = ['price', 'added later'].map((name) => ({ name, dataType: 'decimal', nullable: true }))
  expect(tableColumns(loaded, table).map(({ dataType }) => dataType)).toEqual(['decimal(8,2)', 'decimal'])
})

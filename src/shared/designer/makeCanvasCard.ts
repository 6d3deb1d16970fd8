/*
 * Turns a catalog table into a canvas card and its grid rows. The alias is chosen first, because
 * each row repeats it, and both parts are built from the same short list of columns, so they
 * agree.
 */
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { makeTableAlias } from './makeTableAlias'
import type { QueryGraphColumn, QueryGraphTable } from './queryGraphIr'

const FIRST_COLUMNS = 4

/** A new card with the table's first columns, and a grid row for each of them. */
export const makeCanvasCard = (
  { schema, name, columns }: CatalogTable,
  id: string,
  position: QueryGraphTable['position'],
  others: QueryGraphTable[],
): { card: QueryGraphTable; columns: QueryGraphColumn[] } => {
  const alias = makeTableAlias(
    name,
    others.map((other) => other.alias),
  )
  // A table with fewer columns gives them all; one with none gives a card without rows.
  const selectedColumns = columns.slice(0, FIRST_COLUMNS).map((column) => column.name)
  // With id "t1" and no other cards, Orders gets the alias "o", and its first column OrderID the
  // row "col-t1-0" with the expression "o.OrderID".
  return {
    card: { id, schema, name, alias, position, selectedColumns },
    columns: selectedColumns.map((column, index) => ({
      id: `col-${id}-${index}`,
      tableId: id,
      tableAlias: alias,
      expression: `${alias}.${column}`,
      aggregate: 'NONE',
      show: true,
    })),
  }
}

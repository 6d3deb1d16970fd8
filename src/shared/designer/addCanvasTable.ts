import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { makeTableAlias } from './makeTableAlias'
import type { QueryGraphColumn, QueryGraphIr, QueryGraphTable } from './queryGraphIr'

const FIRST_COLUMNS = 4

/** Puts a card with the table's first columns on the canvas, and a grid row for each of them below it. */
export const addCanvasTable = (
  ir: QueryGraphIr,
  { schema, name, columns }: CatalogTable,
  idSuffix: string,
  position: QueryGraphTable['position'],
): QueryGraphIr => {
  const id = `tbl-${name.toLowerCase()}-${idSuffix}`
  const alias = makeTableAlias(
    name,
    ir.tables.map((other) => other.alias),
  )
  const selectedColumns = columns.slice(0, FIRST_COLUMNS).map((column) => column.name)
  const rows = selectedColumns.map(
    (column, index): QueryGraphColumn => ({
      id: `col-${id}-${index}`,
      tableId: id,
      tableAlias: alias,
      expression: `${alias}.${column}`,
      aggregate: 'NONE',
      show: true,
    }),
  )
  return {
    ...ir,
    tables: [...ir.tables, { id, schema, name, alias, position, selectedColumns }],
    columns: [...ir.columns, ...rows],
    visualSync: 'active',
  }
}

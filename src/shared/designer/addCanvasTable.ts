import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatSqlIdentifier } from '@/shared/sql/identifiers'
import { sameName } from '@/shared/sql/sameName'
import type { QueryGraphAggregate, QueryGraphColumn, QueryGraphIr, QueryGraphTable } from './queryGraphIr'

const splitName = (tableName: string): string[] =>
  tableName
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .split(/[^A-Za-z0-9]+/)
    .filter(Boolean)

/** A short name for a new card: the initials of "OrderItems", the first letters of "Customers", else numbered. */
export const makeTableAlias = (tableName: string, taken: string[]): string => {
  const parts = splitName(tableName)
  const [only = ''] = parts.length === 1 ? parts : []
  const initials = parts.slice(0, 3).map((part) => part.charAt(0).toLowerCase())
  const base = initials.join('') || 't'
  const isTaken = (alias: string) => taken.some((other) => sameName(other, alias))
  const candidates = only.length > 1 ? [base, only.slice(0, 2).toLowerCase()] : [base]
  const free = candidates.find((alias) => !isTaken(alias))
  if (free) return free
  let number = 2
  while (isTaken(base + number)) number += 1
  return base + number
}

/** A card's column as a grid row names it. Rows go into the SQL unchanged, so `Price-Tax` is quoted here. */
export const formatCardColumn = (alias: string, column: string, dialect: SqlDialect): string =>
  `${formatSqlIdentifier(alias, dialect)}.${formatSqlIdentifier(column, dialect)}`

/** The grid row that shows a card's column. */
export const rowOfColumn = (
  id: string,
  table: Pick<QueryGraphTable, 'id' | 'alias'>,
  column: string,
  { dialect }: Pick<QueryGraphIr, 'dialect'>,
  aggregate: QueryGraphAggregate,
): QueryGraphColumn => ({
  id,
  tableId: table.id,
  tableAlias: table.alias,
  expression: formatCardColumn(table.alias, column, dialect),
  aggregate,
  show: true,
})

/** Rows that only filter don't count as grouping. */
export const isGroupByEnabled = ({ columns }: QueryGraphIr): boolean =>
  columns.some(({ aggregate }) => aggregate !== 'NONE' && aggregate !== 'WHERE')

/** The greatest size of a card, before its columns scroll, with a gap. */
const CARD_ROOM = { width: 240, height: 360 }

/** Cards stand side by side. */
export const placeInRow = (index: number): QueryGraphTable['position'] => ({ x: 24 + 280 * index, y: 20 })

export const isCovered = (place: QueryGraphTable['position'], tables: QueryGraphTable[]): boolean =>
  tables.some(
    ({ position: { x, y } }) =>
      Math.abs(x - place.x) < CARD_ROOM.width && Math.abs(y - place.y) < CARD_ROOM.height,
  )

/** The first place in the top row that no card covers. */
export const findFreePlace = (tables: QueryGraphTable[]): QueryGraphTable['position'] => {
  let index = 0
  while (isCovered(placeInRow(index), tables)) index += 1
  return placeInRow(index)
}

const FIRST_COLUMNS = 4

/**
 * Puts a card on the canvas, ticks the table's first columns and adds a grid row for each. In a grouped query
 * none is ticked, because each would become a key and split the totals.
 */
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
  const selectedColumns = isGroupByEnabled(ir)
    ? []
    : columns.slice(0, FIRST_COLUMNS).map((column) => column.name)
  const table = { id, schema, name, alias, position, selectedColumns }
  const rows = selectedColumns.map((column, index) =>
    rowOfColumn(`col-${id}-${index}`, table, column, ir, 'NONE'),
  )
  return {
    ...ir,
    tables: [...ir.tables, table],
    columns: [...ir.columns, ...rows],
    visualSync: 'active',
  }
}

import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { groupBy } from '@/shared/groupBy'
import { once } from '@/shared/once'
import { sameName } from '@/shared/sql/sameName'
import { formatTableDetail, formatTableDoc } from './describe'

export interface IndexedTable {
  table: CatalogTable
  lowerName: string
  /** For each column, the place of its lower-case name in the index's `columnNames`. */
  columnNameIds: number[]
  detail: string
  documentation: string
}

/** A catalog's tables and views, prepared once for every key that is pressed later. */
export interface CatalogIndex {
  /** The tables, then the views. */
  inCatalogOrder: IndexedTable[]
  /** The same by name, which spares the sorting of a long list. */
  inNameOrder: IndexedTable[]
  /** By lower-case name, in catalog order. */
  byName: Map<string, CatalogTable[]>
  /** Each lower-case column name of the catalog once. */
  columnNames: string[]
}

/** The order of the list: `_` before digits, digits before letters. */
export const compareTexts = (one: string, other: string): number => getCollator().compare(one, other)

const getCollator = once(() => new Intl.Collator())

const buildIndex = (catalog: SchemaCatalog): CatalogIndex => {
  const nameIds = new Map<string, number>()
  const idOf = (columnName: string): number => {
    const name = columnName.toLowerCase()
    const id = nameIds.get(name) ?? nameIds.size
    nameIds.set(name, id)
    return id
  }
  const tables = [...catalog.tables, ...catalog.views]
  const inCatalogOrder = tables.map((table) => ({
    table,
    lowerName: table.name.toLowerCase(),
    columnNameIds: table.columns.map((column) => idOf(column.name)),
    detail: formatTableDetail(table),
    documentation: formatTableDoc(table),
  }))
  return {
    inCatalogOrder,
    inNameOrder: inCatalogOrder.toSorted((one, other) => compareTexts(one.lowerName, other.lowerName)),
    byName: groupBy(tables, (table) => table.name.toLowerCase()),
    columnNames: [...nameIds.keys()],
  }
}

const indexes = new WeakMap<SchemaCatalog, CatalogIndex>()
const emptyIndex: CatalogIndex = { inCatalogOrder: [], inNameOrder: [], byName: new Map(), columnNames: [] }

/** A catalog never changes: a refresh brings a new one. */
export const indexOfCatalog = (catalog: SchemaCatalog | undefined): CatalogIndex => {
  if (!catalog) return emptyIndex
  const index = indexes.get(catalog) ?? buildIndex(catalog)
  indexes.set(catalog, index)
  return index
}

/** Whether something in the catalog goes by the name, in any letter case. */
export const isCatalogName = (catalog: SchemaCatalog | undefined, name: string): boolean => {
  const { byName, columnNames } = indexOfCatalog(catalog)
  const lowerName = name.toLowerCase()
  if (byName.has(lowerName) || columnNames.includes(lowerName)) return true
  const { procedures = [], functions = [], schemas = [] } = catalog ?? {}
  const others = [...procedures, ...functions].map((routine) => routine.name)
  return [...others, ...schemas].some((other) => sameName(other, name))
}

/** Whether the server searches this schema for a table that is named without one. */
export const isSearchedSchema = (schema: string, { dialect, databaseName }: SchemaCatalog): boolean => {
  if (dialect === 'tsql') return sameName(schema, 'dbo')
  if (dialect === 'postgres') return schema === 'public'
  // An Oracle catalog holds the login's own schema alone.
  return dialect !== 'mysql' || sameName(databaseName, schema)
}

/** The table or view a statement means: in the schema it gives or the server searches, else in any. */
export const lookupCatalogTable = (
  catalog: SchemaCatalog | undefined,
  tableName: string,
  schemaName?: string,
): CatalogTable | undefined => {
  if (!catalog) return undefined
  const namesakes = indexOfCatalog(catalog).byName.get(tableName.toLowerCase()) ?? []
  const isMeant = ({ schema }: CatalogTable) =>
    schemaName === undefined ? isSearchedSchema(schema, catalog) : sameName(schema, schemaName)
  return namesakes.find(isMeant) ?? namesakes[0]
}

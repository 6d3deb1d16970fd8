import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { sameName } from '@/shared/sql/sameName'
import type { QueryGraphTable } from './queryGraphIr'

/** As much of the catalog as the parser needs to tell a column from an output's name. */
export interface KnownTable {
  schema: string
  name: string
  columns: string[]
}

export const listTablesNamedIn = (sql: string, catalog: SchemaCatalog | null): KnownTable[] => {
  const text = sql.toLowerCase()
  return [...(catalog?.tables ?? []), ...(catalog?.views ?? [])]
    .filter(({ name }) => text.includes(name.toLowerCase()))
    .map(({ schema, name, columns }) => ({ schema, name, columns: columns.map(({ name }) => name) }))
}

/** True too where the card's columns aren't known. */
export const mayHaveColumn = (card: QueryGraphTable, column: string, known: KnownTable[]): boolean => {
  const isNamed = (name: string) => sameName(name, column)
  const tables = known.filter(
    ({ schema, name }) => sameName(name, card.name) && (!card.schema || sameName(schema, card.schema)),
  )
  return tables.length === 0 || tables.some(({ columns }) => columns.length === 0 || columns.some(isNamed))
}

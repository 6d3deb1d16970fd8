import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { sameName } from '@/shared/sql/sameName'
import type { QueryGraphTable } from './queryGraphIr'

/** As much of the catalog as the parser needs to keep a statement's meaning. */
export interface KnownTable {
  schema: string
  name: string
  columns: string[]
  /** SQLite compares two columns by the collation of the left one, so there `a = b` and `b = a` may differ. */
  mayHaveCollation?: boolean
}

export const listTablesNamedIn = (sql: string, catalog: SchemaCatalog | null): KnownTable[] => {
  const text = sql.toLowerCase()
  const all = [...(catalog?.tables ?? []), ...(catalog?.views ?? [])]
  const collating = all.filter(({ ddl = '' }) => /\bCOLLATE\b/i.test(ddl))
  return all
    .filter(({ name }) => text.includes(name.toLowerCase()))
    .map((table) => ({
      schema: table.schema,
      name: table.name,
      columns: table.columns.map(({ name }) => name),
      // A view hands on the collations of the tables it reads.
      mayHaveCollation: table.kind === 'view' ? collating.length > 0 : collating.includes(table),
    }))
}

const listTablesOf = (card: QueryGraphTable, known: KnownTable[]): KnownTable[] =>
  known.filter(
    ({ schema, name }) => sameName(name, card.name) && (!card.schema || sameName(schema, card.schema)),
  )

/** All that the card's table yields; nothing if that isn't certain. */
export const listCardColumns = (card: QueryGraphTable, known: KnownTable[]): string[] => {
  const [table, rival] = listTablesOf(card, known)
  return rival ? [] : (table?.columns ?? [])
}

/** Returns true also when the card's columns aren't known. */
export const mayHaveColumn = (card: QueryGraphTable, column: string, known: KnownTable[]): boolean => {
  const isNamed = (name: string) => sameName(name, column)
  const tables = listTablesOf(card, known)
  return tables.length === 0 || tables.some(({ columns }) => columns.length === 0 || columns.some(isNamed))
}

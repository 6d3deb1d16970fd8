import { parseSqlToIr } from '@/backend/designer/parseSqlToIr'
import { placeInRow } from '@/shared/designer/addCanvasTable'
import { emitSqlFromIr } from '@/shared/designer/emit/emitSqlFromIr'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import { keysOf } from '@/shared/keysOf'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { itemIdsOf } from './itemIds'

/** A query that comes with a sample; the connection is the sample's. */
export type FactoryQuery = Omit<SavedQuery, 'connectionId' | 'createdAt' | 'updatedAt'>

interface QueryOptions extends Pick<QueryGraphIr, 'extraWhereClauses'> {
  name: string
  /** Absent: as the canvas writes it. */
  sql?: string
  /** The SELECT that the canvas shows, or true for `sql`. A query with a canvas opens there. */
  canvas?: string | true
}

/** Cards side by side that tick the columns that the rows show. The samples' names need no quotes. */
const makeWizardIr = (select: string): QueryGraphIr => {
  const graph = parseSqlToIr(select, 'sqlite')
  const columns = graph.columns.map((row) => ({ ...row, expression: row.expression.replaceAll('"', '') }))
  const tickedIn = (tableId: string) =>
    columns.filter((row) => row.show && row.tableId === tableId).map(({ expression }) => expression)
  const tables = graph.tables.map((table, index) => ({
    ...table,
    schema: 'main',
    position: placeInRow(index),
    selectedColumns: [...new Set(tickedIn(table.id))],
  }))
  return { ...graph, tables, columns }
}

const makeSavedQuery = (id: string, { name, sql = '', canvas, ...filter }: QueryOptions): FactoryQuery => {
  const written = sql.trim()
  if (!canvas) return { id, name, kind: 'sql', preferredMode: 'sql', sql: written }
  const queryGraphIr = { ...makeWizardIr(canvas === true ? written : canvas), ...filter }
  const drawn = written || emitSqlFromIr(queryGraphIr)
  return { id, name, kind: 'wizard', preferredMode: 'wizard', sql: drawn, queryGraphIr }
}

/** Each under the name that its id ends with. */
export const queriesOf = <Name extends string>(slug: string, queries: Record<Name, QueryOptions>) => {
  const { query: idOf } = itemIdsOf(slug)
  const made = keysOf(queries).map((name) => [name, makeSavedQuery(idOf(name), queries[name])] as const)
  return Object.fromEntries(made) as Record<Name, FactoryQuery>
}

import { placeInRow } from '@/shared/designer/addCanvasTable'
import { emitSqlFromIr } from '@/shared/designer/emit/emitSqlFromIr'
import type {
  QueryGraphColumn,
  QueryGraphIr,
  QueryGraphJoin,
  QueryGraphTable,
} from '@/shared/designer/queryGraphIr'
import type { SavedQuery } from '@/shared/queries/savedQuery'

/** A query that comes with a sample; the connection is the sample's. */
export type FactoryQuery = Omit<SavedQuery, 'connectionId' | 'createdAt' | 'updatedAt'>

/** "l.LoanID": a table's alias and one of its columns. */
type Qualified = `${string}.${string}`

interface TableOptions extends Pick<QueryGraphTable, 'name' | 'alias'> {
  /** Absent: "t-" and the alias. */
  id?: string
}

interface JoinOptions extends Partial<Pick<QueryGraphJoin, 'joinType' | 'extraOnConditions'>> {
  source: Qualified
  target: Qualified
}

type ColumnOptions = Partial<
  Pick<QueryGraphColumn, 'alias' | 'aggregate' | 'sort' | 'sortOrder' | 'criteria' | 'show'>
> &
  ({ field: Qualified } | { expression: string })

interface GraphOptions
  extends Pick<QueryGraphIr, 'distinct' | 'limit' | 'extraWhereClauses' | 'havingClauses'> {
  tables: TableOptions[]
  joins?: JoinOptions[]
  columns: (Qualified | ColumnOptions)[]
}

const cardIdOf = (alias: string, tables: TableOptions[]) =>
  tables.find((table) => table.alias === alias)?.id ?? `t-${alias}`

const locate = (field: Qualified, tables: TableOptions[]) => {
  const [tableAlias = '', expression = ''] = field.split('.')
  return { tableId: cardIdOf(tableAlias, tables), tableAlias, expression }
}

const makeColumn = (
  options: Qualified | ColumnOptions,
  index: number,
  tables: TableOptions[],
): QueryGraphColumn => {
  const plain = { id: `col-${index + 1}`, aggregate: 'NONE', show: true } as const
  if (typeof options === 'string') return { ...plain, ...locate(options, tables) }
  if ('expression' in options) return { ...plain, ...options }
  const { field, ...rest } = options
  return { ...plain, ...locate(field, tables), ...rest }
}

const makeJoin = (
  { source, target, joinType = 'INNER', ...rest }: JoinOptions,
  index: number,
  tables: TableOptions[],
): QueryGraphJoin => ({
  id: `join-${index + 1}`,
  sourceTableId: locate(source, tables).tableId,
  sourceColumn: locate(source, tables).expression,
  targetTableId: locate(target, tables).tableId,
  targetColumn: locate(target, tables).expression,
  joinType,
  cardinality: '1:∞',
  ...rest,
})

/** A canvas whose cards tick the columns that its rows show. */
export const makeWizardIr = ({ tables, joins = [], columns, ...rest }: GraphOptions): QueryGraphIr => {
  const rows = columns.map((column, index) => makeColumn(column, index, tables))
  const tickedIn = (alias: string) =>
    rows.filter((row) => row.show && row.tableAlias === alias).map((row) => row.expression)
  return {
    dialect: 'sqlite',
    tables: tables.map(({ name, alias }, index) => ({
      id: cardIdOf(alias, tables),
      schema: 'main',
      name,
      alias,
      position: placeInRow(index),
      selectedColumns: [...new Set(tickedIn(alias))],
    })),
    joins: joins.map((join, index) => makeJoin(join, index, tables)),
    columns: rows,
    ...rest,
    visualSync: 'active',
  }
}

type QueryOptions = Pick<SavedQuery, 'id' | 'name'> &
  ({ sql: string; queryGraphIr?: undefined } | { sql?: string; queryGraphIr: QueryGraphIr })

/** A query with a canvas opens there. Without its own SQL, it takes the canvas's. */
export const makeSavedQuery = ({ id, name, sql, queryGraphIr }: QueryOptions): FactoryQuery =>
  queryGraphIr
    ? {
        id,
        name,
        kind: 'wizard',
        preferredMode: 'wizard',
        sql: sql?.trim() ?? emitSqlFromIr(queryGraphIr),
        queryGraphIr,
      }
    : { id, name, kind: 'sql', preferredMode: 'sql', sql: sql.trim() }

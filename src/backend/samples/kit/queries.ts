import { CARD_ROOM } from '@/shared/designer/addCanvasTable'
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
  x?: number
  y?: number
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

/** A card that would cover an earlier one moves down. */
const placeCards = (tables: TableOptions[]) => {
  const placed: (TableOptions & QueryGraphTable['position'])[] = []
  for (const [index, table] of tables.entries()) {
    const { x = 40 + 270 * index, y = 50 + 30 * (index % 2) } = table
    const above = placed.filter((other) => Math.abs(other.x - x) < CARD_ROOM.width)
    placed.push({ ...table, x, y: Math.max(y, ...above.map((other) => other.y + CARD_ROOM.height)) })
  }
  return placed
}

/** A canvas whose cards tick the columns that its rows show. */
export const makeWizardIr = ({ tables, joins = [], columns, ...rest }: GraphOptions): QueryGraphIr => {
  const rows = columns.map((column, index) => makeColumn(column, index, tables))
  const tickedIn = (alias: string) =>
    rows.filter((row) => row.show && row.tableAlias === alias).map((row) => row.expression)
  return {
    dialect: 'sqlite',
    tables: placeCards(tables).map(({ name, alias, x, y }) => ({
      id: cardIdOf(alias, tables),
      schema: 'main',
      name,
      alias,
      position: { x, y },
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

/** With a canvas it opens there, and without a text of its own it takes the canvas's. */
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

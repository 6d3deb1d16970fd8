import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SortDirection } from '@/shared/data/tableSort'

/** One SELECT as table cards, joins and grid rows. All SQL texts in it are in its dialect. */
export interface QueryGraphIr {
  dialect: SqlDialect
  /** The first is the FROM table. */
  tables: QueryGraphTable[]
  joins: QueryGraphJoin[]
  /** The grid rows; their order is that of the SELECT list. */
  columns: QueryGraphColumn[]
  distinct?: true
  /** Absent means no limit; 0 is a limit of no rows. */
  limit?: number
  /** Predicates that no grid row can hold, ANDed after the rows' criteria; absent when there are none. */
  extraWhereClauses?: string[]
  havingClauses?: string[]
  /** `paused`: the graph can't show the SQL beside it, and is empty. */
  visualSync: 'active' | 'paused'
  /** Means something only while paused. */
  syncPausedReason?: string
}

export interface QueryGraphTable {
  id: string
  /** Empty when the table has none. */
  schema: string
  name: string
  /** Unique within the graph; equal to `name` when the SQL gives none. */
  alias: string
  /** The card's top left corner, in canvas units. */
  position: { x: number; y: number }
  /** Selected by the SQL only when no grid row is shown. */
  selectedColumns: string[]
  /** The inner SELECT of a derived table, without its parentheses. */
  subquerySql?: string
  /** What the inner SELECT of a derived table yields. */
  derivedColumns?: string[]
}

/** In the order in which a join's pill steps through them. */
export const JOIN_CYCLE = ['INNER', 'LEFT', 'RIGHT', 'FULL', 'CROSS'] as const

export type QueryGraphJoinType = (typeof JOIN_CYCLE)[number]

/** Both columns are empty when the join compares none. */
export interface QueryGraphJoin {
  id: string
  sourceTableId: string
  sourceColumn: string
  targetTableId: string
  targetColumn: string
  /** Read from source to target: LEFT keeps every source row. */
  joinType: QueryGraphJoinType
  /** ANDed after the column equality; absent when there are none. */
  extraOnConditions?: string[]
  /** Shown on the edge; no SQL depends on it. */
  cardinality?: string
}

/** `WHERE` marks a row that only filters. */
export const QUERY_GRAPH_AGGREGATES = [
  'NONE',
  'GROUP_BY',
  'SUM',
  'COUNT',
  'COUNT_DISTINCT',
  'AVG',
  'MIN',
  'MAX',
  'WHERE',
] as const

export type QueryGraphAggregate = (typeof QUERY_GRAPH_AGGREGATES)[number]

export interface QueryGraphColumn {
  id: string
  /** Removing this table removes the row. */
  tableId?: string
  /** Qualifies a plain column name; wins over the alias of `tableId`. */
  tableAlias?: string
  /** A column, "*", or any SQL expression. */
  expression: string
  alias?: string
  aggregate: QueryGraphAggregate
  /** An operator and its right side, or a bare value for equality. Filters groups on an aggregated row. */
  criteria?: string
  sort?: SortDirection
  /** The rank among the sort keys; the row's position when absent. */
  sortOrder?: number
  show: boolean
}

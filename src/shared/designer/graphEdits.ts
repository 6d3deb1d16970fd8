import { formatSqlIdentifier } from '@/shared/sql/identifiers'
import { quoteIdent } from '@/shared/sql/quoting'
import { sameName } from '@/shared/sql/sameName'
import { withoutAbsent } from '@/shared/storedValues'
import { findFreePlace, isCovered, isGroupByEnabled, rowOfColumn } from './addCanvasTable'
import { isAggregateFn, isShownRow, listSortRanks } from './emit/rowSql'
import {
  JOIN_CYCLE,
  type QueryGraphColumn,
  type QueryGraphIr,
  type QueryGraphJoin,
  type QueryGraphTable,
} from './queryGraphIr'

/** The time in base 36, moved on until it makes an id that the list doesn't have. */
const freshId = (prefix: string, taken: { id: string }[]): string => {
  for (let time = Date.now(); ; time++) {
    const candidate = `${prefix}-${time.toString(36)}`
    if (!taken.some(({ id }) => id === candidate)) return candidate
  }
}

/** Rows that only filter stay as they are: as hidden keys they would split the groups. */
export const toggleGroupBy = (ir: QueryGraphIr): QueryGraphIr => {
  const aggregate = isGroupByEnabled(ir) ? 'NONE' : 'GROUP_BY'
  return {
    ...ir,
    columns: ir.columns.map((row) => (row.aggregate === 'WHERE' ? row : { ...row, aggregate })),
  }
}

/** Finds the rows that hold just this column, whether a tick, imported SQL or the user wrote them. */
export const findsColumn = ({ dialect }: QueryGraphIr, table: QueryGraphTable, column: string) => {
  const spellings = ['', `${table.alias}.`, `${quoteIdent(table.alias, dialect)}.`].flatMap((qualifier) => [
    qualifier + column,
    qualifier + quoteIdent(column, dialect),
  ])
  return ({ tableId, expression }: QueryGraphColumn): boolean =>
    tableId === table.id && spellings.some((spelling) => sameName(spelling, expression.trim()))
}

/** The columns ticked on a card, without those hidden in the grid, unless the grid shows no column at all. */
export const listTicks = (ir: QueryGraphIr, table: QueryGraphTable): string[] =>
  table.selectedColumns.filter((column) => {
    const rows = ir.columns.filter(findsColumn(ir, table, column))
    return rows.length === 0 || rows.some(isShownRow) || !ir.columns.some(isShownRow)
  })

/**
 * Unticking a column must not bring back other rows, so its filter stays, and its sort unless rows are put together:
 * those can't be sorted by what isn't shown.
 */
const keepHidden = (ir: QueryGraphIr, row: QueryGraphColumn): QueryGraphColumn[] => {
  if (row.sort && !ir.distinct && !isGroupByEnabled(ir)) return [{ ...row, show: false }]
  return row.criteria && !isAggregateFn(row.aggregate)
    ? [withoutAbsent({ ...row, aggregate: 'WHERE', show: false, sort: undefined, sortOrder: undefined })]
    : []
}

/** Ticking a column adds a grid row. Unticking removes it, unless it filters, sorts or was rewritten by the user. */
export const toggleColumn = (ir: QueryGraphIr, tableId: string, column: string): QueryGraphIr => {
  const table = ir.tables.find(({ id }) => id === tableId)
  if (!table) return ir
  const rows = ir.columns.filter(findsColumn(ir, table, column))
  const others = table.selectedColumns.filter((name) => !sameName(name, column))
  const withTicks = (selectedColumns: string[], columns: QueryGraphColumn[]): QueryGraphIr => ({
    ...ir,
    tables: ir.tables.map((card) => (card === table ? { ...table, selectedColumns } : card)),
    columns,
  })

  if (listTicks(ir, table).some((name) => sameName(name, column))) {
    const shown = rows.filter(isShownRow)
    const plain = shown.filter(({ aggregate }) => !isAggregateFn(aggregate))
    // If the column is shown both plain and summed, only the plain row goes.
    const unticked = plain.length > 0 ? plain : shown
    return withTicks(
      others,
      ir.columns.flatMap((row) => (unticked.includes(row) ? keepHidden(ir, row) : row)),
    )
  }
  const hidden = rows.find(
    ({ show, aggregate }) => !show && (aggregate === 'NONE' || aggregate === 'GROUP_BY'),
  )
  // In a grouped query a plain column has to be a key.
  const aggregate = isGroupByEnabled(ir) ? 'GROUP_BY' : 'NONE'
  const id = freshId(`col-${tableId}-${column}`, ir.columns)
  return withTicks(
    [...others, column],
    hidden
      ? ir.columns.map((row) => (row === hidden ? { ...row, show: true } : row))
      : [...ir.columns, rowOfColumn(id, table, column, ir, aggregate)],
  )
}

export const removeTable = (ir: QueryGraphIr, tableId: string): QueryGraphIr => ({
  ...ir,
  tables: ir.tables.filter(({ id }) => id !== tableId),
  joins: ir.joins.filter((join) => join.sourceTableId !== tableId && join.targetTableId !== tableId),
  columns: ir.columns.filter((row) => row.tableId !== tableId),
})

const putBack = <Part>(now: Part[], before: Part[], isGone: (part: Part) => boolean): Part[] =>
  before.reduce((parts, part, at) => (isGone(part) ? parts.toSpliced(at, 0, part) : parts), now)

/** Where the card was, unless another has come there since. */
const placeAgain = (card: QueryGraphTable, ir: QueryGraphIr, before: QueryGraphIr): QueryGraphTable => {
  const newcomers = ir.tables.filter(
    ({ id, position: { x, y } }) =>
      !before.tables.some((old) => old.id === id && old.position.x === x && old.position.y === y),
  )
  return isCovered(card.position, newcomers) ? { ...card, position: findFreePlace(ir.tables) } : card
}

/** Undoes `removeTable`: the table, its joins and its rows return to their places. Later changes are kept. */
export const restoreTable = (ir: QueryGraphIr, before: QueryGraphIr, tableId: string): QueryGraphIr => {
  if (ir.tables.some(({ id }) => id === tableId)) return ir
  const tables = putBack(ir.tables, before.tables, ({ id }) => id === tableId).map((card) =>
    card.id === tableId ? placeAgain(card, ir, before) : card,
  )
  const ids = tables.map(({ id }) => id)
  return {
    ...ir,
    tables,
    joins: putBack(
      ir.joins,
      before.joins,
      ({ sourceTableId: source, targetTableId: target }) =>
        [source, target].includes(tableId) && ids.includes(source) && ids.includes(target),
    ),
    columns: putBack(ir.columns, before.columns, (row) => row.tableId === tableId),
  }
}

export interface CardColumn {
  tableId: string
  columnName: string
}

/** A new join. The first column is taken for a key, to which the other one refers. */
export const joinColumns = (id: string, source: CardColumn, target: CardColumn): QueryGraphJoin => ({
  id,
  sourceTableId: source.tableId,
  sourceColumn: source.columnName,
  targetTableId: target.tableId,
  targetColumn: target.columnName,
  joinType: 'INNER',
  cardinality: '1:∞',
})

export const areJoined = (
  { joins }: Pick<QueryGraphIr, 'joins'>,
  one: CardColumn,
  other: CardColumn,
): boolean => {
  const leads = (join: QueryGraphJoin, from: CardColumn, to: CardColumn) =>
    join.sourceTableId === from.tableId &&
    join.targetTableId === to.tableId &&
    sameName(join.sourceColumn, from.columnName) &&
    sameName(join.targetColumn, to.columnName)
  return joins.some((join) => leads(join, one, other) || leads(join, other, one))
}

export const addJoin = (ir: QueryGraphIr, source: CardColumn, target: CardColumn): QueryGraphIr => {
  if (source.tableId === target.tableId) return ir
  const id = freshId(`join-${source.tableId}-${target.tableId}`, ir.joins)
  return { ...ir, joins: [...ir.joins, joinColumns(id, source, target)] }
}

export const cycleJoinType = (ir: QueryGraphIr, joinId: string): QueryGraphIr => ({
  ...ir,
  joins: ir.joins.map((join) =>
    join.id === joinId
      ? {
          ...join,
          joinType: JOIN_CYCLE[JOIN_CYCLE.indexOf(join.joinType) + 1] ?? 'INNER',
        }
      : join,
  ),
})

export const removeJoin = (ir: QueryGraphIr, joinId: string): QueryGraphIr => ({
  ...ir,
  joins: ir.joins.filter(({ id }) => id !== joinId),
})

/** Adds a row that runs as it is: all columns, or 1 in a grouped query, where no star is allowed. */
export const addCustomQbeColumn = (ir: QueryGraphIr): QueryGraphIr => {
  const [table] = ir.tables
  const field = {
    ...(table && { tableId: table.id, tableAlias: table.alias }),
    expression: table && !isGroupByEnabled(ir) ? `${formatSqlIdentifier(table.alias, ir.dialect)}.*` : '1',
  }
  const id = freshId('col-custom', ir.columns)
  return { ...ir, columns: [...ir.columns, { id, ...field, aggregate: 'NONE', show: true }] }
}

/** A new sort key comes after the existing ones. */
const placeSort = (changes: Partial<QueryGraphColumn>, row: QueryGraphColumn, rows: QueryGraphColumn[]) => {
  if (!('sort' in changes) || (changes.sort && row.sort)) return changes
  const last = Math.max(-1, ...listSortRanks(rows).map(({ rank }) => rank))
  return { ...changes, sortOrder: changes.sort && last + 1 }
}

export const updateQbeColumn = (
  ir: QueryGraphIr,
  rowId: string,
  changes: Partial<QueryGraphColumn>,
): QueryGraphIr => ({
  ...ir,
  columns: ir.columns.map((row) =>
    row.id === rowId ? withoutAbsent({ ...row, ...placeSort(changes, row, ir.columns) }) : row,
  ),
})

/** Unticks the row's column too, unless another row holds the same column. */
export const removeQbeColumn = (ir: QueryGraphIr, rowId: string): QueryGraphIr => {
  const removed = ir.columns.filter(({ id }) => id === rowId)
  const columns = ir.columns.filter(({ id }) => id !== rowId)
  const tables = ir.tables.map((table) => ({
    ...table,
    selectedColumns: table.selectedColumns.filter((column) => {
      const isColumn = findsColumn(ir, table, column)
      return !removed.some(isColumn) || columns.some(isColumn)
    }),
  }))
  return { ...ir, tables, columns }
}

export type PreservedFilters = 'extraWhereClauses' | 'havingClauses'

export const removePreservedFilter = (
  ir: QueryGraphIr,
  list: PreservedFilters,
  index: number,
): QueryGraphIr => {
  const rest = ir[list]?.toSpliced(index, 1)
  return withoutAbsent({ ...ir, [list]: rest?.length ? rest : undefined })
}

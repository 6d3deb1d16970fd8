import { formatSqlIdentifier } from '@/shared/sql/identifiers'
import { sameName } from '@/shared/sql/sameName'
import { withoutAbsent } from '@/shared/storedValues'
import { aggregateOfNewRow, formatCardColumn } from './addCanvasTable'
import { JOIN_CYCLE, type QueryGraphColumn, type QueryGraphIr, type QueryGraphJoin } from './queryGraphIr'

/** The time in base 36, moved on until it makes an id that the list doesn't have. */
const freshId = (prefix: string, taken: { id: string }[]): string => {
  for (let time = Date.now(); ; time++) {
    const candidate = `${prefix}-${time.toString(36)}`
    if (!taken.some(({ id }) => id === candidate)) return candidate
  }
}

export const isGroupByEnabled = ({ columns }: QueryGraphIr): boolean =>
  columns.some(({ aggregate }) => aggregate !== 'NONE')

export const toggleGroupBy = (ir: QueryGraphIr): QueryGraphIr => {
  const aggregate = isGroupByEnabled(ir) ? 'NONE' : 'GROUP_BY'
  return { ...ir, columns: ir.columns.map((row) => ({ ...row, aggregate })) }
}

/** A tick brings a row, and takes it away again unless it has been rewritten. */
export const toggleColumn = (ir: QueryGraphIr, tableId: string, column: string): QueryGraphIr => {
  const table = ir.tables.find(({ id }) => id === tableId)
  if (!table) return ir
  const expression = formatCardColumn(table.alias, column, ir.dialect)
  const others = table.selectedColumns.filter((name) => !sameName(name, column))
  const isTicked = others.length < table.selectedColumns.length
  const selectedColumns = isTicked ? others : [...others, column]
  const isOfTick = (row: QueryGraphColumn) =>
    row.tableId === tableId &&
    (sameName(row.expression, expression) || sameName(row.expression, `${table.alias}.${column}`))
  const added: QueryGraphColumn = {
    id: freshId(`col-${tableId}-${column}`, ir.columns),
    tableId,
    tableAlias: table.alias,
    expression,
    aggregate: aggregateOfNewRow(ir),
    show: true,
  }
  return {
    ...ir,
    tables: ir.tables.map((card) => (card === table ? { ...table, selectedColumns } : card)),
    columns: isTicked ? ir.columns.filter((row) => !isOfTick(row)) : [...ir.columns, added],
  }
}

export const removeTable = (ir: QueryGraphIr, tableId: string): QueryGraphIr => ({
  ...ir,
  tables: ir.tables.filter(({ id }) => id !== tableId),
  joins: ir.joins.filter((join) => join.sourceTableId !== tableId && join.targetTableId !== tableId),
  columns: ir.columns.filter((row) => row.tableId !== tableId),
})

const putBack = <Part>(now: Part[], before: Part[], isGone: (part: Part) => boolean): Part[] =>
  before.reduce((parts, part, at) => (isGone(part) ? parts.toSpliced(at, 0, part) : parts), now)

/** Undoes `removeTable`: what went with the table is back in its place, among whatever has changed since. */
export const restoreTable = (ir: QueryGraphIr, before: QueryGraphIr, tableId: string): QueryGraphIr => {
  if (ir.tables.some(({ id }) => id === tableId)) return ir
  const tables = putBack(ir.tables, before.tables, ({ id }) => id === tableId)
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

export const areJoined = ({ joins }: QueryGraphIr, one: CardColumn, other: CardColumn): boolean => {
  const leads = (join: QueryGraphJoin, from: CardColumn, to: CardColumn) =>
    join.sourceTableId === from.tableId &&
    join.targetTableId === to.tableId &&
    sameName(join.sourceColumn, from.columnName) &&
    sameName(join.targetColumn, to.columnName)
  return joins.some((join) => leads(join, one, other) || leads(join, other, one))
}

export const addJoin = (ir: QueryGraphIr, source: CardColumn, target: CardColumn): QueryGraphIr => {
  if (source.tableId === target.tableId) return ir
  const join: QueryGraphJoin = {
    id: freshId(`join-${source.tableId}-${target.tableId}`, ir.joins),
    sourceTableId: source.tableId,
    sourceColumn: source.columnName,
    targetTableId: target.tableId,
    targetColumn: target.columnName,
    joinType: 'INNER',
    cardinality: '1:∞',
  }
  return { ...ir, joins: [...ir.joins, join] }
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

export const addCustomQbeColumn = (ir: QueryGraphIr): QueryGraphIr => {
  const [table] = ir.tables
  const field = table
    ? {
        tableId: table.id,
        tableAlias: table.alias,
        expression: `${formatSqlIdentifier(table.alias, ir.dialect)}.*`,
      }
    : { expression: '1' }
  const id = freshId('col-custom', ir.columns)
  return { ...ir, columns: [...ir.columns, { id, ...field, aggregate: 'NONE', show: true }] }
}

export const updateQbeColumn = (
  ir: QueryGraphIr,
  rowId: string,
  changes: Partial<QueryGraphColumn>,
): QueryGraphIr => ({
  ...ir,
  columns: ir.columns.map((row) => (row.id === rowId ? withoutAbsent({ ...row, ...changes }) : row)),
})

export const removeQbeColumn = (ir: QueryGraphIr, rowId: string): QueryGraphIr => ({
  ...ir,
  columns: ir.columns.filter(({ id }) => id !== rowId),
})

export type PreservedFilters = 'extraWhereClauses' | 'havingClauses'

export const removePreservedFilter = (
  ir: QueryGraphIr,
  list: PreservedFilters,
  index: number,
): QueryGraphIr => {
  const rest = ir[list]?.toSpliced(index, 1)
  return withoutAbsent({ ...ir, [list]: rest?.length ? rest : undefined })
}

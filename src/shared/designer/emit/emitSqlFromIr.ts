/*
 * Writes one SQL statement from a query graph. The target is first reduced to a dialect, and a
 * copy of the graph that carries it goes to the clause writers, so they quote alike. One grid row
 * can feed several clauses: its value an output, its criteria a WHERE or HAVING condition, its
 * sort an ORDER BY key. A clause with nothing to say comes back empty and is dropped before the
 * lines are joined.
 */
import type { DataSourceType } from '@/shared/data/dataSourceType'
import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { type KnownTable, listCardColumns } from '@/shared/designer/knownTables'
import type { QueryGraphColumn, QueryGraphIr, QueryGraphTable } from '@/shared/designer/queryGraphIr'
import { quoteIdent } from '@/shared/sql/quoting'
import { sameName } from '@/shared/sql/sameName'
import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import { unquoteSqlIdentifier } from '@/shared/sql/unquoteSqlIdentifier'
import { formatFromClause, placeTables, tableQualifier } from './fromClause'
import { filledTexts, formatCriteriaPredicate, joinWithAnd } from './predicates'
import {
  findGroupingRows,
  formatColumnExpression,
  formatRowValue,
  isAggregateFn,
  isShownRow,
  listSortRanks,
} from './rowSql'

const normalizeDialect = (given: SqlDialect | DataSourceType): SqlDialect => {
  if (given === 'sqlserver') return 'tsql'
  return given === 'csv' || given === 'excel' || given === 'access' ? 'duckdb' : given
}

/**
 * Undefined for a hidden row too: its alias is not in the output, so nothing may refer to it.
 */
const outputName = (row: QueryGraphColumn, dialect: SqlDialect): string | undefined => {
  const alias = row.alias?.trim()
  return alias && isShownRow(row) ? quoteIdent(alias, dialect) : undefined
}

interface SelectItem {
  sql: string
  /** Empty where the item has an alias, or a name that only the server knows. */
  name: string
  /** What a star stands for; absent where a table's columns aren't known. */
  columns?: SelectItem[]
}

const listItems = (ir: QueryGraphIr, known: KnownTable[]): SelectItem[] => {
  const columnOf = (table: QueryGraphTable, name: string): SelectItem => ({
    sql: `${tableQualifier(table, ir.dialect)}.${quoteIdent(name, ir.dialect)}`,
    name,
  })
  const starOf = (sql: string, tables: QueryGraphTable[]): SelectItem => {
    // One table with unknown columns leaves the whole star unexpanded, because a partial list
    // would lose that table's columns.
    const columns = tables.map((table) => listCardColumns(table, known).map((name) => columnOf(table, name)))
    return { sql, name: '', columns: columns.some(({ length }) => length === 0) ? undefined : columns.flat() }
  }
  // In the order of the FROM clause, since that is the order in which a star lists its columns.
  const joined = placeTables(ir).map(({ table }) => table)
  const rows = ir.columns.filter(isShownRow).map((row): SelectItem => {
    const name = outputName(row, ir.dialect)
    const value = formatRowValue(row, ir)
    if (name) return { sql: `${value} AS ${name}`, name: '' }
    if (isAggregateFn(row.aggregate)) return { sql: value, name: '' }
    if (row.expression.trim() !== '*') return { sql: value, name: impliedName(row, ir) }
    // A bare star stands for the joined tables, a star such as a.* for the row's own table.
    return starOf(value, value === '*' ? joined : ir.tables.filter(({ id }) => id === row.tableId))
  })
  if (rows.length > 0) return rows
  // The ticks on the cards count only when no grid row is shown.
  const ticked = ir.tables.flatMap((table) => table.selectedColumns.map((name) => columnOf(table, name)))
  return ticked.length > 0 ? ticked : [starOf('*', joined)]
}

const selectItems = (ir: QueryGraphIr, known: KnownTable[]): string[] => {
  const { dialect, limit = -1 } = ir
  const items = listItems(ir, known)
  const written = items.map(({ sql }) => sql)
  if (dialect !== 'oracle' || limit < 0) return written
  // Oracle limits no rows that have two columns of one name: the second gets the name that results show.
  const columns = items.flatMap((item) => item.columns ?? [item])
  // Compared in upper case, so names that differ only in case also count as doubles.
  const names = disambiguateColumnNames(
    columns.map(({ name }) => name),
    (name) => name.toUpperCase(),
  )
  // An item without a name is passed over: it may already have an alias, and a second one would
  // break the statement.
  const isRenamed = ({ name }: SelectItem, index: number) => name !== '' && names[index] !== name
  // Without doubles the items go out as first written, so a star stays a star.
  if (!columns.some(isRenamed)) return written
  return columns.map((column, index) =>
    isRenamed(column, index) ? `${column.sql} AS ${quoteIdent(names[index] ?? '', dialect)}` : column.sql,
  )
}

/** The conditions on the rows (WHERE) or on the groups (HAVING). */
export const listPredicates = (ir: QueryGraphIr, of: 'rows' | 'groups'): string[] => {
  const criteria = ir.columns.flatMap((row) => {
    const text = row.criteria?.trim()
    // Whether the row is shown doesn't matter, so a hidden row can still filter.
    const belongs = isAggregateFn(row.aggregate) === (of === 'groups')
    return text && belongs ? [formatCriteriaPredicate(formatRowValue(row, ir), text, ir.dialect)] : []
  })
  const kept = filledTexts(of === 'groups' ? ir.havingClauses : ir.extraWhereClauses)
  return [...criteria, ...kept]
}

const filter = (ir: QueryGraphIr, of: 'rows' | 'groups'): string => joinWithAnd(listPredicates(ir, of), '  ')

/**
 * Two rows with the same expression give one key.
 */
const groupingKeys = (ir: QueryGraphIr): string =>
  [...new Set(findGroupingRows(ir).map((row) => formatColumnExpression(row, ir)))].join(', ')

/** What a server calls an output without an alias: a column by its name, a call by its function. */
const impliedName = (row: QueryGraphColumn, ir: QueryGraphIr): string => {
  const tokens = tokenizeSql(formatRowValue(row, ir), ir.dialect)
  const last = tokens.at(-1)
  // A text that ends in ")" is taken for a call and named by its first token: max(x) gives "max",
  // while a.x gives "x".
  return unquoteSqlIdentifier((last?.text === ')' ? tokens[0] : last)?.text ?? '')
}

/** A server would take the alias for the other output, or refuse it. */
const hasNamesake = (row: QueryGraphColumn, ir: QueryGraphIr): boolean =>
  ir.columns.some(
    (other) =>
      other !== row &&
      isShownRow(other) &&
      sameName(row.alias?.trim(), other.alias?.trim() || impliedName(other, ir)),
  )

const sortKeys = (ir: QueryGraphIr): string =>
  listSortRanks(ir.columns)
    .sort((one, other) => one.rank - other.rank)
    .map(({ row }) => {
      // The alias is used only when no other shown output has that name. For y AS X beside a.x,
      // the key is a.y.
      const name = hasNamesake(row, ir) ? undefined : outputName(row, ir.dialect)
      return `${name ?? formatRowValue(row, ir)} ${row.sort}`
    })
    .join(', ')

const clause = (keyword: string, body: string): string => body && `${keyword} ${body}`

/** The one place where a graph becomes SQL. A graph without tables gives an empty text. */
export const emitSqlFromIr = (
  graph: QueryGraphIr,
  target: SqlDialect | DataSourceType = graph.dialect,
  known: KnownTable[] = [],
): string => {
  if (graph.tables.length === 0) return ''
  const ir = { ...graph, dialect: normalizeDialect(target) }
  const { dialect, limit = -1 } = ir
  // Rounded down, since a row count must be whole. A negative or infinite limit means no limit,
  // while 0 is kept.
  const rows = Number.isFinite(limit) && limit >= 0 ? Math.floor(limit) : undefined
  const top = rows !== undefined && dialect === 'tsql' ? `TOP ${rows} ` : ''
  const lines = [
    `SELECT ${ir.distinct ? 'DISTINCT ' : ''}${top}${selectItems(ir, known).join(',\n  ')}`,
    formatFromClause(ir),
    clause('WHERE', filter(ir, 'rows')),
    clause('GROUP BY', groupingKeys(ir)),
    clause('HAVING', filter(ir, 'groups')),
    clause('ORDER BY', sortKeys(ir)),
  ]
  // "TOP 0 " is a filled text as well, so SQL Server never gets a second limit here.
  if (rows !== undefined && !top) {
    lines.push(dialect === 'oracle' ? `FETCH FIRST ${rows} ROWS ONLY` : `LIMIT ${rows}`)
  }
  return `${lines.filter(Boolean).join('\n')};`
}

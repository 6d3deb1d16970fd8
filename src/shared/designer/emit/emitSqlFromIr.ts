import type { DataSourceType } from '@/shared/data/dataSourceType'
import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { QueryGraphColumn, QueryGraphIr } from '@/shared/designer/queryGraphIr'
import { quoteIdent } from '@/shared/sql/quoting'
import { sameName } from '@/shared/sql/sameName'
import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import { unquoteSqlIdentifier } from '@/shared/sql/unquoteSqlIdentifier'
import { formatFromClause, tableQualifier } from './fromClause'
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

const outputName = (row: QueryGraphColumn, dialect: SqlDialect): string | undefined => {
  const alias = row.alias?.trim()
  return alias && isShownRow(row) ? quoteIdent(alias, dialect) : undefined
}

/** Oracle limits no rows that have two columns of one name: the second gets the name that results show. */
const nameApart = (
  items: { sql: string; name: string }[],
  { dialect, limit = -1 }: QueryGraphIr,
): string[] => {
  if (dialect !== 'oracle' || limit < 0) return items.map(({ sql }) => sql)
  const names = disambiguateColumnNames(
    items.map(({ name }) => name),
    (name) => name.toUpperCase(),
  )
  return items.map(({ sql, name }, index) => {
    const apart = names[index]
    return name && apart && apart !== name ? `${sql} AS ${quoteIdent(apart, dialect)}` : sql
  })
}

const selectItems = (ir: QueryGraphIr): string[] => {
  const rows = ir.columns.filter(isShownRow).map((row) => {
    const name = outputName(row, ir.dialect)
    const value = formatRowValue(row, ir)
    if (name) return { sql: `${value} AS ${name}`, name: '' }
    return { sql: value, name: isAggregateFn(row.aggregate) ? '' : impliedName(row, ir) }
  })
  if (rows.length > 0) return nameApart(rows, ir)
  const ticked = ir.tables.flatMap((table) =>
    table.selectedColumns.map((column) => ({
      sql: `${tableQualifier(table, ir.dialect)}.${quoteIdent(column, ir.dialect)}`,
      name: column,
    })),
  )
  return ticked.length > 0 ? nameApart(ticked, ir) : ['*']
}

/** The conditions on the rows (WHERE) or on the groups (HAVING). */
export const listPredicates = (ir: QueryGraphIr, of: 'rows' | 'groups'): string[] => {
  const criteria = ir.columns.flatMap((row) => {
    const text = row.criteria?.trim()
    const belongs = isAggregateFn(row.aggregate) === (of === 'groups')
    return text && belongs ? [formatCriteriaPredicate(formatRowValue(row, ir), text)] : []
  })
  const kept = filledTexts(of === 'groups' ? ir.havingClauses : ir.extraWhereClauses)
  return [...criteria, ...kept]
}

const filter = (ir: QueryGraphIr, of: 'rows' | 'groups'): string => joinWithAnd(listPredicates(ir, of), '  ')

const groupingKeys = (ir: QueryGraphIr): string =>
  [...new Set(findGroupingRows(ir).map((row) => formatColumnExpression(row, ir)))].join(', ')

/** What a server calls an output without an alias: a column by its name, a call by its function. */
const impliedName = (row: QueryGraphColumn, ir: QueryGraphIr): string => {
  const tokens = tokenizeSql(formatRowValue(row, ir), ir.dialect)
  const last = tokens.at(-1)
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
      const name = hasNamesake(row, ir) ? undefined : outputName(row, ir.dialect)
      return `${name ?? formatRowValue(row, ir)} ${row.sort}`
    })
    .join(', ')

const clause = (keyword: string, body: string): string => body && `${keyword} ${body}`

/** The one place where a graph becomes SQL. A graph without tables gives an empty text. */
export const emitSqlFromIr = (
  graph: QueryGraphIr,
  target: SqlDialect | DataSourceType = graph.dialect,
): string => {
  if (graph.tables.length === 0) return ''
  const ir = { ...graph, dialect: normalizeDialect(target) }
  const { dialect, limit = -1 } = ir
  const rows = Number.isFinite(limit) && limit >= 0 ? Math.floor(limit) : undefined
  const top = rows !== undefined && dialect === 'tsql' ? `TOP ${rows} ` : ''
  const lines = [
    `SELECT ${ir.distinct ? 'DISTINCT ' : ''}${top}${selectItems(ir).join(',\n  ')}`,
    formatFromClause(ir),
    clause('WHERE', filter(ir, 'rows')),
    clause('GROUP BY', groupingKeys(ir)),
    clause('HAVING', filter(ir, 'groups')),
    clause('ORDER BY', sortKeys(ir)),
  ]
  if (rows !== undefined && !top) {
    lines.push(dialect === 'oracle' ? `FETCH FIRST ${rows} ROWS ONLY` : `LIMIT ${rows}`)
  }
  return `${lines.filter(Boolean).join('\n')};`
}

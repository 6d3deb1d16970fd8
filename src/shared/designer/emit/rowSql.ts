import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { QueryGraphAggregate, QueryGraphColumn, QueryGraphIr } from '@/shared/designer/queryGraphIr'
import { quoteIdent } from '@/shared/sql/quoting'
import { isWord, tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import { wordsOf } from '@/shared/wordsOf'

const NAME = /^[\p{L}_][\p{L}\d_ $#-]*$/u
const KEYWORD = /^(?:NULL|TRUE|FALSE|CASE|CAST|NOT|CURRENT_(?:TIMESTAMP|DATE|TIME))$/i
const OPERATOR = / - |\b(?:AND|OR|AS|IS|IN|LIKE|ILIKE|BETWEEN|WHEN|THEN|ELSE|END|OVER|DISTINCT)\b/i

/** Whether a row's expression is a column's name as it stands, rather than SQL. */
export const isSimpleColumnName = (text: string): boolean =>
  NAME.test(text) && text === text.trim() && !KEYWORD.test(text) && !OPERATOR.test(text)

export const isAggregateFn = (aggregate: QueryGraphAggregate): boolean =>
  aggregate !== 'NONE' && aggregate !== 'GROUP_BY' && aggregate !== 'WHERE'

export const isShownRow = (row: QueryGraphColumn): boolean => row.show && row.aggregate !== 'WHERE'

/** The row's expression without its aggregate. Anything but a plain column name is SQL already. */
export const formatColumnExpression = (row: QueryGraphColumn, { tables, dialect }: QueryGraphIr): string => {
  const expression = row.expression.trim()
  if (row.aggregate === 'COUNT' && /^(?:.*\.)?\*$/s.test(expression)) return '*'
  const table = tables.find(({ id }) => id === row.tableId)
  const qualifier = row.tableAlias?.trim() || table?.alias.trim() || table?.name
  if (!qualifier) return expression
  if (expression === '*') return `${quoteIdent(qualifier, dialect)}.*`
  if (!isSimpleColumnName(expression)) return expression
  return `${quoteIdent(qualifier, dialect)}.${quoteIdent(expression, dialect)}`
}

/** What the row yields: its expression inside its aggregate. */
export const formatRowValue = (row: QueryGraphColumn, ir: QueryGraphIr): string => {
  const expression = formatColumnExpression(row, ir)
  if (row.aggregate === 'COUNT_DISTINCT') return `COUNT(DISTINCT ${expression})`
  return isAggregateFn(row.aggregate) ? `${row.aggregate}(${expression})` : expression
}

const AGGREGATE_CALLS = wordsOf(`
  SUM COUNT AVG MIN MAX TOTAL GROUP_CONCAT STRING_AGG ARRAY_AGG JSON_AGG LISTAGG STDDEV VARIANCE
`)

/** Compares tokens, because a column called "Total (net)" is no call of TOTAL. */
export const exprContainsAggregate = (expression: string, dialect: SqlDialect): boolean =>
  tokenizeSql(expression, dialect).some(
    (token, index, tokens) => isWord(token, ...AGGREGATE_CALLS) && tokens[index + 1]?.text === '(',
  )

/** The rows that sort, each with its rank among the sort keys. */
export const listSortRanks = (rows: QueryGraphColumn[]): { row: QueryGraphColumn; rank: number }[] =>
  rows.flatMap((row, index) => (row.sort ? [{ row, rank: row.sortOrder ?? index }] : []))

export const isLiteral = (expression: string): boolean =>
  /^(?:[+-]?\d+(?:\.\d+)?|'(?:[^']|'')*'|TRUE|FALSE|NULL)$/i.test(expression.trim())

/** A constant splits no groups. Only a hidden row that doesn't sort holds a position, as in GROUP BY 1. */
const isConstant = ({ expression, show, sort }: QueryGraphColumn): boolean =>
  (show || sort !== undefined) && isLiteral(expression)

/** The rows marked as keys and, once any row groups or aggregates, every plain row that is shown beside it. */
export const findGroupingRows = (ir: QueryGraphIr): QueryGraphColumn[] => {
  const aggregates = (row: QueryGraphColumn) =>
    isAggregateFn(row.aggregate) || exprContainsAggregate(formatColumnExpression(row, ir), ir.dialect)
  const isPlain = (row: QueryGraphColumn) => row.show && row.aggregate === 'NONE' && !aggregates(row)
  const groupsPlainRows = ir.columns.some((row) => row.aggregate === 'GROUP_BY' || aggregates(row))
  return ir.columns.filter(
    (row) => !isConstant(row) && (row.aggregate === 'GROUP_BY' || (groupsPlainRows && isPlain(row))),
  )
}

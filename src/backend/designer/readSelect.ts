/*
 * Reads one SELECT from a token cursor into a plain statement object that a query graph can hold.
 * The cursor is the state all readers share: each consumes tokens as it goes, so the clauses must
 * be read in SQL order, from the head to the row limit. A reader that meets something it can't
 * represent throws a Pause, either 'complex' or 'syntax', so a caller never gets half a statement.
 */
import type { SortDirection } from '@/shared/data/tableSort'
import { JOIN_CYCLE, type QueryGraphJoinType } from '@/shared/designer/queryGraphIr'
import { splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { wordsOf } from '@/shared/wordsOf'
import { Pause } from './pause'
import { type Expression, readExpression, readListItem } from './readExpression'
import type { Cursor } from './tokens'

export interface SelectItem {
  expression: Expression
  alias?: string
}

/**
 * An unqualified table has the schema ''. For a derived table, sql is the inner query without its
 * enclosing parentheses.
 */
export type TableSource = { kind: 'table'; schema: string; name: string } | { kind: 'derived'; sql: string }

export interface FromItem {
  source: TableSource
  alias?: string
  /** Absent for the first item and behind a comma. */
  join?: { type: QueryGraphJoinType; on?: Expression }
}

/** A SELECT with no clause but those that a graph can hold. */
export interface SelectStatement {
  distinct: boolean
  items: SelectItem[]
  from: FromItem[]
  where?: Expression
  groupBy: Expression[]
  having?: Expression
  orderBy: { expression: Expression; direction: SortDirection }[]
  /**
   * Comes from TOP, LIMIT or FETCH, and is absent after LIMIT ALL as well.
   */
  limit?: number
}

/** If reading stops at one of these words, the SQL is valid but says more than a graph can hold. */
const BEYOND_THE_GRAPH = wordsOf(`
  USING NATURAL OFFSET NULLS WITH INTO FOR OPTION QUALIFY CONNECT START LOCK LATERAL ONLY TABLESAMPLE USE
  FORCE IGNORE STRAIGHT_JOIN ASOF SEMI ANTI POSITIONAL ALL ON PERCENT ROLLUP CUBE GROUPING
`)

/**
 * Returns the Pause instead of throwing it, so that callers write the throw and TypeScript sees
 * the path end there.
 */
const refuse = (cursor: Cursor): Pause =>
  new Pause(BEYOND_THE_GRAPH.includes(cursor.peek()?.key ?? '') ? 'complex' : 'syntax')

const readCount = (cursor: Cursor): number => {
  const { source } = cursor.next()
  // Fifteen digits stay below 2^53, so Number is exact. A sign, a parameter or an expression
  // doesn't match and pauses the graph.
  if (!/^\d{1,15}$/.test(source)) throw new Pause('complex')
  return Number(source)
}

const readTop = (cursor: Cursor): number | undefined => {
  if (cursor.dialect !== 'tsql' || !cursor.take('TOP')) return undefined
  const isEnclosed = cursor.take('(')
  const count = readCount(cursor)
  // TOP 5 and TOP (5) both give 5, but the parenthesis must close right after the count, so TOP (2
  // + 3) pauses.
  if ((isEnclosed && !cursor.take(')')) || cursor.sees('PERCENT') || cursor.sees('WITH'))
    throw new Pause('complex')
  return count
}

const readLimit = (cursor: Cursor): number | undefined => {
  // Has to come before the next line, which would take LIMIT alone and then fail to read ALL as a
  // count.
  if (cursor.take('LIMIT', 'ALL')) return undefined
  const keyword = cursor.takeAny('LIMIT', 'FETCH FIRST', 'FETCH NEXT')
  if (!keyword) return undefined
  const count = readCount(cursor)
  const isWhole = keyword === 'LIMIT' || cursor.takeAny('ROWS ONLY', 'ROW ONLY')
  // LIMIT 2 OFFSET 1 and LIMIT 2, 1 both leave tokens behind, and in the second the 2 isn't even
  // the count.
  if (!isWhole || cursor.peek()) throw new Pause('complex')
  return count
}

export const readSelectItem = (cursor: Cursor): SelectItem => {
  // T-SQL can name an item in front, as in double = total * 2. Read as an expression, that would
  // be a comparison.
  if (cursor.dialect === 'tsql' && cursor.seesName() && cursor.peek(1)?.key === '=') {
    const alias = cursor.name()
    cursor.next()
    return { alias, expression: readExpression(cursor) }
  }
  const expression = readListItem(cursor)
  const alias = cursor.alias()
  // DuckDB's `* EXCLUDE (…)` and its kin.
  if (expression.kind === 'star' && alias) throw new Pause('complex')
  return { expression, alias }
}

/** Drops the indentation, which would otherwise grow with every change between text and graph. */
const readInnerSelect = (cursor: Cursor): string => {
  const start = cursor.at
  cursor.skip()
  const inner = cursor.sourceFrom(start).slice(1, -1)
  // Takes the last line break before the first word, with its indentation. If the query starts
  // with "\n  SELECT", each "\n  " in the code becomes "\n", and a line indented by four spaces
  // keeps two. Without a leading line break the replacement changes nothing.
  const lineStart = /^\s*(\n[ \t]*)/.exec(inner)?.[1] ?? '\n'
  // Only code pieces are changed, because spaces after a line break inside a string literal are
  // part of its value.
  return splitSql(inner.trim(), cursor.dialect)
    .map(({ kind, source }) => (kind === 'code' ? source.replaceAll(lineStart, '\n') : source))
    .join('')
}

export const readTable = (cursor: Cursor): TableSource => {
  if (cursor.sees('(', 'SELECT') || cursor.sees('(', 'WITH'))
    return { kind: 'derived', sql: readInnerSelect(cursor) }
  if (cursor.sees('(') || cursor.peek()?.kind === 'text') throw new Pause('complex')
  if (!cursor.seesName()) throw refuse(cursor)
  const first = cursor.name()
  // A source holds a schema and a name at most, so both db..orders and, below, db.sales.orders
  // pause.
  if (cursor.sees('.', '.')) throw new Pause('complex')
  const table = cursor.take('.') ? { schema: first, name: cursor.name() } : { schema: '', name: first }
  if (cursor.sees('.')) throw new Pause('complex')
  return { kind: 'table', ...table }
}

const readFromItem = (cursor: Cursor): FromItem => {
  const item = { source: readTable(cursor), alias: cursor.alias() }
  // A table function, or new names for the columns.
  if (cursor.sees('(')) throw new Pause('complex')
  return item
}

/**
 * Both LEFT JOIN and LEFT OUTER JOIN give LEFT.
 */
const takeJoinType = (cursor: Cursor): QueryGraphJoinType | undefined =>
  cursor.take('JOIN')
    ? 'INNER'
    : JOIN_CYCLE.find((type) => cursor.takeAny(`${type} JOIN`, `${type} OUTER JOIN`))

const readFrom = (cursor: Cursor): FromItem[] => {
  const items = [readFromItem(cursor)]
  for (;;) {
    const type = takeJoinType(cursor)
    if (!type && !cursor.take(',')) return items
    const item = readFromItem(cursor)
    // Behind a comma an ON stays unread, and readSelect then refuses it as complex.
    const on = type && cursor.take('ON') ? readExpression(cursor) : undefined
    // CROSS JOIN with a condition, which some engines accept, filters pairs as an inner join does
    // and is stored as one.
    items.push({ ...item, join: type && { type: type === 'CROSS' && on ? 'INNER' : type, on } })
  }
}

const readKey = (cursor: Cursor): Expression => {
  const isNoKey = [['ALL'], ['ROLLUP', '('], ['CUBE', '('], ['GROUPING', 'SETS'], ['(', ')']]
  if (isNoKey.some((keys) => cursor.sees(...keys))) throw new Pause('complex')
  const key = readExpression(cursor)
  // A name in parentheses may still mean an output.
  return key.kind === 'group' && key.inner.kind === 'column' ? key.inner : key
}

/**
 * Properties are evaluated in the order written, so the key is read before its direction. Without
 * a direction it is ASC.
 */
const readSortKey = (cursor: Cursor): SelectStatement['orderBy'][number] => ({
  expression: readKey(cursor),
  direction: cursor.takeAny('ASC', 'DESC') === 'DESC' ? 'DESC' : 'ASC',
})

/** What stands between SELECT and its first item. */
export const readSelectHead = (cursor: Cursor): { distinct: boolean; top?: number } => {
  cursor.expect('SELECT')
  const distinct = cursor.takeAny('DISTINCT', 'ALL') === 'DISTINCT'
  const hasModifier = cursor.dialect === 'mysql' && /^SQL_/.test(cursor.peek()?.key ?? '')
  if (cursor.sees('ON') || hasModifier) throw new Pause('complex')
  return { distinct, top: readTop(cursor) }
}

export const readSelect = (cursor: Cursor): SelectStatement => {
  const { distinct, top } = readSelectHead(cursor)
  const items = cursor.list(() => readSelectItem(cursor))
  const from = cursor.take('FROM') ? readFrom(cursor) : []
  const where = cursor.take('WHERE') ? readExpression(cursor) : undefined
  const groupBy = cursor.take('GROUP', 'BY') ? cursor.list(() => readKey(cursor)) : []
  const having = cursor.take('HAVING') ? readExpression(cursor) : undefined
  const orderBy = cursor.take('ORDER', 'BY') ? cursor.list(() => readSortKey(cursor)) : []
  const limit = readLimit(cursor)
  // Each clause is tried once, so a WHERE behind GROUP BY is still unread here and is refused.
  if (cursor.peek()) throw refuse(cursor)
  // With ?? a TOP 0 stays a limit of zero.
  return { distinct, items, from, where, groupBy, having, orderBy, limit: top ?? limit }
}

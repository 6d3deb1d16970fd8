import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import type { ResultColumn } from '@/shared/data/queryResult'
import { unquoteSqlIdentifier } from '@/shared/sql/completion/unquoteSqlIdentifier'
import type { SqlToken } from '@/shared/sql/tokenizer/tokenizeSql'
import { isIdentOrWord, isTopLevelWord } from './tokenHelpers'

export interface Projection {
  /** The source text. */
  expr: string
  isSimpleColumnRef: boolean
}

/** One entry of a select list. Only the server knows the name of `COUNT(*)` without an alias. */
type SelectItem = { kind: 'star' } | { kind: 'unnamed' } | ({ kind: 'named'; name: string } & Projection)

/** `a`, `a.b` or `a.b.c`. */
const parseSimpleColumnRef = (tokens: SqlToken[]): boolean =>
  tokens.length <= 5 &&
  tokens.length % 2 === 1 &&
  tokens.every((token, index) => (index % 2 === 0 ? isIdentOrWord(token) : token.text === '.'))

const isImplicitAlias = (tokens: SqlToken[]): boolean => {
  const previous = tokens.at(-2)
  if (!previous || !isIdentOrWord(tokens.at(-1)) || tokens.at(-1)?.depth !== 0) return false
  if (previous.text === ')') return true
  const isOperator =
    previous.kind === 'word' &&
    ['AND', 'OR', 'CASE', 'ELSE', 'THEN', 'WHEN', 'AS', 'DISTINCT'].includes(previous.upper)
  return isIdentOrWord(previous) && !isOperator
}

const readItem = (sql: string, tokens: SqlToken[]): SelectItem => {
  if (tokens.some(({ text }, index) => text === '*' && (index === 0 || tokens[index - 1]?.text === '.')))
    return { kind: 'star' }
  const name = unquoteSqlIdentifier(tokens.at(-1)?.text ?? '')
  const hasAs = tokens.length >= 3 && isTopLevelWord(tokens.at(-2), 'AS') && isIdentOrWord(tokens.at(-1))
  const expression = hasAs ? tokens.slice(0, -2) : isImplicitAlias(tokens) ? tokens.slice(0, -1) : tokens
  const isSimpleColumnRef = parseSimpleColumnRef(expression)
  if (expression === tokens && !isSimpleColumnRef) return { kind: 'unnamed' }
  const expr = sql.slice(expression[0]?.start, expression.at(-1)?.end)
  return { kind: 'named', name, expr, isSimpleColumnRef }
}

/** The place behind DISTINCT or ALL and behind TOP with all that belongs to it. */
const firstItemStart = (tokens: SqlToken[], selectIdx: number): number => {
  let start = selectIdx + 1
  if (isTopLevelWord(tokens[start], 'DISTINCT', 'ALL')) start++
  if (!isTopLevelWord(tokens[start], 'TOP')) return start
  start++
  if (tokens[start]?.text === '(')
    start = tokens.findIndex(({ text, depth }, index) => index > start && text === ')' && depth === 0)
  start++
  if (isTopLevelWord(tokens[start], 'PERCENT')) start++
  return isTopLevelWord(tokens[start], 'WITH') && isTopLevelWord(tokens[start + 1], 'TIES')
    ? start + 2
    : start
}

const splitItems = (tokens: SqlToken[]): SqlToken[][] => {
  const items: SqlToken[][] = [[]]
  for (const token of tokens) {
    if (token.text === ',' && token.depth === 0) items.push([])
    else items.at(-1)?.push(token)
  }
  return items.filter((item) => item.length > 0)
}

/** Whether a result column is the item's own: `id`, or `id_2` where the name was taken. */
const isNameOf = (column: ResultColumn | undefined, name: string): boolean => {
  const [start, rest] = [column?.name.slice(0, name.length), column?.name.slice(name.length)]
  return start?.toLowerCase() === name.toLowerCase() && /^(_\d+)?$/.test(rest ?? '')
}

/**
 * The names that the result gives to the items. Counted from the start up to a `*` and from the end
 * behind it, the result's own columns say it best; without them its rule for repeated names does.
 */
const nameItems = (items: SelectItem[], columns: ResultColumn[]): (string | undefined)[] => {
  const isStar = ({ kind }: SelectItem) => kind === 'star'
  const firstStar = items.findIndex(isStar)
  const lastStar = items.findLastIndex(isStar)
  const ownColumns = items.map((_, index) => {
    if (firstStar < 0) return columns.length === items.length ? columns[index] : undefined
    if (index < firstStar) return columns[index]
    return index > lastStar ? columns[columns.length - items.length + index] : undefined
  })
  const isKnown = items.every(
    (item, index) =>
      item.kind !== 'named' ||
      (index > firstStar && index < lastStar) ||
      isNameOf(ownColumns[index], item.name),
  )
  if (isKnown) return ownColumns.map((column) => column?.name)
  return disambiguateColumnNames(items.map((item) => (item.kind === 'named' ? item.name.toLowerCase() : '')))
}

/** The expressions of a select list, by the names of the result's columns. */
export const parseSelectProjections = (
  sql: string,
  tokens: SqlToken[],
  selectIdx: number,
  fromIdx: number,
  columns: ResultColumn[],
): ((columnName: string) => Projection | undefined) => {
  const items = splitItems(tokens.slice(firstItemStart(tokens, selectIdx), Math.max(fromIdx, 0))).map(
    (item) => readItem(sql, item),
  )
  const names = nameItems(items, columns)
  const byName = new Map<string, Projection>()
  items.forEach((item, index) => {
    const name = names[index]
    if (item.kind === 'named' && name !== undefined) byName.set(name, item)
  })
  return (columnName) => byName.get(columnName) ?? byName.get(columnName.toLowerCase())
}

/*
 * Cuts the select list of a tokenized statement into entries and tells of each whether it is a
 * star, has a known name or is a bare column reference. What stands between SELECT and the first
 * entry is skipped, the rest is split at its outer commas, and each piece is then read on its own.
 * Decisions rest on the tokens; the SQL text is only sliced by their offsets, so both must come
 * from the same statement.
 */
import { NON_ALIAS_KEYWORDS } from '@/shared/sql/identifiers'
import { isTopLevelWord, type SqlToken } from '@/shared/sql/tokenizer/tokenizeSql'
import { unquoteSqlIdentifier } from '@/shared/sql/unquoteSqlIdentifier'

/** Only the server knows the name of `COUNT(*)` without an alias. */
export type Projection = { expr: string } & (
  | { kind: 'named'; name: string; isSimpleColumnRef: boolean }
  | { kind: 'unnamed'; isSimpleColumnRef: false }
)

/** One entry of a select list. */
export type SelectItem = { kind: 'star' } | Projection

const isIdentOrWord = (token: SqlToken | undefined): boolean =>
  token?.kind === 'word' || token?.kind === 'ident'

/** `a`, `a.b` or `a.b.c`. */
const parseSimpleColumnRef = (tokens: SqlToken[]): boolean =>
  tokens.length <= 5 &&
  tokens.length % 2 === 1 &&
  tokens.every((token, index) => (index % 2 === 0 ? isIdentOrWord(token) : token.text === '.'))

/** `COUNT(*) cnt` and `p.Name CustomerName`, not `CASE … END`. */
const hasImplicitAlias = (tokens: SqlToken[]): boolean => {
  // A lone `id` leaves `last` undefined, so it is never taken for its own alias.
  const [previous, last] = tokens.slice(-2)
  if (!previous || !last || !isIdentOrWord(last) || last.depth !== 0) return false
  if (last.kind === 'word' && NON_ALIAS_KEYWORDS.has(last.upper)) return false
  if (previous.text === ')' || previous.kind === 'number' || previous.kind === 'string') return true
  const isOperator =
    previous.kind === 'word' &&
    ['AND', 'OR', 'CASE', 'ELSE', 'THEN', 'WHEN', 'AS', 'DISTINCT'].includes(previous.upper)
  // In `a + b` the token before `b` is neither a name nor a literal, so `b` stays part of the
  // expression.
  return isIdentOrWord(previous) && !isOperator
}

const readItem = (sql: string, tokens: SqlToken[]): SelectItem => {
  // `COUNT(*)` and `a * b` are no stars, as theirs comes behind `(` or `a`.
  if (tokens.some(({ text }, index) => text === '*' && (index === 0 || tokens[index - 1]?.text === '.')))
    return { kind: 'star' }
  const name = unquoteSqlIdentifier(tokens.at(-1)?.text ?? '')
  const hasAs = tokens.length >= 3 && isTopLevelWord(tokens.at(-2), 'AS') && isIdentOrWord(tokens.at(-1))
  const expression = hasAs ? tokens.slice(0, -2) : hasImplicitAlias(tokens) ? tokens.slice(0, -1) : tokens
  const isSimpleColumnRef = parseSimpleColumnRef(expression)
  const expr = sql.slice(expression[0]?.start, expression.at(-1)?.end)
  // Still the same array means that no alias was cut off. `p.Name` then goes by its last part,
  // `Name`, while `a + b` has no name to give.
  if (expression === tokens && !isSimpleColumnRef) return { kind: 'unnamed', expr, isSimpleColumnRef }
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
  // Steps over the number or the closing parenthesis. In `SELECT TOP 10 PERCENT id` the start goes
  // from 1 to 2, 3 and then 4, the place of `id`.
  start++
  if (isTopLevelWord(tokens[start], 'PERCENT')) start++
  return isTopLevelWord(tokens[start], 'WITH') && isTopLevelWord(tokens[start + 1], 'TIES')
    ? start + 2
    : start
}

const splitItems = (tokens: SqlToken[]): SqlToken[][] => {
  const items: SqlToken[][] = [[]]
  for (const token of tokens) {
    // `COALESCE(a, b), c` gives two entries, since the comma in the parentheses is deeper.
    if (token.text === ',' && token.depth === 0) items.push([])
    else items.at(-1)?.push(token)
  }
  // An empty list leaves one empty entry, which must go because an entry is read by its first and
  // last token.
  return items.filter((item) => item.length > 0)
}

/** The entries between a SELECT and its FROM; none without a FROM. */
export const readSelectItems = (
  sql: string,
  tokens: SqlToken[],
  selectIdx: number,
  fromIdx: number,
): SelectItem[] =>
  splitItems(tokens.slice(firstItemStart(tokens, selectIdx), Math.max(fromIdx, 0))).map((item) =>
    readItem(sql, item),
  )

import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isTopLevelWord, isWord, type SqlToken, tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import { isSingleSelectStatement } from './isSingleSelectStatement'

export interface SqlLimitClause {
  kind: 'top' | 'limit' | 'fetch'
  /** Always above 0. */
  value: number
  numberStart: number
  numberEnd: number
  clauseStart: number
  clauseEnd: number
  /** False when an OFFSET needs the clause. */
  canRemoveForAll: boolean
}

const toClause = (
  kind: SqlLimitClause['kind'],
  [first, number, last]: [first?: SqlToken, number?: SqlToken, last?: SqlToken],
  canRemoveForAll: boolean,
): SqlLimitClause | null => {
  const value = number?.kind === 'number' ? Number(number.text) : 0
  if (!first || !number || !last || value === 0 || !Number.isFinite(value)) return null
  const numberSpan = { numberStart: number.start, numberEnd: number.end }
  return { kind, value, ...numberSpan, clauseStart: first.start, clauseEnd: last.end, canRemoveForAll }
}

const findTop = (tokens: SqlToken[]): SqlLimitClause | null => {
  const afterSelect = tokens.findIndex((token) => isTopLevelWord(token, 'SELECT')) + 1
  const top = isTopLevelWord(tokens[afterSelect], 'DISTINCT', 'ALL') ? afterSelect + 1 : afterSelect
  if (afterSelect === 0 || !isTopLevelWord(tokens[top], 'TOP')) return null

  const inParentheses = tokens[top + 1]?.text === '(' && tokens[top + 3]?.text === ')'
  const number = inParentheses ? top + 2 : top + 1
  const last = inParentheses ? top + 3 : top + 1
  if (isWord(tokens[last + 1], 'PERCENT')) return null
  if (isWord(tokens[last + 1], 'WITH') && isWord(tokens[last + 2], 'TIES')) return null
  return toClause('top', [tokens[top], tokens[number], tokens[last]], true)
}

const findLimit = (tokens: SqlToken[]): SqlLimitClause | null => {
  const limit = tokens.findLastIndex((token) =>
    isTopLevelWord(token, 'LIMIT', 'FROM', 'WHERE', 'ORDER', 'SELECT'),
  )
  if (!isWord(tokens[limit], 'LIMIT')) return null
  const [number, ...rest] = tokens.slice(limit + 1)
  const hasOffset = rest.length === 2 && isWord(rest[0], 'OFFSET') && rest[1]?.kind === 'number'
  return rest.length === 0 || hasOffset
    ? toClause('limit', [tokens[limit], number, number], !hasOffset)
    : null
}

const findFetch = (tokens: SqlToken[]): SqlLimitClause | null => {
  const [fetch, first, number, rows, only] = tokens.slice(-5)
  const isFetch =
    isWord(fetch, 'FETCH') &&
    isWord(first, 'FIRST', 'NEXT') &&
    isWord(rows, 'ROW', 'ROWS') &&
    isTopLevelWord(only, 'ONLY')
  return isFetch ? toClause('fetch', [fetch, number, only], !isWord(tokens.at(-6), 'ROW', 'ROWS')) : null
}

/** The row limit that a single SELECT carries itself. */
export const findTopLevelLimitClause = (sql: string, dialect?: SqlDialect): SqlLimitClause | null => {
  // Long texts are mostly scripts, which their first word gives away.
  if (!isSingleSelectStatement(tokenizeSql(sql, dialect, 1))) return null
  const tokens = tokenizeSql(sql, dialect)
  if (!isSingleSelectStatement(tokens)) return null
  const statement = tokens.at(-1)?.text === ';' ? tokens.slice(0, -1) : tokens
  return findTop(statement) ?? findLimit(statement) ?? findFetch(statement)
}

export const detectSqlRowLimit = (sql: string, dialect?: SqlDialect): number | null =>
  findTopLevelLimitClause(sql, dialect)?.value ?? null

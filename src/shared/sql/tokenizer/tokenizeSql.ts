import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isDigit, isNameChar, isNameStart, isWhiteSpace } from './characters'
import { blockCommentEnd, dollarTagAt, lineCommentEnd, quotedEnd, runEnd, textEnd } from './spans'

export interface SqlToken {
  /** Texts and quoted names keep their quotes; every other single character is `punct`. */
  kind: 'string' | 'ident' | 'number' | 'word' | 'punct'
  text: string
  upper: string
  start: number
  end: number
  /** The parentheses open around the token; a pair carries the depth outside it. */
  depth: number
}

const isWordStart = (char: string): boolean => isNameStart(char) || char === '$'
const isWordChar = (char: string): boolean => isNameChar(char) || char === '$'

/**
 * The tokens of a text in any dialect; `mysql` adds its backslashes and its comments behind a hash sign. To read all of a
 * script of megabytes takes half a second, so whoever needs the first ones says how many.
 */
export const tokenizeSql = (
  sql: string,
  dialect?: SqlDialect,
  most = Number.POSITIVE_INFINITY,
): SqlToken[] => {
  const tokens: SqlToken[] = []
  const isMySql = dialect === 'mysql'
  const hasDollarTexts = dialect === 'postgres' || dialect === 'duckdb'
  let depth = 0
  let at = 0

  const take = (kind: SqlToken['kind'], end = sql.length) => {
    const text = sql.slice(at, end)
    tokens.push({ kind, text, upper: text.toUpperCase(), start: at, end, depth })
    at = end
  }

  while (at < sql.length && tokens.length < most) {
    const char = sql.charAt(at)
    if (isWhiteSpace(char)) at++
    else if (sql.startsWith('--', at) || (isMySql && char === '#')) at = lineCommentEnd(sql, at)
    else if (sql.startsWith('/*', at)) at = blockCommentEnd(sql, at) ?? sql.length
    else if (char === "'" || (hasDollarTexts && dollarTagAt(sql, at)))
      take('string', textEnd(sql, at, dialect))
    else if (char === '"') take('ident', quotedEnd(sql, at, { backslashes: isMySql }))
    else if (char === '`') take('ident', quotedEnd(sql, at))
    else if (char === '[') take('ident', quotedEnd(sql, at, { closer: ']', withoutDoubling: true }))
    else if (isDigit(char)) take('number', runEnd(sql, at, isDigit))
    else if (isWordStart(char)) take('word', runEnd(sql, at, isWordChar))
    else {
      if (char === ')') depth = Math.max(0, depth - 1)
      take('punct', at + 1)
      if (char === '(') depth++
    }
  }
  return tokens
}

export const isWord = (token: SqlToken | undefined, ...words: string[]): boolean =>
  token?.kind === 'word' && words.includes(token.upper)

/** Whether a keyword stands outside parentheses. */
export const isTopLevelWord = (token: SqlToken | undefined, ...words: string[]): boolean =>
  token?.depth === 0 && isWord(token, ...words)

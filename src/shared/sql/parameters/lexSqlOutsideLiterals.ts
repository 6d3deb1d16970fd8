import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isDigit, isNameChar, isNameStart, isWhiteSpace } from '@/shared/sql/tokenizer/characters'
import {
  blockCommentEnd,
  dollarTagAt,
  lineCommentEnd,
  quotedEnd,
  runEnd,
  textEnd,
} from '@/shared/sql/tokenizer/spans'

interface Span {
  text: string
  start: number
  end: number
}

export interface ParamToken extends Span {
  kind: 'param'
  prefix: '@' | ':'
  name: string
}

/** Comments and quoted names give no token. */
export type ParameterToken = ParamToken | (Span & { kind: 'word' | 'number' | 'string' | 'symbol' })

const isIdentChar = (char: string): boolean => isNameChar(char) || char === '$'

/** "@" or ":" begins no parameter behind a name, and ":" none in a cast, an array or a struct. */
const startsParameter = (sql: string, at: number): boolean => {
  const before = sql.charAt(at - 1)
  if (!isNameStart(sql.charAt(at + 1)) || isIdentChar(before)) return false
  return sql.charAt(at) === '@' || before === '' || !`:)]'"`.includes(before)
}

const DOUBLE_SYMBOL_RE = /^(::|:=|\|\||!=|<>|<=|>=)$/

/** The tokens that can hold or surround a parameter. Whatever never closes runs to the end of the text. */
const lexSqlOutsideLiterals = (sql: string, dialect: SqlDialect = 'sqlite'): ParameterToken[] => {
  const tokens: ParameterToken[] = []
  const isMySql = dialect === 'mysql'
  let at = 0

  const take = (kind: 'word' | 'number' | 'string' | 'symbol', end = sql.length) => {
    tokens.push({ kind, text: sql.slice(at, end), start: at, end })
    at = end
  }

  while (at < sql.length) {
    const char = sql.charAt(at)
    if (isWhiteSpace(char)) at++
    else if (sql.startsWith('--', at) || (isMySql && char === '#')) at = lineCommentEnd(sql, at)
    else if (sql.startsWith('/*', at)) at = blockCommentEnd(sql, at, true) ?? sql.length
    else if (char === '#') at++
    else if (char === "'" || dollarTagAt(sql, at)) take('string', textEnd(sql, at, dialect))
    else if (char === '"') at = quotedEnd(sql, at, { backslashes: isMySql }) ?? sql.length
    else if (char === '`') at = quotedEnd(sql, at) ?? sql.length
    else if (char === '[') at = quotedEnd(sql, at, { closer: ']' }) ?? sql.length
    else if (sql.startsWith('@@', at)) at = runEnd(sql, at + 2, isIdentChar)
    else if ((char === '@' || char === ':') && startsParameter(sql, at)) {
      const end = runEnd(sql, at + 1, isIdentChar)
      const name = sql.slice(at + 1, end)
      tokens.push({ kind: 'param', text: char + name, prefix: char, name, start: at, end })
      at = end
    } else if (isDigit(char))
      take(
        'number',
        runEnd(sql, at, (next) => isDigit(next) || next === '.'),
      )
    else if (isNameStart(char)) take('word', runEnd(sql, at, isIdentChar))
    else take('symbol', at + (DOUBLE_SYMBOL_RE.test(sql.slice(at, at + 2)) ? 2 : 1))
  }
  return tokens
}

/** Tells most texts without parameters much sooner than their tokens could. */
const MAY_HOLD_PARAMETERS = /[@:](?<![\w$].)[a-z_]/i

/** The same tokens, but none at all for a text without parameters: a dump has a million of them. */
export const lexAroundParameters = (sql: string, dialect: SqlDialect): ParameterToken[] => {
  const tokens = MAY_HOLD_PARAMETERS.test(sql) ? lexSqlOutsideLiterals(sql, dialect) : []
  return tokens.some(({ kind }) => kind === 'param') ? tokens : []
}

import type { SqlDialect } from '@/shared/data/sqlDialect'
import { NON_ALIAS_KEYWORDS } from '@/shared/sql/identifiers'
import { isDigit, isNameStart, isWhiteSpace } from '@/shared/sql/tokenizer/characters'
import { runEnd } from '@/shared/sql/tokenizer/spans'
import { unquoteSqlIdentifier } from '@/shared/sql/unquoteSqlIdentifier'
import { enclosedSpanAt } from './enclosedSpan'

export interface CompletionToken {
  /** `ident` is a bare word or a quoted name. */
  kind: 'string' | 'ident' | 'number' | 'symbol'
  raw: string
  /** A quoted name without its quotes, otherwise `raw`. */
  value: string
  upper: string
  start: number
  end: number
}

const isForeignLetter = (char: string): boolean => char >= '\x80' && /\p{L}/u.test(char)

// SQL Server's variables and temporary tables are names like any other.
const isWordStart = (char: string): boolean =>
  isNameStart(char) || char === '@' || char === '#' || isForeignLetter(char)
export const isWordChar = (char: string): boolean => isWordStart(char) || isDigit(char) || char === '$'
const isNumberChar = (char: string): boolean => isDigit(char) || char === '.'

/** The tokens of half-typed SQL: an open quoted name ends with its line. */
export const tokenizeSql = (text: string, dialect?: SqlDialect): CompletionToken[] => {
  const tokens: CompletionToken[] = []
  const commentSign = dialect === 'mysql' ? '#' : ''
  let at = 0

  const take = (kind: CompletionToken['kind'], end: number, unquote = false) => {
    const raw = text.slice(at, end)
    const value = unquote ? unquoteSqlIdentifier(raw) : raw
    tokens.push({ kind, raw, value, upper: value.toUpperCase(), start: at, end })
    at = end
  }

  while (at < text.length) {
    const char = text.charAt(at)
    if (isWhiteSpace(char)) at++
    else if (isWordStart(char) && char !== commentSign) take('ident', runEnd(text, at, isWordChar))
    else if (isDigit(char)) take('number', runEnd(text, at, isNumberChar))
    else {
      const span = enclosedSpanAt(text, at, dialect)
      if (!span) take('symbol', at + 1)
      else if (span.kind === 'comment') at = span.end
      else take(span.kind, span.end, span.kind === 'ident')
    }
  }
  return tokens
}

export const isSymbol = (token: CompletionToken | undefined, symbol: string): boolean =>
  token?.kind === 'symbol' && token.raw === symbol

export const isKeyword = (token: CompletionToken | undefined, upper: string): boolean =>
  token?.kind === 'ident' && token.upper === upper

/** Whether the token can name a table, a common table expression or an alias. */
export const isName = (token: CompletionToken | undefined): token is CompletionToken =>
  token?.kind === 'ident' && !NON_ALIAS_KEYWORDS.has(token.upper)

/** The index of the closing parenthesis, or of the last token when the group isn't closed. */
export const findMatchingCloseParen = (tokens: CompletionToken[], openIdx: number): number => {
  let depth = 0
  for (let at = openIdx; at < tokens.length; at++) {
    if (isSymbol(tokens[at], '(')) depth++
    else if (isSymbol(tokens[at], ')')) depth--
    if (depth === 0) return at
  }
  return tokens.length - 1
}

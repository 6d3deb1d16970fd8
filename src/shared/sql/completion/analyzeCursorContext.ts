import { CLOSING_QUOTES, isQuoteDelimiter, type QuoteDelimiter } from '@/shared/sql/identifiers'
import { wordsOf } from '@/shared/wordsOf'
import { enclosedSpanAt, isInsideSpan } from './enclosedSpan'
import { type CompletionToken, isKeyword, isSymbol, isWordChar } from './tokenizeSql'

/** What to complete at the cursor. */
export interface CursorContext {
  /** The part of a name before the cursor. */
  prefix: string
  /** The opening quote of the name that the cursor is in. */
  forceQuoteDelimiter?: QuoteDelimiter
  /** Up to two names that qualify the prefix, unquoted. */
  dotParts: string[]
  /** The stretch of the whole text that an accepted item replaces. */
  replaceStartOffset: number
  replaceEndOffset: number
  /** A table reference is expected, or an expression. */
  clauseKind: 'from_join' | 'column_expr'
}

const TABLE_CLAUSES = new Set(['FROM', 'JOIN', 'INTO', 'UPDATE', 'APPLY'])
const EXPRESSION_CLAUSES = new Set(wordsOf('SELECT WHERE ON HAVING SET BY VALUES RETURNING USING'))

type PartialName = Pick<CursorContext, 'prefix' | 'forceQuoteDelimiter'> & { start: number; end: number }

/** The name being typed at the cursor; a quoted one takes in the closing quote right behind the cursor. */
const readPartialName = (text: string, cursor: number, last: CompletionToken | undefined): PartialName => {
  const span = last && enclosedSpanAt(text, last.start)
  const delimiter = span?.kind === 'ident' ? text.charAt(span.start) : ''
  if (span && isInsideSpan(cursor, span) && isQuoteDelimiter(delimiter)) {
    const isFollowedByCloser = text.charAt(cursor) === CLOSING_QUOTES[delimiter]
    return {
      prefix: text.slice(span.start + 1, cursor),
      forceQuoteDelimiter: delimiter,
      start: span.start,
      end: isFollowedByCloser ? cursor + 1 : cursor,
    }
  }
  let start = cursor
  while (isWordChar(text.charAt(start - 1))) start--
  return { prefix: text.slice(start, cursor), start, end: cursor }
}

/** The names joined by dots to the one that is being typed, on the same line; `last` is the token before it. */
const readQualifiers = (tokens: CompletionToken[], last: number, lineStart: number): string[] => {
  const parts: string[] = []
  for (let dot = last; parts.length < 2 && isSymbol(tokens[dot], '.'); dot -= 2) {
    const name = tokens[dot - 1]
    if (name?.kind !== 'ident' || name.start < lineStart) break
    parts.unshift(name.value)
  }
  return parts
}

const isInsertColumnList = (before: CompletionToken[], inside: CompletionToken[]): boolean =>
  before.some((token, at) => isKeyword(token, 'INSERT') && isKeyword(before[at + 1], 'INTO')) &&
  !before.some((token) => isKeyword(token, 'VALUES')) &&
  !inside.some((token) => isKeyword(token, 'SELECT'))

/** Walks back to the last clause word in the cursor's own parentheses. */
const classifyClause = (tokens: CompletionToken[], last: number): CursorContext['clauseKind'] => {
  let isTableClause = false
  let closed = 0
  for (let at = last; at >= 0; at--) {
    const token = tokens[at]
    if (isSymbol(token, ')')) closed++
    else if (isSymbol(token, '(')) {
      if (closed === 0) {
        const isColumnList = isInsertColumnList(tokens.slice(0, at), tokens.slice(at + 1, last + 1))
        return isTableClause && !isColumnList ? 'from_join' : 'column_expr'
      }
      closed--
    } else if (token?.kind === 'ident' && closed === 0 && !isTableClause) {
      if (EXPRESSION_CLAUSES.has(token.upper)) return 'column_expr'
      isTableClause = TABLE_CLAUSES.has(token.upper)
    }
  }
  return isTableClause ? 'from_join' : 'column_expr'
}

export const analyzeCursorContext = (
  stmtText: string,
  stmtStartOffset: number,
  localCursor: number,
  tokensBeforeCursor: CompletionToken[],
): CursorContext => {
  const name = readPartialName(stmtText, localCursor, tokensBeforeCursor.at(-1))
  const last = tokensBeforeCursor.findLastIndex((token) => token.end <= name.start)
  return {
    prefix: name.prefix,
    forceQuoteDelimiter: name.forceQuoteDelimiter,
    dotParts: readQualifiers(tokensBeforeCursor, last, stmtText.lastIndexOf('\n', name.start - 1) + 1),
    replaceStartOffset: stmtStartOffset + name.start,
    replaceEndOffset: stmtStartOffset + name.end,
    clauseKind: classifyClause(tokensBeforeCursor, last),
  }
}

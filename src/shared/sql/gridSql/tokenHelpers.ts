/*
 * Small helpers that classify tokens and compare token indices; they keep no state and accept a
 * missing token, so callers can look past either end of the list.
 */
import type { SqlToken } from '@/shared/sql/tokenizer/tokenizeSql'

export const isIdentOrWord = (token: SqlToken | undefined): boolean =>
  token?.kind === 'word' || token?.kind === 'ident'

/** Whether a keyword stands outside parentheses. */
export const isTopLevelWord = (token: SqlToken | undefined, ...words: string[]): boolean =>
  token?.kind === 'word' && token.depth === 0 && words.includes(token.upper)

/** The smallest of some indices, where -1 stands for none. */
export const firstPositive = (...indices: number[]): number => {
  // Index 0 counts as found despite the name: of -1, 7 and 0 the result is 0.
  const found = indices.filter((index) => index >= 0)
  // Math.min without arguments gives Infinity, so an empty list needs its own answer.
  return found.length === 0 ? -1 : Math.min(...found)
}

export const hasTopLevelOr = (tokens: SqlToken[], startIdx: number, endExclusive: number): boolean =>
  tokens.slice(startIdx, endExclusive).some((token) => isTopLevelWord(token, 'OR'))

import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isNameChar } from './characters'

/** The place behind the characters that belong together from `start` on. */
export const runEnd = (sql: string, start: number, belongs: (char: string) => boolean): number => {
  let end = start
  while (belongs(sql.charAt(end))) end++
  return end
}

/** A line comment ends before its line feed, or with the text. */
export const lineCommentEnd = (sql: string, start: number): number => {
  const end = sql.indexOf('\n', start)
  return end < 0 ? sql.length : end
}

/** The place behind the comment that opens at `start`; nothing when it never closes. */
export const blockCommentEnd = (sql: string, start: number, nests = false): number | undefined => {
  let depth = 1
  for (let at = start + 2; at < sql.length; at++) {
    if (sql.startsWith('*/', at)) {
      at++
      depth--
      if (depth === 0) return at + 1
    } else if (nests && sql.startsWith('/*', at)) {
      at++
      depth++
    }
  }
  return undefined
}

export interface QuoteRules {
  /** The character that closes, where it is not the one that opens. */
  closer?: string
  /** The first closer ends the text, also when another one follows. */
  withoutDoubling?: boolean
  /** A backslash takes the next character into the text. */
  backslashes?: boolean
}

/** The place behind the quoted text or name that opens at `start`; nothing when it never closes. */
export const quotedEnd = (sql: string, start: number, rules: QuoteRules = {}): number | undefined => {
  const closer = rules.closer ?? sql.charAt(start)
  for (let at = start + 1; at < sql.length; at++) {
    const char = sql.charAt(at)
    if (char === '\\' && rules.backslashes) at++
    else if (char === closer) {
      if (rules.withoutDoubling || sql.charAt(at + 1) !== closer) return at + 1
      at++
    }
  }
  return undefined
}

/** Whether an E stands before the quote, which gives a text of the Postgres family backslashes. */
const isEscapeText = (sql: string, start: number, dialect: SqlDialect | undefined): boolean =>
  (dialect === 'postgres' || dialect === 'duckdb') &&
  /^e$/i.test(sql.charAt(start - 1)) &&
  !isNameChar(sql.charAt(start - 2))

const ORACLE_CLOSERS: Partial<Record<string, string>> = { '[': ']', '(': ')', '{': '}', '<': '>' }

/** What closes the text of Oracle's `q'[it's]'`, where such a quote stands at `start`. */
export const oracleCloserAt = (sql: string, start: number): string | undefined => {
  const [, mark] = /(?<![\w$#])n?q'(\S)$/i.exec(sql.slice(Math.max(0, start - 3), start + 2)) ?? []
  return mark && `${ORACLE_CLOSERS[mark] ?? mark}'`
}

const DOLLAR_TAG = /\$(?:[A-Za-z_\x80-\uffff][\w\x80-\uffff]*)?\$/y

/** The tag (`$$`, `$body$`) that opens and closes a text, when one stands at `start`. */
export const dollarTagAt = (sql: string, start: number): string | undefined => {
  DOLLAR_TAG.lastIndex = start
  return DOLLAR_TAG.exec(sql)?.[0]
}

/** The place behind the text that a single quote or a dollar tag opens at `start`; nothing when it never closes. */
export const textEnd = (sql: string, start: number, dialect?: SqlDialect): number | undefined => {
  const closer = (dialect === 'oracle' && oracleCloserAt(sql, start)) || dollarTagAt(sql, start)
  if (closer === undefined)
    return quotedEnd(sql, start, { backslashes: dialect === 'mysql' || isEscapeText(sql, start, dialect) })
  const end = sql.indexOf(closer, start + closer.length)
  return end < 0 ? undefined : end + closer.length
}

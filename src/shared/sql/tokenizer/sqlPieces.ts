import type { SqlDialect } from '@/shared/data/sqlDialect'
import { blockCommentEnd, dollarTagAt, oracleCloserAt, type QuoteRules, quotedEnd } from './spans'

/** A stretch of a text as the server of its dialect reads it. */
export interface SqlPiece {
  kind: 'code' | 'comment' | 'text' | 'name'
  source: string
  /** What stands between the quotes of a text or a name. */
  content: string
}

/** The dialects with texts between dollar tags, and with an E before a text that has backslashes. */
const isPostgresLike = (dialect: SqlDialect): boolean => dialect === 'postgres' || dialect === 'duckdb'

const matchAt = (pattern: RegExp, sql: string, at: number): string | undefined => {
  pattern.lastIndex = at
  return pattern.exec(sql)?.[0]
}

const LINE_COMMENT = /--[^\n]*/y
const POSTGRES_LINE_COMMENT = /--[^\n\r]*/y
/** Two hyphens need a space behind them. The inside of a comment with an exclamation mark runs as code. */
const MYSQL_COMMENT = /(?:--(?![^\0- \x7f])|#)[^\n]*|\/\*M?!\d*|\*\//y

const lineComment = (dialect: SqlDialect): RegExp => {
  if (dialect === 'mysql') return MYSQL_COMMENT
  return isPostgresLike(dialect) ? POSTGRES_LINE_COMMENT : LINE_COMMENT
}

const commentAt = (sql: string, at: number, dialect: SqlDialect): SqlPiece | undefined => {
  if (!'-/#*'.includes(sql.charAt(at))) return undefined
  const nests = dialect === 'tsql' || isPostgresLike(dialect)
  const line = matchAt(lineComment(dialect), sql, at)
  const source = line ?? (sql.startsWith('/*', at) ? sql.slice(at, blockCommentEnd(sql, at, nests)) : '')
  return source ? { kind: 'comment', source, content: source } : undefined
}

const quotedPiece = (
  kind: 'text' | 'name',
  sql: string,
  start: number,
  open: number,
  rules: QuoteRules,
): SqlPiece => {
  const end = quotedEnd(sql, open, rules)
  return { kind, source: sql.slice(start, end), content: sql.slice(open + 1, end && end - 1) }
}

const ORACLE_OPENER = /n?q'\S/iy

const textBetween = (sql: string, start: number, open: string, close: string): SqlPiece | undefined => {
  const end = sql.indexOf(close, start + open.length)
  if (end < 0) return undefined
  const content = sql.slice(start + open.length, end)
  return { kind: 'text', source: sql.slice(start, end + close.length), content }
}

const textAt = (sql: string, at: number, dialect: SqlDialect): SqlPiece | undefined => {
  const char = sql.charAt(at)
  const isMySql = dialect === 'mysql'
  if (char === "'" || (isMySql && char === '"'))
    return quotedPiece('text', sql, at, at, { backslashes: isMySql })
  if (dialect === 'oracle') {
    const open = matchAt(ORACLE_OPENER, sql, at)
    const closer = open && oracleCloserAt(sql, at + open.length - 2)
    return closer ? textBetween(sql, at, open, closer) : undefined
  }
  if (!isPostgresLike(dialect)) return undefined
  if ((char === 'e' || char === 'E') && sql.charAt(at + 1) === "'") {
    return quotedPiece('text', sql, at, at + 1, { backslashes: true })
  }
  const tag = dollarTagAt(sql, at)
  return tag ? textBetween(sql, at, tag, tag) : undefined
}

const NAME_QUOTES: Record<SqlDialect, Partial<Record<string, QuoteRules>>> = {
  tsql: { '"': {}, '[': { closer: ']' } },
  postgres: { '"': {} },
  duckdb: { '"': {}, '`': {} },
  mysql: { '`': {} },
  sqlite: { '"': {}, '`': {}, '[': { closer: ']', withoutDoubling: true } },
  oracle: { '"': {} },
}

const nameAt = (sql: string, at: number, dialect: SqlDialect): SqlPiece | undefined => {
  const rules = NAME_QUOTES[dialect][sql.charAt(at)]
  return rules && quotedPiece('name', sql, at, at, rules)
}

/** The Postgres family has names of any letters; DuckDB reads these spaces as spaces. */
const LETTER = String.raw`[^\0-@[-^\`{-\x7f\s\u200b-\u200d\u2060]`
const WORD = String.raw`${LETTER}(?:[\w$]|${LETTER})*`
const NUMBER = String.raw`0x[\da-f]*|(?:\d[\d.]*|\.\d+)(?:e[+-]?\d*)?`
/**
 * Words and numbers come whole, since a quote, a dollar sign or an E inside one opens nothing. Words that
 * no quote follows come together.
 */
const CODE = new RegExp(String.raw`(?:${WORD}(?!['\w$]|${LETTER})|[\s(),=;]+)+|${WORD}|${NUMBER}|.`, 'isy')

const codeAt = (sql: string, at: number): SqlPiece => {
  const source = matchAt(CODE, sql, at) ?? sql.slice(at)
  return { kind: 'code', source, content: source }
}

/** Cuts a text into its comments, texts and quoted names, and the words, numbers and signs between them. */
export const splitSql = (sql: string, dialect: SqlDialect): SqlPiece[] => {
  const pieces: SqlPiece[] = []
  for (let at = 0; at < sql.length; at += pieces.at(-1)?.source.length ?? sql.length) {
    pieces.push(
      commentAt(sql, at, dialect) ?? textAt(sql, at, dialect) ?? nameAt(sql, at, dialect) ?? codeAt(sql, at),
    )
  }
  return pieces
}

/*
 * Takes SQL text through comment removal, reading and drawing to a query graph. Each stage may
 * throw a Pause, and parseSqlToIr turns it into an empty graph with the message, so callers get a
 * result instead of an error. The finished graph is compared with the statement once more, because
 * the emitter's additions could change its rows.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { KnownTable } from '@/shared/designer/knownTables'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import { quoteIdent } from '@/shared/sql/quoting'
import { splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { drawRows } from './drawRows'
import { drawTables } from './drawTables'
import { findPauseReason } from './findPauseReason'
import { keepsMeaning } from './keepsMeaning'
import { PAUSE_REASONS, Pause } from './pause'
import { collectAndPredicates } from './readExpression'
import { readSelect, type SelectStatement } from './readSelect'
import { Cursor, tokenize } from './tokens'

const stripSqlComments = (sql: string, dialect: SqlDialect): string =>
  splitSql(sql, dialect)
    .map(({ kind, source }) => {
      if (kind !== 'comment') return source
      // What such a comment holds runs on some versions of the server.
      if (dialect === 'mysql' && /^\/\*M?!/.test(source)) throw new Pause('complex')
      return source.startsWith('/*') ? ' ' : ''
    })
    .join('')

/** Rewrites `[Order Details]`, pasted from another dialect, in this one's quotes. Subscripts stay. */
const rewriteBracketIdentifiers = (sql: string, dialect: SqlDialect): string => {
  // Only brackets that are tokens of their own may be rewritten. The pattern below would also
  // match inside a string literal.
  const opens = new Set(tokenize(sql, dialect).flatMap(({ key, start }) => (key === '[' ? start : [])))
  return sql.replace(/(?<![\w)"'\]])\[((?:[^[\]]|\]\])+)\]/g, (bracketed, name: string, start: number) =>
    opens.has(start) ? quoteIdent(name.replaceAll(']]', ']'), dialect) : bracketed,
  )
}

const readStatement = (sql: string, dialect: SqlDialect): SelectStatement => {
  const cursor = new Cursor(sql, dialect)
  const reason = findPauseReason(sql, cursor.tokens)
  if (reason) throw new Pause(reason)
  try {
    return readSelect(cursor)
  } catch (error) {
    const rewritten = rewriteBracketIdentifiers(sql, dialect)
    // A second reading makes sense only after a syntax error, and only if the rewriting changed
    // something.
    if (!(error instanceof Pause && error.reason === 'syntax') || rewritten === sql) throw error
    return readSelect(new Cursor(rewritten, dialect))
  }
}

const drawStatement = (
  statement: SelectStatement,
  dialect: SqlDialect,
  known: KnownTable[],
): QueryGraphIr => {
  const { from, distinct, limit, having } = statement
  if (from.length === 0) throw new Pause('noFrom')
  // `every` is true for an empty list, so the check for `noFrom` has to come first.
  if (from.every(({ source }) => source.kind === 'derived')) throw new Pause('onlyDerived')
  const { tables: cards, joins } = drawTables(from, dialect, known)
  const { tables, columns, extraWhereClauses } = drawRows(statement, cards, dialect, known)
  const havingClauses = collectAndPredicates(having).map(({ text }) => text)
  // Optional keys are left out when unused. The limit is compared with undefined, so a limit of 0
  // is kept.
  const ir: QueryGraphIr = {
    dialect,
    tables,
    joins,
    columns,
    ...(distinct && { distinct }),
    ...(limit !== undefined && { limit }),
    ...(extraWhereClauses.length > 0 && { extraWhereClauses }),
    ...(havingClauses.length > 0 && { havingClauses }),
    visualSync: 'active',
  }
  if (!keepsMeaning(ir, statement)) throw new Pause('complex')
  return ir
}

/** The graph whose SQL returns the same rows as `sql`; where there is none, a paused one that says why. */
export const parseSqlToIr = (
  sql: string,
  dialect: SqlDialect = 'postgres',
  known: KnownTable[] = [],
): QueryGraphIr => {
  const empty = { dialect, tables: [], joins: [], columns: [] }
  try {
    // findPauseReason takes a semicolon at depth 0 for a second statement, so those at the end
    // must go. The lookbehind lets a match start only where a run of them begins.
    const text = stripSqlComments(sql, dialect).replace(/(?<![;\s])[;\s]+$/, '')
    if (!text.trim()) return { ...empty, visualSync: 'active' }
    return drawStatement(readStatement(text, dialect), dialect, known)
  } catch (error) {
    // An unexpected error pauses the graph too, with the general message.
    const syncPausedReason = error instanceof Pause ? error.message : PAUSE_REASONS.complex
    return { ...empty, visualSync: 'paused', syncPausedReason }
  }
}

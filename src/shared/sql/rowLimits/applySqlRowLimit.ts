/*
 * Edits only the clause that findTopLevelLimitClause reports and the white space beside it, by
 * their offsets in the text.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { findTopLevelLimitClause, type SqlLimitClause } from './findTopLevelLimitClause'

const removeClause = (sql: string, { kind, clauseStart, clauseEnd }: SqlLimitClause): string => {
  const before = sql.slice(0, clauseStart).replace(/[ \t]+$/, '')
  const after = sql.slice(clauseEnd)
  // One space replaces the blanks behind TOP, so "distinct top(5)name" becomes "distinct name";
  // before a line break none is added.
  if (kind === 'top') return before + after.replace(/^(?![\r\n])[ \t]*/, ' ')
  const endsStatement = /^\s*;?\s*$/.test(after)
  return (endsStatement ? before.replace(/\r?\n$/, '') : before) + after
}

/** Changes the statement's own row limit, or removes it when all rows are wanted. */
export const applySqlRowLimit = (
  sql: string,
  limit: number,
  dialect?: SqlDialect,
): { sql: string; modified: boolean } => {
  const clause = findTopLevelLimitClause(sql, dialect)
  // Negated so that NaN means all rows too, like 0 and negative numbers.
  const isAllRows = !(limit > 0)
  if (!clause || (isAllRows && !clause.canRemoveForAll)) return { sql, modified: false }
  if (isAllRows) return { sql: removeClause(sql, clause), modified: true }

  const { numberStart, numberEnd } = clause
  const changed = sql.slice(0, numberStart) + Math.floor(limit) + sql.slice(numberEnd)
  return { sql: changed, modified: changed !== sql }
}

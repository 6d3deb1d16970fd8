import type { SqlDialect } from '@/shared/data/sqlDialect'
import { detectSqlRowLimit } from '@/shared/sql/rowLimits/findTopLevelLimitClause'
import { lowerSqlRowLimit } from '@/shared/sql/rowLimits/lowerSqlRowLimit'
import { isTopLevelWord, isWord, tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'

/** Without the semicolons at the end, and the comments between and after them. */
const trimEnd = (sql: string, dialect: SqlDialect): string =>
  sql.slice(0, tokenizeSql(sql, dialect).findLast(({ text }) => text !== ';')?.end).trim()

const hasTopLevel = (sql: string, dialect: SqlDialect, ...words: string[]): boolean =>
  tokenizeSql(sql, dialect).some((token) => isTopLevelWord(token, ...words))

const capTsql = (sql: string, cap: number): string => {
  const tokens = tokenizeSql(sql, 'tsql')
  const has = (...words: string[]) => hasTopLevel(sql, 'tsql', ...words)
  const select = tokens.findIndex((token) => isTopLevelWord(token, 'SELECT'))
  if (has('TOP', 'OFFSET')) return sql
  const beforeTop = tokens[isWord(tokens[select + 1], 'DISTINCT', 'ALL') ? select + 1 : select]
  if (select >= 0 && beforeTop && !has('UNION', 'INTERSECT', 'EXCEPT')) {
    return `${sql.slice(0, beforeTop.end)} TOP (${cap})${sql.slice(beforeTop.end)}`
  }
  // A derived table can hold neither WITH nor ORDER BY.
  if (isWord(tokens[0], 'WITH') || has('ORDER')) return sql
  return `SELECT TOP (${cap}) * FROM (\n${sql}\n) AS [_all_fed_src]`
}

/** Words that begin the query's own limit, or a lock. */
const NO_LIMIT_AFTER = ['LIMIT', 'OFFSET', 'FETCH', 'FOR', 'LOCK']

/** Saves the server the rows beyond the cap. If a query can't be capped, only the page size limits it. */
export const wrapSourceSqlWithRowBudget = (text: string, dialect: SqlDialect, cap: number): string => {
  const sql = trimEnd(text, dialect)
  if (detectSqlRowLimit(sql, dialect) !== null) return lowerSqlRowLimit(sql, cap, dialect)
  if (dialect === 'tsql') return capTsql(sql, cap)
  // MariaDB takes the rows of a derived table in any order, and the cap would cut the wrong ones.
  if (dialect === 'mysql' && hasTopLevel(sql, dialect, 'ORDER'))
    return hasTopLevel(sql, dialect, ...NO_LIMIT_AFTER) ? sql : `${sql}\nLIMIT ${cap}`
  const wrapped = `SELECT * FROM (\n${sql}\n)`
  if (dialect === 'oracle') return `${wrapped} FETCH NEXT ${cap} ROWS ONLY`
  return `${wrapped} AS ${dialect === 'mysql' ? '`_all_fed_src`' : '"_all_fed_src"'} LIMIT ${cap}`
}

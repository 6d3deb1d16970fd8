import type { SqlDialect } from '@/shared/data/sqlDialect'
import { lexSqlOutsideLiterals } from '@/shared/sql/parameters/lexSqlOutsideLiterals'
import { isTopLevelWord, type SqlToken } from '@/shared/sql/tokenizer/tokenizeSql'
import type { TopLevelClauses } from './topLevelClauses'

/** The places of the line breaks that belong to a text or a quoted name, whose value they are part of. */
const findQuotedBreaks = (sql: string, tokens: SqlToken[], dialect: SqlDialect): Set<number> => {
  const quoted = [
    ...lexSqlOutsideLiterals(sql, dialect).filter(({ kind }) => kind === 'string'),
    ...tokens.filter(({ kind }) => kind === 'ident'),
  ]
  return new Set(
    quoted.flatMap(({ text, start }) =>
      [...text.matchAll(/\n/g)].map((lineBreak) => start + lineBreak.index),
    ),
  )
}

/**
 * The statement as a derived table with a condition and an order of its own. Its ORDER BY goes, unless
 * a row limit depends on it.
 */
export const wrapStatement = (
  sql: string,
  tokens: SqlToken[],
  { outerSelectIdx, orderByIdx, hasTopOrLimit, trailingStart }: TopLevelClauses,
  dialect: SqlDialect,
  /** What follows the derived table, a line each. */
  clauses: string[],
): string => {
  // SQL Server allows WITH only in front of the whole statement.
  const keepsWith = dialect === 'tsql' && isTopLevelWord(tokens[0], 'WITH')
  const start = keepsWith ? (tokens[outerSelectIdx]?.start ?? 0) : 0
  const orderBy = hasTopOrLimit ? undefined : tokens[orderByIdx]
  const quotedBreaks = findQuotedBreaks(sql, tokens, dialect)
  const inner = sql
    .slice(start, orderBy?.start ?? trailingStart)
    .trimEnd()
    .replace(/\n/g, (lineBreak, at: number) => (quotedBreaks.has(start + at) ? lineBreak : `${lineBreak}  `))
  // Oracle takes no bare name that begins with an underscore, and no AS.
  const closing = dialect === 'oracle' ? ') "_q"' : ') AS _q'
  return (
    [`${sql.slice(0, start)}SELECT *`, 'FROM (', `  ${inner}`, closing, ...clauses].join('\n') +
    sql.slice(trailingStart)
  )
}

import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isTopLevelWord, type SqlToken } from '@/shared/sql/tokenizer/tokenizeSql'
import type { TopLevelClauses } from './topLevelClauses'

/** The places of the line breaks that belong to a text or a quoted name, whose value they are part of. */
const findQuotedBreaks = (tokens: SqlToken[]): Set<number> =>
  new Set(tokens.flatMap(({ text, start }) => [...text.matchAll(/\n/g)].map(({ index }) => start + index)))

interface Wrapper {
  /** What follows the table, a line each. */
  clauses: string[]
  /** Names for all columns, where the statement may give one name to several, or none to one. */
  columnNames?: string[]
}

/**
 * Selects from the statement with a new condition and order. The statement's own ORDER BY is dropped, unless
 * a row limit depends on it.
 */
export const wrapStatement = (
  sql: string,
  tokens: SqlToken[],
  { outerSelectIdx, orderByIdx, hasTopOrLimit, endIdx }: TopLevelClauses,
  dialect: SqlDialect,
  { clauses, columnNames }: Wrapper,
): string => {
  // SQL Server allows WITH only in front of the whole statement.
  const keepsWith = (dialect === 'tsql' || columnNames) && isTopLevelWord(tokens[0], 'WITH')
  const start = keepsWith ? (tokens[outerSelectIdx]?.start ?? 0) : 0
  const end = tokens[endIdx]?.end ?? sql.length
  const orderBy = hasTopOrLimit ? undefined : tokens[orderByIdx]
  const quotedBreaks = findQuotedBreaks(tokens)
  const inner = sql
    .slice(start, orderBy?.start ?? end)
    .trimEnd()
    .replace(/\n/g, (lineBreak, at: number) => (quotedBreaks.has(start + at) ? lineBreak : `${lineBreak}  `))
  const head = sql.slice(0, start)
  // Oracle takes no bare name that begins with an underscore, and no AS.
  const name = dialect === 'oracle' ? '"_q"' : '_q'
  const as = dialect === 'oracle' ? '' : 'AS '
  const lines = columnNames
    ? [
        `${head ? `${head.trimEnd()}, ` : 'WITH '}${name} (${columnNames.join(', ')}) AS (`,
        `  ${inner}`,
        ')',
        'SELECT *',
        `FROM ${name}`,
      ]
    : [`${head}SELECT *`, 'FROM (', `  ${inner}`, `) ${as}${name}`]
  return [...lines, ...clauses].join('\n') + sql.slice(end)
}

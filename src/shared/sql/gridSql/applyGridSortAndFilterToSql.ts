import { quoteIdent } from '@/shared/sql/quoting'
import { isSingleSelectStatement } from '@/shared/sql/rowLimits/isSingleSelectStatement'
import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import { filteredColumns, type GridSqlOptions, writeOrderBy, writePredicates } from './gridClauses'
import { parseSelectProjections } from './parseSelectProjections'
import { spliceStatement } from './spliceStatement'
import { analyzeTopLevelClauses } from './topLevelClauses'
import { wrapStatement } from './wrapStatement'

/**
 * The statement that gives what the grid shows, for all rows of the database: sorted and filtered in
 * place, or wrapped where a filter can't reach its column. Anything but one SELECT stays as it is.
 */
export const applyGridSortAndFilterToSql = (
  baseSql: string,
  options: GridSqlOptions,
): { sql: string; modified: boolean } => {
  const unchanged = { sql: baseSql, modified: false }
  const { dialect, columns } = options
  const filtered = filteredColumns(options)
  const isFiltered = filtered.length > 0
  const isSorted = options.sorting.length > 0
  if (!isFiltered && !isSorted) return unchanged

  const tokens = tokenizeSql(baseSql, dialect)
  if (!isSingleSelectStatement(tokens)) return unchanged
  const clauses = analyzeTopLevelClauses(tokens, baseSql.length, dialect)
  if (!clauses) return unchanged
  const { outerSelectIdx, fromIdx, groupByIdx, havingIdx, hasSetOp, hasJoin } = clauses

  const quoted = (name: string) => quoteIdent(name, dialect)
  const projectionOf = parseSelectProjections(baseSql, tokens, outerSelectIdx, fromIdx, columns)
  const isReachable = (name: string) => projectionOf(name)?.isSimpleColumnRef ?? !hasJoin
  // Elsewhere the name that the server gives to an expression can't be used in the statement itself.
  const sortsByAnyName = dialect === 'postgres' || dialect === 'mysql'
  const ownName = (name: string) => {
    const projection = projectionOf(name)
    const isNameless = projection?.kind === 'unnamed' && !sortsByAnyName
    return projection?.isSimpleColumnRef || isNameless ? projection.expr : quoted(name)
  }

  const hasOwnRows = fromIdx >= 0 && groupByIdx < 0 && havingIdx < 0 && !hasSetOp
  const sql =
    isFiltered && !(hasOwnRows && filtered.every(isReachable))
      ? wrapStatement(baseSql, tokens, clauses, dialect, [
          `WHERE ${writePredicates(options, quoted)}`,
          ...(isSorted ? [writeOrderBy(options, quoted)] : []),
        ])
      : spliceStatement(baseSql, tokens, clauses, {
          predicates: isFiltered ? writePredicates(options, ownName) : undefined,
          // The rows of a UNION are known by their output names alone.
          orderBy: isSorted ? writeOrderBy(options, hasSetOp ? quoted : ownName) : undefined,
        })
  return { sql, modified: sql !== baseSql }
}

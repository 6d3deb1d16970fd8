import { nameByPlace } from '@/shared/data/disambiguateColumnNames'
import { asSortKey } from '@/shared/sql/comparableColumn'
import { quoteIdent } from '@/shared/sql/quoting'
import { isSingleSelectStatement } from '@/shared/sql/rowLimits/isSingleSelectStatement'
import { sameName } from '@/shared/sql/sameName'
import { isTopLevelWord, tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import { unquoteSqlIdentifier } from '@/shared/sql/unquoteSqlIdentifier'
import { filteredColumns, type GridSqlOptions, typeOf, writeOrderBy, writePredicates } from './gridClauses'
import { parseSelectProjections } from './parseSelectProjections'
import { spliceStatement } from './spliceStatement'
import { analyzeTopLevelClauses } from './topLevelClauses'
import { wrapStatement } from './wrapStatement'

const baseOf = (numbered: string): string => numbered.replace(/_\d+$/, '')

/** Whether another column may have the same name in the statement: a result calls the second `id` `id_2`. */
const sharesName = (name: string, names: string[]): boolean =>
  names.some((other) => other !== name && (sameName(baseOf(name), other) || sameName(baseOf(other), name)))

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
  const clauses = analyzeTopLevelClauses(tokens, dialect)
  if (!clauses) return unchanged
  const { outerSelectIdx, fromIdx, groupByIdx, havingIdx, hasSetOp, hasJoin, hasOffset } = clauses

  const names = columns.map(({ name }) => name)
  const quoted = (name: string) => quoteIdent(name, dialect)
  const projectionOf = parseSelectProjections(baseSql, tokens, outerSelectIdx, fromIdx, columns)
  // No two columns of one table have the same name.
  const isPlainStar = !hasJoin && tokens[outerSelectIdx + 1]?.text === '*' && fromIdx === outerSelectIdx + 2
  /** Whether the statement may call another column the same, or this one nothing. */
  const isUnclear = (name: string) =>
    !isPlainStar && (sharesName(name, names) || name === nameByPlace(names.indexOf(name)))
  const isReachable = (name: string) =>
    projectionOf(name)?.isSimpleColumnRef ?? (!hasJoin && !isUnclear(name))
  // Other servers name an expression without an alias, but don't accept that name in the statement itself.
  const sortsByAnyName = dialect === 'postgres' || dialect === 'mysql'
  const ownName = (name: string) => {
    const projection = projectionOf(name)
    const isNameless = projection?.kind === 'unnamed' && !sortsByAnyName
    return projection?.isSimpleColumnRef || isNameless ? projection.expr : quoted(name)
  }

  /** Whether ORDER BY would read a name as another output: `total` in `SELECT net total, total gross`. */
  const meansAnother = (expr: string, name: string) =>
    names.some((other) => other !== name && sameName(baseOf(other), unquoteSqlIdentifier(expr)))

  const sortKey = (name: string) => {
    const projection = projectionOf(name)
    // A UNION can be sorted only by its output names.
    const expr = !hasSetOp && projection?.isSimpleColumnRef ? projection.expr : undefined
    if (expr === undefined ? isUnclear(name) : meansAnother(expr, name))
      return String(names.indexOf(name) + 1)
    return expr ?? (hasSetOp ? quoted(name) : ownName(name))
  }

  // A condition before an OFFSET would have it skip other rows.
  const hasOwnRows = fromIdx >= 0 && groupByIdx < 0 && havingIdx < 0 && !hasSetOp && !hasOffset
  // DuckDB groups by the expressions that it finds in the SELECT, not by what an ORDER BY makes of them.
  const groupsByAll = isTopLevelWord(tokens[groupByIdx + 2], 'ALL')
  /** An output's name or position can be sorted by, but not be part of an expression. */
  const isSortable = ({ id }: { id: string }) =>
    asSortKey(id, typeOf(options, id), dialect) === id ||
    (!hasSetOp && !groupsByAll && isReachable(id) && !/^\d+$/.test(sortKey(id)))
  const sql =
    (isFiltered && !(hasOwnRows && filtered.every(isReachable))) || !options.sorting.every(isSortable)
      ? wrapStatement(baseSql, tokens, clauses, dialect, {
          clauses: [
            ...(isFiltered ? [`WHERE ${writePredicates(options, quoted)}`] : []),
            ...(isSorted ? [writeOrderBy(options, quoted)] : []),
          ],
          columnNames: names.some(isUnclear) ? names.map(quoted) : undefined,
        })
      : spliceStatement(baseSql, tokens, clauses, {
          predicates: isFiltered ? writePredicates(options, ownName) : undefined,
          orderBy: isSorted ? writeOrderBy(options, sortKey) : undefined,
        })
  return { sql, modified: sql !== baseSql }
}

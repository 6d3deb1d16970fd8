/*
 * Works out which columns one select-list expression contributes and what type each carries. The
 * token shape decides, tried in order: a star, a leading name with an equals sign, a top-level AS,
 * then a trailing name. A plain reference keeps the column found in the sources, while a computed
 * value gets the placeholder type EXPR. An expression without a usable name gives an empty list,
 * so callers can flatten the results.
 */
import { sameName } from '@/shared/sql/sameName'
import { type ResolvedColumn, statementColumn } from './resolvedColumn'
import { topLevelPlaces } from './selectList'
import { findScope, type TableScope } from './tableScope'
import { type CompletionToken, isKeyword, isName, isSymbol } from './tokenizeSql'

const columnOf = (scope: TableScope | undefined, name: string): ResolvedColumn | undefined =>
  scope?.columns.find((column) => sameName(column.name, name))

/** The source column that `o.id` or a bare `id` names. */
const referencedColumn = (
  reference: CompletionToken[],
  sources: TableScope[],
): ResolvedColumn | undefined => {
  const [first, second, third] = reference
  if (first?.kind !== 'ident') return undefined
  // A bare name may exist in several sources; the first source in text order wins.
  if (reference.length === 1) return sources.flatMap((source) => columnOf(source, first.value) ?? [])[0]
  const isQualified = reference.length === 3 && isSymbol(second, '.') && third?.kind === 'ident'
  return isQualified ? columnOf(findScope(sources, first.value), third.value) : undefined
}

/** The columns that one expression of a select list gives, drawn from the SELECT's own sources. */
export const columnsOfExpression = (
  expression: CompletionToken[],
  sources: TableScope[],
  sourceName: string,
): ResolvedColumn[] => {
  const [first, second] = expression
  const last = expression.at(-1)

  if (isSymbol(last, '*')) {
    // With o.* three tokens narrow the star to one source; an unknown qualifier gives no columns.
    const isQualified = expression.length === 3 && first && isSymbol(second, '.')
    const starred = isQualified ? [findScope(sources, first.value)] : sources
    return starred.flatMap((source) => source?.columns ?? [])
  }
  // SQL Server also names a column with `total = price * quantity`.
  if (expression.length > 2 && first?.kind === 'ident' && isSymbol(second, '=')) {
    return [statementColumn(first.value, 'EXPR', sourceName)]
  }
  // The last top-level AS counts, so CAST(x AS int) AS y is named y.
  const as = topLevelPlaces(expression, (token) => isKeyword(token, 'AS')).at(-1)
  const name = as === undefined ? undefined : expression[as + 1]
  if (name?.kind === 'ident') {
    // An AS at index 3 leaves room for o.total in front of it. In a + b AS x the middle token is
    // no dot, so x stays EXPR.
    const source = as === 3 ? referencedColumn(expression.slice(0, 3), sources) : undefined
    return [statementColumn(name.value, source?.dataType ?? 'EXPR', sourceName)]
  }
  // COUNT(*) ends in a parenthesis and 3 is a number, so neither gives a column.
  if (!isName(last)) return []
  return [referencedColumn(expression, sources) ?? statementColumn(last.value, 'EXPR', sourceName)]
}

/*
 * Reads the WITH clause at the head of a statement into a map from lower-case name to columns. It
 * walks the tokens once and hands each body to the projection reader together with the map filled
 * so far. When the syntax breaks off, the entries already read are kept.
 */
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { extractProjectedColumnsFromSelect } from './extractTableScopes'
import { type ResolvedColumn, statementColumn } from './resolvedColumn'
import type { CteMap } from './tableScope'
import { type CompletionToken, findMatchingCloseParen, isKeyword, isName, isSymbol } from './tokenizeSql'

/** The common table expressions of a statement; each may read those before it. */
export const extractCtes = (tokens: CompletionToken[], catalog: SchemaCatalog | undefined): CteMap => {
  const ctes = new Map<string, ResolvedColumn[]>()
  if (!isKeyword(tokens[0], 'WITH')) return ctes

  let at = isKeyword(tokens[1], 'RECURSIVE') ? 2 : 1
  const skip = (keyword: string): boolean => {
    const isThere = isKeyword(tokens[at], keyword)
    if (isThere) at++
    return isThere
  }

  for (let name = tokens[at]; isName(name); name = tokens[at]) {
    const cteName = name.value
    at++
    let columns: ResolvedColumn[] | undefined
    if (isSymbol(tokens[at], '(')) {
      const close = findMatchingCloseParen(tokens, at)
      const names = tokens.slice(at + 1, close).filter((token) => token.kind === 'ident')
      // An explicit column list replaces the body's own names, and its columns get the type CTE
      // because they aren't matched to the body's expressions.
      columns = names.map((token) => statementColumn(token.value, 'CTE', cteName))
      at = close + 1
    }
    if (!skip('AS')) break
    skip('NOT')
    skip('MATERIALIZED')
    if (!isSymbol(tokens[at], '(')) break

    const close = findMatchingCloseParen(tokens, at)
    const body = tokens.slice(at + 1, close)
    columns ??= extractProjectedColumnsFromSelect(body, cteName, undefined, catalog, ctes)
    // Stored after the body is read, so a body that names its own expression doesn't find it here.
    ctes.set(cteName.toLowerCase(), columns)
    if (!isSymbol(tokens[close + 1], ',')) break
    at = close + 2
  }
  return ctes
}

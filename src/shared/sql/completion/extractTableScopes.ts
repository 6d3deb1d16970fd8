/*
 * Finds the tables, views, common table expressions and derived tables that a token list reads
 * from, with their columns. Scanning and projection call each other: a derived table's body is
 * projected, which scans that body's own sources, so nesting is followed to any depth. Each reader
 * returns the place behind what it consumed, and the scan resumes there. The common table
 * expressions must be read beforehand and passed in.
 */
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { lookupCatalogTable } from './catalogIndex'
import { columnsOfExpression } from './columnsOfExpression'
import { type ResolvedColumn, tableToResolvedColumns } from './resolvedColumn'
import { readSelectList } from './selectList'
import type { CteMap, TableScope } from './tableScope'
import { type CompletionToken, findMatchingCloseParen, isKeyword, isName, isSymbol } from './tokenizeSql'

/** The columns that the first SELECT of a query gives to those who read the query as a table. */
export const extractProjectedColumnsFromSelect = (
  tokens: CompletionToken[],
  sourceName: string,
  alias: string | undefined,
  catalog: SchemaCatalog | undefined,
  knownCtes: CteMap,
): ResolvedColumn[] => {
  const { expressions, rest } = readSelectList(tokens)
  const sources = extractTableScopes(rest, catalog, knownCtes)
  const columns = new Map<string, ResolvedColumn>()
  for (const column of expressions.flatMap((each) => columnsOfExpression(each, sources, sourceName))) {
    const key = column.name.toLowerCase()
    // The first of several equal names wins, in any letter case: o.total, o.TOTAL gives one
    // column.
    if (columns.has(key)) continue
    // The column is copied and now belongs to the query, not to the table it came from. Without an
    // alias it keeps the one it had inside.
    columns.set(key, { ...column, sourceName, sourceAlias: alias ?? column.sourceAlias })
  }
  return [...columns.values()]
}

/** An alias, with AS or without, and the place behind it. */
const readAlias = (tokens: CompletionToken[], at: number): { alias?: string; next: number } => {
  const start = isKeyword(tokens[at], 'AS') ? at + 1 : at
  const token = tokens[start]
  // A keyword isn't taken for an alias, so in FROM t WHERE the scan resumes at WHERE.
  return isName(token) ? { alias: token.value, next: start + 1 } : { next: start }
}

/** The parts of a dotted name, and the place behind it. */
const readDottedName = (tokens: CompletionToken[], at: number): { parts: string[]; next: number } => {
  const parts: string[] = []
  let next = at
  for (let part = tokens[at]; part?.kind === 'ident'; part = tokens[next + 1]) {
    // The first part takes one token, each later one a dot and a name: sales.orders at 5 moves
    // next to 6, then to 8.
    next += parts.length === 0 ? 1 : 2
    parts.push(part.value)
    if (!isSymbol(tokens[next], '.')) break
  }
  return { parts, next }
}

interface SourceReading {
  scope?: TableScope
  next: number
}

const readDerivedTable = (
  tokens: CompletionToken[],
  open: number,
  catalog: SchemaCatalog | undefined,
  ctes: CteMap,
): SourceReading => {
  const close = findMatchingCloseParen(tokens, open)
  const { alias, next } = readAlias(tokens, close + 1)
  // The place behind the parenthesis is returned even without an alias, so the scan doesn't pick
  // up the inner tables as sources of their own.
  if (!alias) return { next }
  const query = tokens.slice(open + 1, close)
  const columns = extractProjectedColumnsFromSelect(query, alias, alias, catalog, ctes)
  return { scope: { alias, tableName: alias, kind: 'subquery', columns }, next }
}

const readSource = (
  tokens: CompletionToken[],
  at: number,
  catalog: SchemaCatalog | undefined,
  ctes: CteMap,
): SourceReading => {
  if (isSymbol(tokens[at], '(')) return readDerivedTable(tokens, at, catalog, ctes)
  if (!isName(tokens[at])) return { next: at }

  const dotted = readDottedName(tokens, at)
  // Reversed, the table comes first and its schema second; parts further left are ignored.
  const [tableName = '', schemaName] = dotted.parts.toReversed()
  const { alias, next } = readAlias(tokens, dotted.next)

  // A common table expression has no schema, so a qualified name goes straight to the catalog.
  const cteColumns = schemaName === undefined ? ctes.get(tableName.toLowerCase()) : undefined
  if (cteColumns) {
    // Copies keep the shared map unchanged when the same expression is read twice under different
    // aliases.
    const columns = cteColumns.map((column) => ({ ...column, sourceName: tableName, sourceAlias: alias }))
    return { scope: { alias, tableName, kind: 'cte', columns }, next }
  }
  const table = lookupCatalogTable(catalog, tableName, schemaName)
  if (!table) return { next }
  const { name, schema, kind } = table
  return {
    scope: { alias, tableName: name, schema, kind, columns: tableToResolvedColumns(table, alias) },
    next,
  }
}

/** Every source that the statement draws rows from, at any depth, in the order of the text. */
export const extractTableScopes = (
  tokens: CompletionToken[],
  catalog: SchemaCatalog | undefined,
  ctes: CteMap,
): TableScope[] => {
  const scopes: TableScope[] = []
  let at = 0
  while (at < tokens.length) {
    const token = tokens[at]
    const isFrom = isKeyword(token, 'FROM')
    // SELECT … INTO names a target and not a source, so INTO counts behind INSERT alone.
    const isInsert = isKeyword(token, 'INTO') && tokens[at - 1]?.upper === 'INSERT'
    at++
    if (!isFrom && !isInsert && !isKeyword(token, 'JOIN') && !isKeyword(token, 'UPDATE')) continue

    for (let hasMore = true; hasMore; ) {
      const { scope, next } = readSource(tokens, at, catalog, ctes)
      if (scope) scopes.push(scope)
      // The comma list is followed for FROM only. The keyword or comma has already been passed, so
      // the loop moves on even when readSource consumes nothing.
      hasMore = isFrom && isSymbol(tokens[next], ',')
      at = hasMore ? next + 1 : next
    }
  }
  return scopes
}

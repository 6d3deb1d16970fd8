/*
 * Gathers everything that can be offered inside an expression. The sort prefixes rank the groups:
 * columns in scope start with 0, aliases and source names with 1, columns of other tables with 2,
 * then functions, other tables and keywords with 30 to 32. The names in scope are collected once
 * and keep both walks through the catalog from offering those tables again.
 */
import { indexOfCatalog } from './catalogIndex'
import type { Suggestion } from './completionItem'
import type { CompletionSite } from './completionSite'
import { columnSortRank, tableToResolvedColumns } from './resolvedColumn'
import { suggestScopeColumns, suggestScopeNames } from './scopeSuggestions'
import { suggestColumn, suggestKeywords, suggestName, suggestTable } from './suggestions'
import { EXPR_KEYWORDS, SQL_FUNCTIONS } from './vocabulary'

/** A large catalog must not flood the list. */
const limitOfOtherColumns = ({ cursor, scopes }: CompletionSite): number => {
  // Typed letters already narrow the list, so more may pass; without them, 60 columns follow those
  // in scope, or 150 when nothing is in scope.
  if (cursor.prefix !== '') return 200
  return scopes.length === 0 ? 150 : 60
}

/** Columns of tables that the statement doesn't read. */
const suggestOtherColumns = (site: CompletionSite, namesInScope: Set<string>): Suggestion[] => {
  const { inCatalogOrder, columnNames } = indexOfCatalog(site.catalog)
  // Tests every entry of `columnNames` once up front. The ids of a table point into this array, so
  // a table without a matching column is skipped before its columns are converted.
  const isMatch = site.cursor.prefix === '' ? undefined : columnNames.map((name) => site.matches(name))
  const suggestions: Suggestion[] = []
  let left = limitOfOtherColumns(site)

  for (const { table, lowerName, columnNameIds } of inCatalogOrder) {
    if (namesInScope.has(lowerName)) continue
    if (isMatch && !columnNameIds.some((id) => isMatch[id])) continue
    for (const column of tableToResolvedColumns(table)) {
      const { name } = column
      if (!site.matches(name)) continue
      if (site.isNew('other column', `${table.name}:${name}`)) {
        // Gives `20_id_orders` for a primary key `id` of orders, so within a rank equal column
        // names of different tables stand together.
        const sortText = `2${columnSortRank(column)}_${name.toLowerCase()}_${lowerName}`
        const suggestion = suggestColumn(site, column, sortText, `${name} ${table.name}.${name}`)
        suggestion.isOutside = true
        suggestions.push(suggestion)
      }
      // Counts every matching column, even one that `isNew` turned down, so the limit also bounds
      // the work.
      left--
      if (left === 0) return suggestions
    }
  }
  return suggestions
}

const suggestOtherTables = (site: CompletionSite, namesInScope: Set<string>): Suggestion[] =>
  indexOfCatalog(site.catalog)
    .inNameOrder.filter(
      ({ table, lowerName }) =>
        !namesInScope.has(lowerName) && site.matches(table.name) && site.isNew('table', table.fullName),
    )
    .map((indexed) => {
      const suggestion = suggestTable(site, indexed, `31_${indexed.lowerName}`, indexed.table.name)
      suggestion.isOutside = true
      return suggestion
    })

const suggestFunctions = ({ matches }: CompletionSite): Suggestion[] =>
  SQL_FUNCTIONS.filter(({ name }) => matches(name)).map(({ name, detail }) =>
    suggestName('function', name, detail, '30'),
  )

/** What can stand in an expression: what the statement reads first, then the rest of the catalog. */
export const suggestExpressions = (site: CompletionSite): Suggestion[] => {
  const namesInScope = new Set(site.scopes.map((scope) => scope.tableName.toLowerCase()))
  return [
    ...suggestScopeColumns(site),
    ...suggestScopeNames(site),
    ...suggestOtherColumns(site, namesInScope),
    ...suggestFunctions(site),
    ...suggestOtherTables(site, namesInScope),
    ...suggestKeywords(site, EXPR_KEYWORDS, '32'),
  ]
}

/*
 * Offers what the statement's own sources bring along: their columns, aliases and names. Column
 * names are compared across all sources first, because a name that several have must be shown and
 * inserted with its source in front. The sort prefixes put columns (0 and a key rank) ahead of
 * aliases (10) and source names (11).
 */
import type { Suggestion } from './completionItem'
import type { CompletionSite, NameOrigin } from './completionSite'
import { columnSortRank } from './resolvedColumn'
import { formatPosition, suggestColumn, suggestName } from './suggestions'
import type { TableScope } from './tableScope'

/** The lower-case names of the columns that more than one source has. */
const findAmbiguousNames = (scopes: TableScope[]): Set<string> => {
  const seen = new Set<string>()
  const ambiguous = new Set<string>()
  for (const { columns } of scopes) {
    // The set drops repeats within one source, so only a name found in two different sources
    // becomes ambiguous.
    const names = new Set(columns.map((column) => column.name.toLowerCase()))
    // With `id` in two sources, the first puts it into `seen` and the second into `ambiguous`; a
    // third changes nothing.
    for (const name of names) (seen.has(name) ? ambiguous : seen).add(name)
  }
  return ambiguous
}

const originOfTableName = ({ kind }: TableScope): NameOrigin =>
  kind === 'cte' || kind === 'subquery' ? 'statement' : 'catalog'

/** The columns of the statement's sources; those that several have carry the source's name. */
export const suggestScopeColumns = (site: CompletionSite): Suggestion[] => {
  const ambiguousNames = findAmbiguousNames(site.scopes)
  return site.scopes.flatMap((scope) => {
    const qualifier = scope.alias ?? scope.tableName
    // An alias is the statement's own word, even when the table behind it comes from the catalog.
    const origin = scope.alias === undefined ? originOfTableName(scope) : 'statement'
    const qualifierText = site.formatQualifier(qualifier, origin)

    return scope.columns.flatMap((column, position) => {
      const { name } = column
      const isAmbiguous = ambiguousNames.has(name.toLowerCase())
      const label = isAmbiguous ? `${qualifier}.${name}` : name
      if (!site.matches(name, label) || !site.isNew('column', `${qualifier}:${name}`)) return []

      // A primary key `id` in first place gives `00_0000_id`, a plain `city` at position 12 gives
      // `02_0012_city`: key rank decides, then the place in the table.
      const sortText = `0${columnSortRank(column)}_${formatPosition(position)}_${label.toLowerCase()}`
      const suggestion = suggestColumn(site, column, sortText, isAmbiguous ? `${name} ${label}` : name)
      if (isAmbiguous) {
        suggestion.label = label
        suggestion.insertText = `${qualifierText}.${suggestion.insertText}`
      }
      return suggestion
    })
  })
}

/** The aliases and names of the statement's sources. */
export const suggestScopeNames = (site: CompletionSite): Suggestion[] =>
  site.scopes.flatMap((scope) => {
    const { alias, tableName, kind, columns } = scope
    const suggestions: Suggestion[] = []
    if (alias !== undefined && site.matches(alias) && site.isNew('alias', alias)) {
      const detail = `Alias → ${tableName} (${columns.length} cols)`
      const suggestion = suggestName('alias', alias, detail, '10', site.formatName(alias, 'statement'))
      suggestions.push({ ...suggestion, filterText: `${alias} ${tableName}` })
    }
    if (site.matches(tableName) && site.isNew('source', tableName)) {
      // A derived table is listed with the kind of a table, while the detail still says subquery.
      const shownKind = kind === 'subquery' ? 'table' : kind
      const insertText = site.formatName(tableName, originOfTableName(scope))
      const detail = `In-Scope ${kind} (${columns.length} cols)`
      suggestions.push(suggestName(shownKind, tableName, detail, '11', insertText))
    }
    return suggestions
  })

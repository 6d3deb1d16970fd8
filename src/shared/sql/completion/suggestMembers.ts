/*
 * Answers what can follow a dot. The name in front is looked up among the statement's sources,
 * then among its common table expressions if it stands alone, then in the catalog, and a hit gives
 * that source's columns. Without a hit, a single name is taken for a schema whose tables are
 * offered.
 */
import { sameName } from '@/shared/sql/sameName'
import { indexOfCatalog, lookupCatalogTable } from './catalogIndex'
import type { Suggestion } from './completionItem'
import type { CompletionSite } from './completionSite'
import { columnSortRank, type ResolvedColumn, tableToResolvedColumns } from './resolvedColumn'
import { formatPosition, suggestColumn, suggestTable } from './suggestions'
import type { TableScope } from './tableScope'

/** The columns behind `name.` or `schema.name.`; nothing when no table goes by that name. */
const reachedColumns = (
  { scopes, ctes, catalog }: CompletionSite,
  name: string,
  schema?: string,
): ResolvedColumn[] | undefined => {
  // A schema missing on either side counts as a match, so `dbo.users.` also finds a source whose
  // scope carries no schema.
  const isNamed = (scope: TableScope) =>
    sameName(scope.tableName, name) && (!schema || !scope.schema || sameName(scope.schema, schema))
  // Aliases of all sources go before table names: with `FROM a b JOIN b c`, `b.` means the columns
  // of a.
  const aliased = schema === undefined ? scopes.find(({ alias }) => sameName(alias, name)) : undefined
  const scope = aliased ?? scopes.find(isNamed)
  if (scope) return scope.columns
  const table = lookupCatalogTable(catalog, name, schema)
  return (schema === undefined && ctes.get(name.toLowerCase())) || (table && tableToResolvedColumns(table))
}

const suggestTablesOfSchema = (site: CompletionSite, schema: string): Suggestion[] =>
  indexOfCatalog(site.catalog)
    .inNameOrder.filter(
      ({ table }) =>
        sameName(table.schema, schema) && site.matches(table.name) && site.isNew('table', table.fullName),
    )
    .map((indexed) => {
      const { kind, name } = indexed.table
      return suggestTable(site, indexed, `${kind === 'view' ? 1 : 0}_${indexed.lowerName}`, name)
    })

/** What can follow the dot behind one or two names. */
export const suggestMembers = (site: CompletionSite): Suggestion[] => {
  // Reversed, the parts sales and orders give orders as the name and sales as the schema; parts
  // further left are ignored.
  const [name = '', schema] = site.cursor.dotParts.toReversed()
  const columns = reachedColumns(site, name, schema)
  // An empty array counts as found, so a source without known columns doesn't fall through to the
  // schema's tables.
  if (!columns) return schema === undefined ? suggestTablesOfSchema(site, name) : []
  return columns.flatMap((column, position) => {
    if (!site.matches(column.name) || !site.isNew('column', column.name)) return []
    const sortText = `${columnSortRank(column)}_${formatPosition(position)}_${column.name.toLowerCase()}`
    return suggestColumn(site, column, sortText, column.name)
  })
}

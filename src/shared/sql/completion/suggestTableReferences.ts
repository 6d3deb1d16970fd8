/*
 * Builds the list for places where a table is expected, from the statement's common table
 * expressions and the catalog. The sort prefixes set the order of the groups: 00 for common table
 * expressions, 01 for tables, 02 for views, 03 for schemas and 10 for keywords.
 */
import { indexOfCatalog } from './catalogIndex'
import type { Suggestion } from './completionItem'
import type { CompletionSite } from './completionSite'
import { suggestKeywords, suggestName, suggestTable } from './suggestions'
import { FROM_JOIN_KEYWORDS } from './vocabulary'

/**
 * The map's keys are lower-case, so the spelling comes from the first column's `sourceName`;
 * without columns, the key has to do.
 */
const suggestCtes = ({ ctes, matches, formatName }: CompletionSite): Suggestion[] =>
  [...ctes]
    .map(([key, columns]) => ({ name: columns[0]?.sourceName ?? key, columns }))
    .filter(({ name }) => matches(name))
    .map(({ name, columns }) =>
      suggestName('cte', name, `CTE (${columns.length} cols)`, '00', formatName(name, 'statement')),
    )

/**
 * The full name takes part in matching and in `filterText`, so its letters find a table too.
 */
const suggestTables = (site: CompletionSite): Suggestion[] =>
  indexOfCatalog(site.catalog)
    .inNameOrder.filter(
      ({ table: { name, fullName } }) => site.matches(name, fullName) && site.isNew('table', fullName),
    )
    .map((indexed) => {
      const { kind, name, fullName } = indexed.table
      const sortText = `${kind === 'view' ? '02' : '01'}_${indexed.lowerName}`
      return suggestTable(site, indexed, sortText, `${name} ${fullName}`)
    })

const suggestSchemas = ({ catalog, matches, isNew, formatName }: CompletionSite): Suggestion[] =>
  (catalog?.schemas ?? [])
    .filter((schema) => matches(schema) && isNew('schema', schema))
    .map((schema) => suggestName('schema', schema, 'Schema', '03', formatName(schema, 'catalog')))

/** What can follow FROM, JOIN and the like. */
export const suggestTableReferences = (site: CompletionSite): Suggestion[] => [
  ...suggestCtes(site),
  ...suggestTables(site),
  ...suggestSchemas(site),
  ...suggestKeywords(site, FROM_JOIN_KEYWORDS, '10'),
]

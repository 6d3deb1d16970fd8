import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatSqlIdentifier, formatTypedIdentifier, type QuoteDelimiter } from '@/shared/sql/identifiers'
import { analyzeCursorContext, type CursorContext } from './analyzeCursorContext'
import { isSearchedSchema } from './catalogIndex'
import type { ActiveStatementSlice } from './extractActiveStatement'
import { extractCtes } from './extractCtes'
import { extractTableScopes } from './extractTableScopes'
import type { CteMap, TableScope } from './tableScope'
import { tokenizeSql } from './tokenizeSql'

/** Whether the typed characters occur in the candidate in their order, in any letter case. */
export const matchesPrefixSubsequence = (candidate: string, prefix: string): boolean => {
  if (prefix === '') return true
  const text = candidate.toLowerCase()
  let at = 0
  for (const char of prefix.toLowerCase()) {
    at = text.indexOf(char, at) + 1
    if (at === 0) return false
  }
  return true
}

/** Who gave an object its name: the catalog, or the statement that introduces it. */
export type NameOrigin = 'catalog' | 'statement'

/** All that is known where the cursor stands. */
export interface CompletionSite {
  cursor: CursorContext
  ctes: CteMap
  scopes: TableScope[]
  catalog: SchemaCatalog | undefined
  /** Whether a name fits what is typed so far. A loose match may also use the qualified name. */
  matches: (name: string, qualifiedName?: string) => boolean
  /** Whether no item for this thing was made yet, in any letter case. */
  isNew: (what: string, name: string) => boolean
  /** The name as the statement has to write it. */
  formatName: (name: string, origin: NameOrigin) => string
  /** The same for a name in front of a dot, which stands outside the quotes that the user opened. */
  formatQualifier: (name: string, origin: NameOrigin) => string
  /** A table or view of the catalog, behind its schema where the bare name would miss it. */
  formatTable: (table: CatalogTable) => string
}

export const readCompletionSite = (
  statement: ActiveStatementSlice,
  catalog: SchemaCatalog | undefined,
  dialect: SqlDialect,
  onlyBegun: boolean,
): CompletionSite => {
  const { text, startOffset, localCursor } = statement
  const tokens = tokenizeSql(text, dialect)
  const lastBeforeCursor = tokens.findLastIndex((token) => token.start < localCursor)
  const tokensBeforeCursor = tokens.slice(0, lastBeforeCursor + 1)
  const cursor = analyzeCursorContext(text, startOffset, localCursor, tokensBeforeCursor)
  const typed = cursor.prefix.toLowerCase()
  const ctes = extractCtes(tokens, catalog)

  // A name that the statement introduces in quotes keeps its letters, like one of the catalog.
  const quotedNames = new Set<string>()
  for (const { raw, value } of tokens) if (raw !== value) quotedNames.add(value)
  const format = (name: string, origin: NameOrigin, quote?: QuoteDelimiter) => {
    const write = origin === 'catalog' || quotedNames.has(name) ? formatSqlIdentifier : formatTypedIdentifier
    return write(name, dialect, quote)
  }
  const formatName = (name: string, origin: NameOrigin) => format(name, origin, cursor.forceQuoteDelimiter)

  const made = new Set<string>()
  const isNew = (what: string, name: string): boolean => {
    const key = `${what}:${name.toLowerCase()}`
    const isFirst = !made.has(key)
    made.add(key)
    return isFirst
  }

  return {
    cursor,
    ctes,
    scopes: extractTableScopes(tokens, catalog, ctes),
    catalog,
    matches: (name, qualifiedName = name) =>
      onlyBegun
        ? name.toLowerCase().startsWith(typed)
        : matchesPrefixSubsequence(qualifiedName, cursor.prefix),
    isNew,
    formatName,
    formatQualifier: format,
    formatTable: ({ schema, name }) => {
      const isReached = cursor.dotParts.length > 0 || !catalog || isSearchedSchema(schema, catalog)
      const table = formatName(name, 'catalog')
      return isReached ? table : `${format(schema, 'catalog')}.${table}`
    },
  }
}

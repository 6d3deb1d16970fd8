import type { IndexedTable } from './catalogIndex'
import type { SqlCompletionKind, Suggestion } from './completionItem'
import type { CompletionSite } from './completionSite'
import { formatColumnDetail, formatColumnDoc } from './describe'
import type { ResolvedColumn } from './resolvedColumn'

// These copy field by field: a spread costs several times as much, and a list has thousands of items.

export const suggestColumn = (
  site: CompletionSite,
  column: ResolvedColumn,
  sortText: string,
  filterText: string,
): Suggestion => ({
  label: column.name,
  insertText: site.formatName(column.name, column.isNamedByStatement ? 'statement' : 'catalog'),
  kind: 'column',
  detail: formatColumnDetail(column),
  documentation: formatColumnDoc(column),
  sortText,
  filterText,
})

export const suggestTable = (
  site: CompletionSite,
  { table, detail, documentation }: IndexedTable,
  sortText: string,
  filterText: string,
): Suggestion => ({
  label: table.name,
  insertText: site.formatTable(table),
  kind: table.kind,
  detail,
  documentation,
  sortText,
  filterText,
})

/** Anything else that goes by a single name. */
export const suggestName = (
  kind: SqlCompletionKind,
  name: string,
  detail: string,
  sortPrefix: string,
  insertText = name,
): Suggestion => ({
  label: name,
  insertText,
  kind,
  detail,
  sortText: `${sortPrefix}_${name.toLowerCase()}`,
  filterText: name,
})

export const suggestKeywords = (site: CompletionSite, keywords: string[], sortPrefix: string): Suggestion[] =>
  keywords
    .filter((keyword) => site.matches(keyword))
    .map((keyword) => suggestName('keyword', keyword, 'SQL Keyword', sortPrefix))

/** Pads a column's position, so that sorting by text keeps the table's order. */
export const formatPosition = (position: number): string => String(position).padStart(4, '0')

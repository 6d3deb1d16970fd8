/*
 * Turns the editor's text and a cursor offset into a sorted completion list. The statement around
 * the cursor is cut out first, then read into a site that carries the cursor's context, the
 * sources in scope and the matching and formatting helpers. One of three suggesters builds the
 * items from that site. The final order comes from the sort texts alone, so a suggester ranks its
 * items through the prefix it writes there.
 */
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { compareTexts } from './catalogIndex'
import type { SqlCompletionItem, Suggestion } from './completionItem'
import { type CompletionSite, readCompletionSite } from './completionSite'
import { extractActiveStatement } from './extractActiveStatement'
import { suggestExpressions } from './suggestExpressions'
import { suggestMembers } from './suggestMembers'
import { suggestTableReferences } from './suggestTableReferences'

interface SqlCompletionRequest {
  /** The editor's whole text. */
  sql: string
  cursorOffset: number
  catalog?: SchemaCatalog
  dialect: SqlDialect
  /** Leaves out the names that hold the typed letters, but don't begin with them. */
  onlyBegun?: boolean
}

export interface SqlCompletionResult {
  items: SqlCompletionItem[]
  /** The stretch of the text that every item replaces. */
  replaceStartOffset: number
  replaceEndOffset: number
  /** The branch that produced the items. */
  contextKind: 'comment_or_string' | 'dot_member' | 'from_join' | 'column_expr'
}

const SUGGESTIONS = {
  dot_member: suggestMembers,
  from_join: suggestTableReferences,
  column_expr: suggestExpressions,
} satisfies Record<string, (site: CompletionSite) => Suggestion[]>

export const getSqlCompletionResult = (params: SqlCompletionRequest): SqlCompletionResult => {
  const { sql, cursorOffset, catalog, dialect, onlyBegun = false } = params
  const statement = extractActiveStatement(sql, cursorOffset, dialect)
  if (statement.inCommentOrString) {
    // `localCursor` counts from the statement's start, so the sum is a position in the whole text.
    const cursor = statement.startOffset + statement.localCursor
    return {
      items: [],
      replaceStartOffset: cursor,
      replaceEndOffset: cursor,
      contextKind: 'comment_or_string',
    }
  }
  const site = readCompletionSite(statement, catalog, dialect, onlyBegun)
  const { dotParts, clauseKind, replaceStartOffset, replaceEndOffset } = site.cursor
  // Names before a dot win over the clause: behind `FROM sales.` the members of sales are wanted,
  // not a fresh table list.
  const contextKind = dotParts.length > 0 ? 'dot_member' : clauseKind

  // The range is written into the suggestion itself, so suggesters must hand over new objects, not
  // shared ones.
  const items = SUGGESTIONS[contextKind](site)
    .map((suggestion) => Object.assign(suggestion, { replaceStartOffset, replaceEndOffset }))
    .sort((one, other) => compareTexts(one.sortText, other.sortText))
  return { items, replaceStartOffset, replaceEndOffset, contextKind }
}

export type SqlCompletionKind =
  'column' | 'table' | 'view' | 'cte' | 'alias' | 'schema' | 'function' | 'keyword'

export interface SqlCompletionItem {
  label: string
  /** Replaces the replace range when the item is accepted. */
  insertText: string
  kind: SqlCompletionKind
  /** One line beside the label. */
  detail: string
  /** Markdown. */
  documentation?: string
  /** The list is ordered by it. */
  sortText: string
  /** What further typing is matched against while the list is open. */
  filterText: string
  /** A column or table that the statement doesn't name. */
  isOutside?: true
  replaceStartOffset: number
  replaceEndOffset: number
}

/** An item before it knows its range. */
export type Suggestion = Omit<SqlCompletionItem, 'replaceStartOffset' | 'replaceEndOffset'>

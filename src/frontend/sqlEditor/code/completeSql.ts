import type { Completion, CompletionContext, CompletionResult } from '@codemirror/autocomplete'
import { shownSqlTab } from '@/frontend/state/workbench/sql/shownSqlTab'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SqlCompletionItem, SqlCompletionKind } from '@/shared/sql/completion/completionItem'
import { getSqlCompletionResult } from '@/shared/sql/completion/getSqlCompletionResult'
import { givesNewName } from './givesNewName'
import { wordBeforeCursor } from './wordBeforeCursor'

/** The little Markdown that suggestions are described in: lines, with names between backquotes. */
const renderDocumentation = (markdown: string): HTMLElement => {
  const element = document.createElement('div')
  for (const line of markdown.split('\n')) {
    const paragraph = element.appendChild(document.createElement('p'))
    line.split('`').forEach((text, index) => {
      if (index % 2 === 0) paragraph.append(text)
      else paragraph.appendChild(document.createElement('code')).textContent = text
    })
  }
  return element
}

/** The kinds of suggestions that have an icon. */
export const SUGGESTION_KINDS = [
  'Field',
  'Class',
  'Interface',
  'Struct',
  'Variable',
  'Module',
  'Function',
  'Keyword',
] as const

export type SuggestionKind = (typeof SUGGESTION_KINDS)[number]

const kinds: Record<SqlCompletionKind, SuggestionKind> = {
  column: 'Field',
  table: 'Class',
  view: 'Interface',
  cte: 'Struct',
  alias: 'Variable',
  schema: 'Module',
  function: 'Function',
  keyword: 'Keyword',
}

const mapSqlCompletionKind = (kind: SqlCompletionKind): SuggestionKind => kinds[kind]

const toCompletion = ({ label, insertText, kind, detail, documentation }: SqlCompletionItem): Completion => ({
  label,
  apply: insertText,
  type: mapSqlCompletionKind(kind),
  detail,
  ...(documentation && { info: () => renderDocumentation(documentation) }),
})

/** A name that has been begun, or a sign behind which one begins. */
const NAME_BEGINS = /[\p{L}_][\w$]*$|[.["`]$/u

/** Where Enter must begin the next line, and not turn the user's new name into one that is known. */
const fitsUnasked = ({ state, pos }: CompletionContext): ((item: SqlCompletionItem) => boolean) => {
  const typed = wordBeforeCursor(state).toUpperCase()
  const answer = givesNewName(state, pos - typed.length)
  if (answer === 'no') return () => true
  return ({ kind, label }) =>
    answer === 'maybe' && kind === 'keyword' && typed.length > 1 && label.toUpperCase().startsWith(typed)
}

/** The suggestions for the text around the cursor, in their own order. */
export const completeSql = (context: CompletionContext): CompletionResult | null => {
  const isWanted = context.explicit || (context.view?.hasFocus && context.matchBefore(NAME_BEGINS))
  if (!isWanted) return null
  const state = useWorkbenchStore.getState()
  const { catalog, dialect } = findSqlScope(shownSqlTab(state), state)
  const { items, replaceStartOffset, replaceEndOffset } = getSqlCompletionResult({
    sql: context.state.sliceDoc(),
    cursorOffset: context.pos,
    catalog: catalog ?? undefined,
    dialect,
  })
  const fitting = context.explicit ? items : items.filter(fitsUnasked(context))
  if (fitting.length === 0) return null
  return { from: replaceStartOffset, to: replaceEndOffset, options: fitting.map(toCompletion), filter: false }
}

import type { Completion, CompletionContext, CompletionResult } from '@codemirror/autocomplete'
import type { EditorState } from '@codemirror/state'
import { isSqlWord } from '@/frontend/common/sql/sqlLanguage'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { isCatalogName } from '@/shared/sql/completion/catalogIndex'
import type { SqlCompletionItem, SqlCompletionKind } from '@/shared/sql/completion/completionItem'
import { getSqlCompletionResult } from '@/shared/sql/completion/getSqlCompletionResult'
import { sameName } from '@/shared/sql/sameName'
import { givesNewName } from './givesNewName'
import { isUsedAgain } from './isUsedAgain'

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

const kinds = {
  column: 'Field',
  table: 'Class',
  view: 'Interface',
  cte: 'Struct',
  alias: 'Variable',
  schema: 'Module',
  function: 'Function',
  keyword: 'Keyword',
} as const

/** Each has its icon. */
export type SuggestionKind = (typeof kinds)[SqlCompletionKind]

const mapSqlCompletionKind = (kind: SqlCompletionKind): SuggestionKind => kinds[kind]

/** When a suggestion is only a guess, Enter starts a new line instead of accepting it. */
interface SqlSuggestion extends Completion {
  isGuess: boolean
}

export const isGuess = (suggestion: Completion): boolean =>
  'isGuess' in suggestion && suggestion.isGuess === true

const toSuggestion = (item: SqlCompletionItem, isGuess: boolean): SqlSuggestion => {
  const { label, insertText, kind, detail, documentation } = item
  return {
    label,
    apply: insertText,
    type: mapSqlCompletionKind(kind),
    detail,
    ...(documentation && { info: () => renderDocumentation(documentation) }),
    isGuess,
  }
}

/** A name that has been begun, or a sign behind which one begins. */
const NAME_BEGINS = /[\p{L}_][\w$]*$|[.["`]$/u

interface Typed {
  items: SqlCompletionItem[]
  /** What an accepted item replaces, from its start to the cursor. */
  word: string
  start: number
}

/** Suggests nothing for a finished word, nor for a new name, which no list can know. */
const suggestUnasked = ({ items, word, start }: Typed, state: EditorState, catalog?: SchemaCatalog) => {
  const isBehindDot = state.sliceDoc(start - 1, start) === '.'
  const isOpen = word === '' ? isBehindDot : /^["[`]/.test(word)
  const isSql = isSqlWord(word)
  // Behind a dot, only what can stand there is a name: "o.to" may become "o.total".
  const isName = isBehindDot
    ? items.some(({ label }) => sameName(label, word))
    : isSql || isCatalogName(catalog, word)
  const isFinished = () => word === '' || isName || (!isSql && isUsedAgain(word, state.sliceDoc()))
  if (!isOpen && isFinished()) return []
  const newName = givesNewName(state, start)
  if (newName === 'no') return items.map((item) => toSuggestion(item, word.length === 1 || !!item.isOutside))
  const isLikely = newName === 'maybe' && !isOpen && word.length > 1
  return isLikely
    ? items.filter(({ kind }) => kind === 'keyword').map((item) => toSuggestion(item, true))
    : []
}

const suggest = (context: CompletionContext, explicit: boolean): CompletionResult | null => {
  if (!explicit && !context.matchBefore(NAME_BEGINS)) return null
  const { pos, state } = context
  const workbench = useWorkbenchStore.getState()
  const { catalog, dialect } = findSqlScope(shownSqlTab(workbench), workbench)
  const known = catalog ?? undefined
  const sql = state.sliceDoc()
  const {
    items,
    replaceStartOffset: start,
    replaceEndOffset: to,
  } = getSqlCompletionResult({ sql, cursorOffset: pos, catalog: known, dialect, onlyBegun: !explicit })
  const options = explicit
    ? items.map((item) => toSuggestion(item, false))
    : suggestUnasked({ items, word: sql.slice(start, pos), start }, state, known)
  if (options.length === 0) return null
  // Follows each key at once: Enter and Tab accept what the list shows, however fast they come.
  return { from: start, to, options, filter: false, update: (_, _from, _to, next) => suggest(next, explicit) }
}

/** The suggestions for the text around the cursor, in their own order. */
export const completeSql = (context: CompletionContext): CompletionResult | null =>
  context.explicit || context.view?.hasFocus ? suggest(context, context.explicit) : null

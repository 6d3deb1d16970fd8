import { closeCompletion, currentCompletions, setSelectedCompletion } from '@codemirror/autocomplete'
import { isolateHistory } from '@codemirror/commands'
import { Compartment, EditorState, type StateEffect } from '@codemirror/state'
import { EditorView } from '@codemirror/view'
import { languageOf } from '@/frontend/common/sql/sqlLanguage'
import { findEarlyCursor, focusEditor } from '@/frontend/sqlEditor/EarlySqlText'
import { useEditorSelection } from '@/frontend/sqlEditor/useEditorSelection'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { type SqlTab, shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { readSelection } from './editorSelection'
import { editorSetup, styleNonce } from './editorSetup'
import { markFailure } from './failedLine'
import { wordBeforeCursor } from './wordBeforeCursor'

/** The text with its history, its selection, and the place it was scrolled to. */
interface KeptEditor {
  state: EditorState
  scroll: StateEffect<unknown>
}

/** One for each SQL tab that was shown, for as long as the tab is open. */
const keptEditors = new Map<string, KeptEditor>()

/** The one stretch in which two texts differ: a cursor beside it stays where it is. */
const findTextChange = (before: string, after: string): { from: number; to: number; insert: string } => {
  const shorter = Math.min(before.length, after.length)
  let from = 0
  while (from < shorter && before[from] === after[from]) from++
  let tail = 0
  while (tail < shorter - from && before[before.length - 1 - tail] === after[after.length - 1 - tail]) tail++
  return { from, to: before.length - tail, insert: after.slice(from, after.length - tail) }
}

/** The place of the first suggestion that begins with the typed text. The list isn't sorted by this. */
const findLikeliestSuggestion = (state: EditorState): number => {
  const typed = wordBeforeCursor(state).toLowerCase()
  const place = currentCompletions(state).findIndex(({ label }) => label.toLowerCase().startsWith(typed))
  return Math.max(0, place)
}

const language = new Compartment()

const stateOf = ({ id, sql }: SqlTab): EditorState =>
  EditorState.create({
    doc: sql,
    selection: { anchor: Math.min(findEarlyCursor(id), sql.length) },
    extensions: [editorSetup, language.of([])],
  })

/** Shows the text of the active SQL tab in the element, and takes back to the tab what is typed there. */
export const mountSqlEditor = (parent: HTMLElement): (() => void) => {
  const { getState, subscribe } = useWorkbenchStore
  let tab = shownSqlTab(getState())
  let dialect: string | undefined
  /** The text that the tab and the editor share. Only a text that differs from it is sent to the tab. */
  let text = tab.sql

  const view = new EditorView({
    parent,
    // The view writes its first style sheet before it gets a text.
    extensions: styleNonce,
    dispatchTransactions: (transactions) => {
      const suggestions = currentCompletions(view.state)
      view.update(transactions)
      if (currentCompletions(view.state) !== suggestions) chooseSuggestion()
      useEditorSelection.setState({ text: readSelection(view.state) })
      if (!transactions.some(({ docChanged }) => docChanged)) return
      const typed = view.state.sliceDoc()
      if (typed === text) return
      text = typed
      getState().updateSqlTabContent(tab.id, text)
    },
  })

  const chooseSuggestion = () => {
    const place = findLikeliestSuggestion(view.state)
    if (place > 0) view.dispatch({ effects: setSelectedCompletion(place) })
  }

  const setLanguage = () => {
    const next = findSqlScope(tab, getState()).dialect
    if (next !== dialect) view.dispatch({ effects: language.reconfigure(languageOf(next)) })
    dialect = next
  }

  const takeText = () => {
    text = tab.sql.replace(/\r\n?/g, '\n')
    const changes = findTextChange(view.state.sliceDoc(), text)
    view.dispatch({ changes, annotations: isolateHistory.of('full') })
  }

  const open = () => {
    const kept = keptEditors.get(tab.id)
    view.setState(kept?.state ?? stateOf(tab))
    dialect = undefined
    takeText()
    markFailure(view, tab.failedAt)
    if (kept) view.dispatch({ effects: kept.scroll })
    setLanguage()
    focusEditor(view)
  }

  const keep = () => {
    keptEditors.set(tab.id, { state: view.state, scroll: view.scrollSnapshot() })
    const openTabIds = getState().sqlTabs.map(({ id }) => id)
    for (const id of keptEditors.keys()) if (!openTabIds.includes(id)) keptEditors.delete(id)
  }

  const follow = (next: SqlTab) => {
    const isOther = next.id !== tab.id
    if (isOther) keep()
    const hasStarted = next.running && !tab.running
    const hasOtherFailure = !isOther && next.failedAt !== tab.failedAt
    const isRewritten = next.sql !== tab.sql && next.sql !== text
    tab = next
    if (isOther) open()
    else if (isRewritten) takeText()
    if (hasStarted) closeCompletion(view)
    if (hasOtherFailure) markFailure(view, tab.failedAt)
    setLanguage()
  }

  open()
  const stopFollowing = subscribe((state) => follow(shownSqlTab(state)))
  return () => {
    stopFollowing()
    keep()
    view.destroy()
    useEditorSelection.setState({ text: '' })
  }
}

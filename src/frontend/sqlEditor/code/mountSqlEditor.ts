import { closeCompletion, currentCompletions, setSelectedCompletion } from '@codemirror/autocomplete'
import { isolateHistory } from '@codemirror/commands'
import { Compartment, EditorState } from '@codemirror/state'
import { EditorView } from '@codemirror/view'
import { languageOf } from '@/frontend/common/sql/sqlLanguage'
import { shownSqlTab } from '@/frontend/state/workbench/sql/shownSqlTab'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import type { SqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useLayers } from '@/frontend/ui/overlay/layers'
import { useEditorSelection } from './editorSelection'
import { editorSetup, styleNonce } from './editorSetup'
import { findLikeliestSuggestion } from './findLikeliestSuggestion'
import { findTextChange } from './findTextChange'
import { findKeptEditor, keepEditor } from './keptEditors'

const language = new Compartment()

const stateOf = (tab: SqlTab): EditorState =>
  EditorState.create({ doc: tab.sql, extensions: [editorSetup, language.of([])] })

/** Shows the text of the active SQL tab in the element, and takes back to the tab what is typed there. */
export const mountSqlEditor = (parent: HTMLElement): (() => void) => {
  const { getState, subscribe } = useWorkbenchStore
  let tab = shownSqlTab(getState())
  let dialect: string | undefined
  /** The tab's text as the editor knows it: what the program writes is no news to the tab. */
  let text = tab.sql

  const view = new EditorView({
    parent,
    // It writes its first style sheet before it has a text.
    extensions: styleNonce,
    dispatchTransactions: (transactions) => {
      const suggestions = currentCompletions(view.state)
      view.update(transactions)
      if (currentCompletions(view.state) !== suggestions) chooseSuggestion()
      const { from, to } = view.state.selection.main
      useEditorSelection.setState({ text: view.state.sliceDoc(from, to) })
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
    const kept = findKeptEditor(tab.id)
    view.setState(kept?.state ?? stateOf(tab))
    dialect = undefined
    takeText()
    if (kept) view.dispatch({ effects: kept.scroll })
    setLanguage()
    // Not out of a dialog or a list that was opened while the editor's code arrived.
    if (!useLayers.getState().some(({ kind }) => kind !== 'panel')) view.focus()
  }

  const keep = () => {
    const openTabIds = getState().sqlTabs.map(({ id }) => id)
    keepEditor(tab.id, { state: view.state, scroll: view.scrollSnapshot() }, openTabIds)
  }

  const follow = (next: SqlTab) => {
    const isOther = next.id !== tab.id
    if (isOther) keep()
    const hasStarted = next.running && !tab.running
    const isRewritten = next.sql !== tab.sql && next.sql !== text
    tab = next
    if (isOther) open()
    else if (isRewritten) takeText()
    if (hasStarted) closeCompletion(view)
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

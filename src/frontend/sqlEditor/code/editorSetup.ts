import {
  acceptCompletion,
  autocompletion,
  closeBrackets,
  closeBracketsKeymap,
  closeCompletion,
  moveCompletionSelection,
  selectedCompletion,
  startCompletion,
} from '@codemirror/autocomplete'
import { defaultKeymap, history, historyKeymap, indentWithTab } from '@codemirror/commands'
import { bracketMatching, indentUnit } from '@codemirror/language'
import { gotoLine, highlightSelectionMatches, searchKeymap } from '@codemirror/search'
import { EditorState, type Extension, Prec } from '@codemirror/state'
import {
  drawSelection,
  dropCursor,
  EditorView,
  highlightActiveLine,
  highlightActiveLineGutter,
  keymap,
  lineNumbers,
  tooltips,
} from '@codemirror/view'
import { readStyleNonce } from '@/frontend/shell/styleNonce'
import { completeSql } from './completeSql'
import { editorLook } from './editorLook'
import { findPanel } from './findPanel'
import { functionNames } from './functionNames'
import { renderSuggestionIcon } from './renderSuggestionIcon'
import { suggestionPreview } from './suggestionPreview'
import { typeOverSelection } from './typeOverSelection'

/** A word that has been typed to its end needs no suggestion: Enter then begins the next line. */
const acceptSuggestion = (view: EditorView): boolean => {
  const insertText = selectedCompletion(view.state)?.apply
  const { head } = view.state.selection.main
  if (typeof insertText === 'string' && view.state.sliceDoc(head - insertText.length, head) === insertText) {
    closeCompletion(view)
    return false
  }
  return acceptCompletion(view)
}

const suggestionKeys = keymap.of([
  { key: 'Ctrl-Space', run: startCompletion },
  { key: 'Escape', run: closeCompletion },
  { key: 'ArrowDown', run: moveCompletionSelection(true) },
  { key: 'ArrowUp', run: moveCompletionSelection(false) },
  { key: 'PageDown', run: moveCompletionSelection(true, 'page') },
  { key: 'PageUp', run: moveCompletionSelection(false, 'page') },
  { key: 'Enter', run: acceptSuggestion },
  { key: 'Tab', run: acceptSuggestion },
])

/** Without a way to go to a line, for which there is no bar. */
const findKeys = searchKeymap.filter(({ run }) => run !== gotoLine)

export const styleNonce: Extension = EditorView.cspNonce.of(readStyleNonce())

/** What all SQL texts have in common. */
export const editorSetup: Extension = [
  styleNonce,
  EditorView.contentAttributes.of({ 'aria-label': 'SQL' }),
  editorLook,
  lineNumbers(),
  highlightActiveLineGutter(),
  highlightActiveLine(),
  drawSelection(),
  dropCursor(),
  EditorView.lineWrapping,
  EditorState.allowMultipleSelections.of(true),
  indentUnit.of('  '),
  bracketMatching(),
  closeBrackets(),
  // Names are closed by the suggestion that completes them.
  Prec.highest(EditorState.languageData.of(() => [{ closeBrackets: { brackets: ['(', "'"] } }])),
  typeOverSelection,
  history(),
  findPanel,
  highlightSelectionMatches(),
  functionNames,
  autocompletion({
    override: [completeSql],
    activateOnTypingDelay: 50,
    // Otherwise a quick Tab would indent the line.
    interactionDelay: 0,
    maxRenderedOptions: 40,
    icons: false,
    addToOptions: [{ render: renderSuggestionIcon, position: 20 }],
    defaultKeymap: false,
    tooltipClass: () => '[&>*]:shadow-float',
  }),
  suggestionPreview,
  // On the page itself, where neither the pane's edges nor its zoom get in their way.
  tooltips({ parent: document.body, position: 'absolute' }),
  Prec.high(suggestionKeys),
  keymap.of([...closeBracketsKeymap, ...defaultKeymap, ...historyKeymap, ...findKeys, indentWithTab]),
]

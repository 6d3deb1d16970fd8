import { autocompletion, closeBrackets, closeBracketsKeymap } from '@codemirror/autocomplete'
import {
  defaultKeymap,
  deleteCharForward,
  history,
  historyKeymap,
  indentWithTab,
  insertNewlineKeepIndent,
} from '@codemirror/commands'
import { bracketMatching, indentUnit, syntaxTree } from '@codemirror/language'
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
import { isFoundPlace } from './editorSelection'
import { failedLine } from './failedLine'
import { findPanel } from './findPanel'
import { functionNames } from './functionNames'
import { renderSuggestionIcon } from './renderSuggestionIcon'
import { suggestionKeys } from './suggestionKeys'
import { suggestionPreview } from './suggestionPreview'
import { typeOverSelection } from './typeOverSelection'

/** What has come to its end. What hasn't goes on to the end of the text. */
const FINISHED: Record<string, RegExp> = {
  BlockComment: /^\/\*.*\*\/$/s,
  QuotedIdentifier: /^(["`]).*\1$|^\[.*\]$/s,
  String: /^[^$]|^(\$\w*\$).*\1$/s,
}

/** The signs that close by themselves: none in comments and quoted names, and in a text only its own sign. */
const closedAt = (state: EditorState, at: number): string[] => {
  const { name, from, to } = syntaxTree(state).resolveInner(at, -1)
  if (name === 'LineComment') return []
  const finished = FINISHED[name]
  if (!finished || (at === to && finished.test(state.sliceDoc(from, to)))) return ['(', "'"]
  return name === 'String' && state.sliceDoc(from, from + 1) !== '$' ? ["'"] : []
}

/** Handles the menu's Delete, which the browser can't carry out in a code editor. */
const deleteOnRequest = EditorView.domEventHandlers({
  beforeinput: ({ inputType }, view) => inputType === 'deleteContentForward' && deleteCharForward(view),
})

/** A dialog that closes gives the focus back without the caret, and what is typed at once would be lost. */
const caretAtOnce = EditorView.domEventHandlers({ focus: (_, view) => view.focus() })

/** Adds no text of its own. A parenthesis that was closed automatically stays at the cursor. */
const newline = { key: 'Enter', run: insertNewlineKeepIndent, shift: insertNewlineKeepIndent }

/** All keys except the one for going to a line, which has no bar here. */
const findKeys = searchKeymap.filter(({ run }) => run !== gotoLine)

export const styleNonce: Extension = EditorView.cspNonce.of(readStyleNonce())

/** What all SQL texts have in common. */
export const editorSetup: Extension = [
  styleNonce,
  EditorView.contentAttributes.of({
    'aria-label': 'SQL',
    'aria-description': 'Tab indents. To leave the editor, press Escape, then Tab.',
  }),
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
  Prec.highest(
    EditorState.languageData.of((state, at) => [{ closeBrackets: { brackets: closedAt(state, at) } }]),
  ),
  typeOverSelection,
  caretAtOnce,
  deleteOnRequest,
  history(),
  findPanel,
  isFoundPlace,
  highlightSelectionMatches(),
  functionNames,
  failedLine,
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
  keymap.of([
    newline,
    ...closeBracketsKeymap,
    ...defaultKeymap,
    ...historyKeymap,
    ...findKeys,
    indentWithTab,
  ]),
]

/*
 * Binds the keys that open, close, walk through and accept the suggestions. The arrow and page
 * keys remember the suggestion they reached, and Enter reads this to tell a deliberate choice from
 * a mere guess. A command that returns false leaves the key to the bindings that come after these.
 */
import {
  acceptCompletion,
  type Completion,
  closeCompletion,
  moveCompletionSelection,
  selectedCompletion,
  startCompletion,
} from '@codemirror/autocomplete'
import { type Command, type EditorView, keymap } from '@codemirror/view'
import { isGuess } from './completeSql'

/** The suggestion last reached with the arrow keys. */
let pointedAt: Completion | null = null

const point =
  (isForward: boolean, by?: 'page'): Command =>
  (view) => {
    const hasMoved = moveCompletionSelection(isForward, by)(view)
    if (hasMoved) pointedAt = selectedCompletion(view.state)
    return hasMoved
  }

/** A word that has been typed to its end needs no suggestion. */
const isTyped = ({ state }: EditorView, { apply }: Completion): boolean => {
  const { head } = state.selection.main
  // Case counts: with `SELECT` to insert, a typed `SELECT` is finished, but `select` is still
  // replaced.
  return typeof apply === 'string' && state.sliceDoc(head - apply.length, head) === apply
}

const accept = (view: EditorView): boolean => {
  const chosen = selectedCompletion(view.state)
  if (!chosen || !isTyped(view, chosen)) return acceptCompletion(view)
  closeCompletion(view)
  // The list is closed, yet the key isn't used up: Enter still breaks the line and Tab still
  // indents.
  return false
}

/** Starts a new line when the suggestion is only a guess. */
const acceptOrBreakLine = (view: EditorView): boolean => {
  const chosen = selectedCompletion(view.state)
  // A guess that was reached with the keys was chosen on purpose, so Enter accepts it.
  if (!chosen || !isGuess(chosen) || chosen === pointedAt) return accept(view)
  closeCompletion(view)
  return false
}

export const suggestionKeys = keymap.of([
  { key: 'Ctrl-Space', run: startCompletion },
  { key: 'Escape', run: closeCompletion },
  { key: 'ArrowDown', run: point(true) },
  { key: 'ArrowUp', run: point(false) },
  { key: 'PageDown', run: point(true, 'page') },
  { key: 'PageUp', run: point(false, 'page') },
  { key: 'Enter', run: acceptOrBreakLine },
  { key: 'Tab', run: accept },
])

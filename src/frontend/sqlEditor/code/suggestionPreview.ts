/*
 * Shows the rest of the chosen suggestion behind the cursor, as a widget that is not part of the
 * text. It is worked out anew from the editor state, so it follows both typing and moves in the
 * list.
 */
import { selectedCompletion } from '@codemirror/autocomplete'
import type { EditorState } from '@codemirror/state'
import { Decoration, EditorView, WidgetType } from '@codemirror/view'
import { wordBeforeCursor } from './wordBeforeCursor'

class Preview extends WidgetType {
  constructor(readonly text: string) {
    super()
  }

  /**
   * Equal text lets the editor keep the element it has already drawn.
   */
  override eq(other: Preview) {
    return other.text === this.text
  }

  toDOM() {
    const element = document.createElement('span')
    element.className = 'cm-suggestionPreview'
    element.textContent = this.text
    return element
  }
}

/** What the chosen suggestion would add to the word at the cursor. */
const findRest = (state: EditorState): string => {
  const insertText = selectedCompletion(state)?.apply
  const { head, empty } = state.selection.main
  if (typeof insertText !== 'string' || !empty || /\w/.test(state.sliceDoc(head, head + 1))) return ''
  const typed = wordBeforeCursor(state)
  // Case is ignored: with `sel` typed and `SELECT` to insert, the preview is `ECT`.
  const isBegun = typed !== '' && insertText.toLowerCase().startsWith(typed.toLowerCase())
  return isBegun ? insertText.slice(typed.length) : ''
}

export const suggestionPreview = EditorView.decorations.of(({ state }) => {
  const rest = findRest(state)
  if (!rest) return Decoration.none
  // A positive side puts the widget after the cursor, not before it.
  const widget = Decoration.widget({ widget: new Preview(rest), side: 1 })
  return Decoration.set(widget.range(state.selection.main.head))
})

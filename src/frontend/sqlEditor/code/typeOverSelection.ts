import { EditorView } from '@codemirror/view'

/**
 * Left to the browser, text typed over a coloured word is given that colour in a style attribute, which the page's
 * content policy refuses with an error.
 */
export const typeOverSelection = EditorView.domEventHandlers({
  beforeinput: ({ inputType, data, isComposing }, view) => {
    const { state } = view
    const { from, to, empty } = state.selection.main
    if (inputType !== 'insertText' || !data || isComposing || empty) return false
    const replace = () =>
      state.update(state.replaceSelection(data), { userEvent: 'input.type', scrollIntoView: true })
    // A bracket goes around the selection.
    const isTaken = state.facet(EditorView.inputHandler).some((take) => take(view, from, to, data, replace))
    if (!isTaken) view.dispatch(replace())
    return true
  },
})

import { type EditorState, StateField } from '@codemirror/state'

/** Whether the selection is a place that a search went to. Nobody means to run a word that was looked for. */
export const isFoundPlace = StateField.define<boolean>({
  create: () => false,
  update: (isFound, transaction) =>
    transaction.selection
      ? transaction.isUserEvent('select.search') || transaction.isUserEvent('input.replace')
      : isFound,
})

export const readSelection = (state: EditorState): string => {
  const { from, to } = state.selection.main
  return state.field(isFoundPlace) ? '' : state.sliceDoc(from, to)
}

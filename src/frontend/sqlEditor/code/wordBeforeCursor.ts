import type { EditorState } from '@codemirror/state'

/** The name that is being typed; empty behind anything else. */
export const wordBeforeCursor = (state: EditorState): string => {
  const { head } = state.selection.main
  return /[\p{L}\d_$]*$/u.exec(state.sliceDoc(Math.max(0, head - 200), head))?.[0] ?? ''
}

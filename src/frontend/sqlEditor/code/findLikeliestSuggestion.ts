import { currentCompletions } from '@codemirror/autocomplete'
import type { EditorState } from '@codemirror/state'
import { wordBeforeCursor } from './wordBeforeCursor'

/** The place of the first suggestion that goes on from what was typed, for the list is not ordered by that. */
export const findLikeliestSuggestion = (state: EditorState): number => {
  const typed = wordBeforeCursor(state).toLowerCase()
  const place = currentCompletions(state).findIndex(({ label }) => label.toLowerCase().startsWith(typed))
  return Math.max(0, place)
}

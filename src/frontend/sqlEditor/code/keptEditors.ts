import type { EditorState, StateEffect } from '@codemirror/state'

/** The text with its history, its selection, and the place it was scrolled to. */
interface KeptEditor {
  state: EditorState
  scroll: StateEffect<unknown>
}

/** One for each SQL tab that was shown, for as long as the tab is open. */
const kept = new Map<string, KeptEditor>()

export const keepEditor = (tabId: string, editor: KeptEditor, openTabIds: string[]): void => {
  kept.set(tabId, editor)
  for (const id of kept.keys()) if (!openTabIds.includes(id)) kept.delete(id)
}

export const findKeptEditor = (tabId: string): KeptEditor | undefined => kept.get(tabId)

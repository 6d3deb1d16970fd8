import { create } from 'zustand'

/** The highlighted part of the shown text. */
export const useEditorSelection = create<{ text: string }>(() => ({ text: '' }))

import { create } from 'zustand'

/** The part of the shown text that the user has highlighted. */
export const useEditorSelection = create<{ text: string }>(() => ({ text: '' }))

import { create } from 'zustand'

/** Whether the program behind this page is still there. */
export const useBackEndStore = create(() => ({ isLost: false }))

import type { StoreApi } from 'zustand'
import type { LibraryStore } from './libraryStoreState'

type Store = StoreApi<LibraryStore>

/** Actions that belong together, in a file of their own. Each reads the state when it runs. */
export type LibraryActionGroup<Actions> = (set: Store['setState'], get: Store['getState']) => Actions

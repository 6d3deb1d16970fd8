import { BackgroundStore } from './appearance/backgroundStore'
import { LibraryStore } from './library/libraryStore'

/** One instance each, for the life of the program. They touch no file before they are asked. */
export const backgroundStore = new BackgroundStore()
export const libraryStore = new LibraryStore()

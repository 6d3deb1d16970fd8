import type { LibraryStoreFile } from './libraryFile'

/** The library after an operation, and the operation's answer. The very same library is not written again. */
export type LibraryChange<R> = readonly [library: LibraryStoreFile, answer: R]

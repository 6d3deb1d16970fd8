import type { LibraryCategory } from './libraryCategory'
import type { LibraryGroupColorToken, LibraryGroupIconKey } from './libraryGroup'

export interface LibraryGroupInput {
  connectionId: string
  category: LibraryCategory
  name: string
  colorToken?: LibraryGroupColorToken
  icon?: LibraryGroupIconKey
  /** Items that the new group takes, from whichever group they are in. */
  initialItemKeys?: string[]
}

/** A field left out stays as it is. */
export interface LibraryGroupUpdate {
  connectionId: string
  groupId: string
  name?: string
  colorToken?: LibraryGroupColorToken
  icon?: LibraryGroupIconKey
}

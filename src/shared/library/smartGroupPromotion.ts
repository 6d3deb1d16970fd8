import type { LibraryAssignment } from './libraryAssignment'
import type { LibraryCategory } from './libraryCategory'
import type { LibraryGroup, LibraryGroupColorToken, LibraryGroupIconKey } from './libraryGroup'

/** A computed group that becomes one of the user's own. */
export interface PromotionBucket {
  name: string
  colorToken?: LibraryGroupColorToken
  icon?: LibraryGroupIconKey
  itemKeys: string[]
}

export interface SmartGroupPromotion {
  connectionId: string
  category: LibraryCategory
  buckets: PromotionBucket[]
}

export interface SmartGroupPromotionResult {
  createdGroups: LibraryGroup[]
  /** The items that stay where the user has put them. */
  keptItemCount: number
  /** All groups of the connection, in every category. */
  groups: LibraryGroup[]
  /** All assignments of the connection, in every category. */
  assignments: LibraryAssignment[]
}

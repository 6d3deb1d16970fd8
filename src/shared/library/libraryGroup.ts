import type { LibraryAssignment } from './libraryAssignment'
import type { LibraryCategory } from './libraryCategory'

export const LIBRARY_GROUP_COLOR_TOKENS = [
  'series1',
  'series2',
  'series3',
  'series4',
  'series5',
  'series6',
  'series7',
  'series8',
] as const

/** A place in the theme's chart palette, so that groups change colour with the theme. */
export type LibraryGroupColorToken = (typeof LIBRARY_GROUP_COLOR_TOKENS)[number]

export const isLibraryGroupColorToken = (value: unknown): value is LibraryGroupColorToken =>
  LIBRARY_GROUP_COLOR_TOKENS.some((token) => token === value)

const LIBRARY_GROUP_ICON_KEYS = [
  'folder',
  'briefcase',
  'trending-up',
  'megaphone',
  'cog',
  'users',
  'shield',
  'landmark',
  'database',
  'layers',
  'file-text',
  'star',
  'sparkles',
] as const

export type LibraryGroupIconKey = (typeof LIBRARY_GROUP_ICON_KEYS)[number]

export const isLibraryGroupIconKey = (value: unknown): value is LibraryGroupIconKey =>
  LIBRARY_GROUP_ICON_KEYS.some((key) => key === value)

/** In UTF-16 code units. */
export const LIBRARY_GROUP_MAX_NAME_LENGTH = 48

/** A group that the user made, in one category of one connection. */
export interface LibraryGroup {
  id: string
  connectionId: string
  category: LibraryCategory
  name: string
  colorToken: LibraryGroupColorToken
  icon: LibraryGroupIconKey
  sortOrder: number
  createdAt: string
  updatedAt: string
}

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

/** Holds what is needed to bring the group back. */
export type LibraryGroupDeleteResult =
  | { ok: true; deletedGroup: LibraryGroup; formerAssignments: LibraryAssignment[] }
  | { ok: false; formerAssignments: [] }

export interface LibraryRestoreResult {
  ok: boolean
}

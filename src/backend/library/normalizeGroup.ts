/*
 * Rebuilds a group field by field from an unknown value, so that members it doesn't name are left
 * behind. Category, id, connection and name are required, and the other fields fall back to
 * defaults.
 */
import { isRecord } from '@/shared/isRecord'
import { isLibraryCategory } from '@/shared/library/libraryCategory'
import {
  isLibraryGroupColorToken,
  isLibraryGroupIconKey,
  LIBRARY_GROUP_MAX_NAME_LENGTH,
  type LibraryGroup,
} from '@/shared/library/libraryGroup'
import { timeOr, trimmed } from '@/shared/storedValues'

/**
 * NaN and Infinity are of type number too. Of the finite ones 2.7 passes and is later cut to 2,
 * while -1 gives way to `position`.
 */
const isPosition = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0

/** A group as the file, a project or an undo hands it in. Null when it names no place or has no name. */
export const normalizeGroupRecord = (value: unknown, now: string, position = 0): LibraryGroup | null => {
  if (!isRecord(value) || !isLibraryCategory(value.category)) return null
  const id = trimmed(value.id)
  const connectionId = trimmed(value.connectionId)
  const name = trimmed(value.name).slice(0, LIBRARY_GROUP_MAX_NAME_LENGTH)
  if (!id || !connectionId || !name) return null

  // Settled first because `updatedAt` falls back to it: a record without either time gets `now`
  // for both.
  const createdAt = timeOr(value.createdAt, now)
  return {
    id,
    connectionId,
    category: value.category,
    name,
    colorToken: isLibraryGroupColorToken(value.colorToken) ? value.colorToken : 'series1',
    icon: isLibraryGroupIconKey(value.icon) ? value.icon : 'folder',
    sortOrder: isPosition(value.sortOrder) ? Math.trunc(value.sortOrder) : position,
    createdAt,
    updatedAt: timeOr(value.updatedAt, createdAt),
  }
}

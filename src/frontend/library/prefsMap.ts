/*
 * Keeps the library preferences of each connection and category: loading, saving, updating, and
 * working out which ones apply. Updates return a new map and leave the old one untouched; saving
 * is a separate call. The mode shown may differ from the mode stored, and that difference is made
 * on reading.
 */
import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { isLibraryViewCategory, type LibraryViewCategory } from '@/shared/library/libraryCategory'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { readMembers } from '@/shared/storedValues'
import {
  type CategoryLibraryPrefs,
  getDefaultCategoryLibraryPrefs,
  sanitizeCategoryPrefs,
} from './categoryPrefs'

type PrefsByCategory = Partial<Record<LibraryViewCategory, CategoryLibraryPrefs>>

/** By connection id, then category. */
export type LibraryPrefsMap = Record<string, PrefsByCategory>

const NAME = 'libraryPrefs'

/** The preferences to show a category with. What is stored never changes by this. */
export const getEffectiveCategoryPrefs = (
  prefsByConnection: LibraryPrefsMap,
  groupsByConnection: Record<string, LibraryGroup[]>,
  connectionId: string | null,
  category: LibraryViewCategory,
): CategoryLibraryPrefs => {
  const stored = connectionId ? prefsByConnection[connectionId]?.[category] : undefined
  const prefs = stored ?? getDefaultCategoryLibraryPrefs(category)
  const groups = (connectionId && groupsByConnection[connectionId]) || []
  // Smart grouping that was never chosen explicitly gives way once the category has a group. When
  // the last group goes, the stored smart mode applies again.
  const showsOwnGroups =
    !prefs.hasExplicitGroupingMode &&
    prefs.groupingMode === 'smart' &&
    groups.some((group) => group.category === category)
  return showsOwnGroups ? { ...prefs, groupingMode: 'custom' } : prefs
}

export const updateCategoryLibraryPrefs = (
  map: LibraryPrefsMap,
  connectionId: string,
  category: LibraryViewCategory,
  patch: Partial<CategoryLibraryPrefs>,
): LibraryPrefsMap => {
  // Starts from the stored preferences, not the effective ones, so changing the sort order does
  // not also store a custom mode that was merely shown. A patch with a grouping mode marks it as
  // explicit, and from then on groups no longer override it.
  const prefs = {
    ...(map[connectionId]?.[category] ?? getDefaultCategoryLibraryPrefs(category)),
    ...(patch.groupingMode && { hasExplicitGroupingMode: true }),
    ...patch,
  }
  return { ...map, [connectionId]: { ...map[connectionId], [category]: prefs } }
}

/**
 * Both levels are checked on reading, and a key that is no view category yields null in place of
 * preferences.
 */
export const loadLibraryPrefsMap = (): LibraryPrefsMap =>
  readMembers(readPreference(NAME), (byCategory) =>
    readMembers(byCategory, (raw, category) =>
      isLibraryViewCategory(category) ? sanitizeCategoryPrefs(category, raw) : null,
    ),
  )

export const saveLibraryPrefsMap = (map: LibraryPrefsMap): void => writePreference(NAME, map)

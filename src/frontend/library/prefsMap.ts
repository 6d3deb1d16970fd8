import { readPreference, writePreference } from '@/frontend/state/preferences'
import { isRecord } from '@/shared/isRecord'
import { isLibraryViewCategory, type LibraryViewCategory } from '@/shared/library/libraryCategory'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import {
  type CategoryLibraryPrefs,
  getDefaultCategoryLibraryPrefs,
  sanitizeCategoryPrefs,
} from './categoryPrefs'
import { withoutConnection } from './withoutConnection'

type PrefsByCategory = Partial<Record<LibraryViewCategory, CategoryLibraryPrefs>>

/** By connection id, then category. */
export type LibraryPrefsMap = Record<string, PrefsByCategory>

const NAME = 'libraryPrefs'

/** The preferences to show a category with. What is stored never changes by this. */
const getCategoryLibraryPrefs = (
  map: LibraryPrefsMap,
  connectionId: string | null,
  category: LibraryViewCategory,
  hasCustomGroups = false,
): CategoryLibraryPrefs => {
  const stored = connectionId ? map[connectionId]?.[category] : undefined
  const prefs = stored ?? getDefaultCategoryLibraryPrefs(category)
  const showsOwnGroups =
    hasCustomGroups &&
    category !== 'favorites' &&
    !prefs.hasExplicitGroupingMode &&
    prefs.groupingMode === 'smart'
  return showsOwnGroups ? { ...prefs, groupingMode: 'custom' } : prefs
}

export const getEffectiveCategoryPrefs = (
  prefsByConnection: LibraryPrefsMap,
  groupsByConnection: Record<string, LibraryGroup[]>,
  connectionId: string | null,
  category: LibraryViewCategory,
): CategoryLibraryPrefs => {
  const groups = (connectionId && groupsByConnection[connectionId]) || []
  const hasCustomGroups = groups.some((group) => group.category === category)
  return getCategoryLibraryPrefs(prefsByConnection, connectionId, category, hasCustomGroups)
}

export const updateCategoryLibraryPrefs = (
  map: LibraryPrefsMap,
  connectionId: string,
  category: LibraryViewCategory,
  patch: Partial<CategoryLibraryPrefs>,
): LibraryPrefsMap => {
  if (!connectionId) return map
  const prefs = {
    ...(map[connectionId]?.[category] ?? getDefaultCategoryLibraryPrefs(category)),
    ...(patch.groupingMode && { hasExplicitGroupingMode: true }),
    ...patch,
  }
  return { ...map, [connectionId]: { ...map[connectionId], [category]: prefs } }
}

export const clearConnectionLibraryPrefs = withoutConnection<PrefsByCategory>

const readCategories = (stored: unknown): PrefsByCategory =>
  Object.fromEntries(
    Object.entries(isRecord(stored) ? stored : {}).flatMap(([category, raw]) => {
      const prefs = isLibraryViewCategory(category) ? sanitizeCategoryPrefs(category, raw) : null
      return prefs ? [[category, prefs]] : []
    }),
  )

export const loadLibraryPrefsMap = (): LibraryPrefsMap => {
  const stored = readPreference(NAME)
  return Object.fromEntries(
    Object.entries(isRecord(stored) ? stored : {}).map(([id, prefs]) => [id, readCategories(prefs)]),
  )
}

export const saveLibraryPrefsMap = (map: LibraryPrefsMap): void => writePreference(NAME, map)

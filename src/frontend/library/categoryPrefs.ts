/*
 * Defines how a category is shown, with its defaults, and turns stored values of unknown shape
 * into valid preferences. Each field is checked on its own against the lists or helpers here, so
 * one bad value doesn't cost the user the others.
 */
import { isRecord } from '@/shared/isRecord'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'
import {
  getDefaultSmartStrategy,
  getDefaultViewDensity,
  type LibraryViewDensity,
} from '@/shared/library/libraryCategoryMeta'
import { oneOf } from '@/shared/storedValues'
import { LIBRARY_GROUP_FILTER_ALL } from './groupFilter'

/**
 * The type is derived from the list, so the check at run time and the compiler can't drift apart.
 */
const VALID_GROUPING_MODES = ['custom', 'smart', 'all'] as const
type LibraryGroupingMode = (typeof VALID_GROUPING_MODES)[number]

const VALID_VIEW_DENSITIES: readonly LibraryViewDensity[] = ['cards', 'compact']

/**
 * A value taken out of this list makes stored preferences that hold it fall back to the default
 * order.
 */
const LIBRARY_SORT_ORDERS = ['mru', 'name_asc', 'updated_desc', 'rows_desc', 'cols_desc'] as const
export type LibrarySortOrder = (typeof LIBRARY_SORT_ORDERS)[number]

/** How the Library shows one category of one connection. */
export interface CategoryLibraryPrefs {
  groupingMode: LibraryGroupingMode
  /** The user chose the mode. Until then a category with groups of the user's own shows these. */
  hasExplicitGroupingMode: boolean
  smartStrategy: string
  viewDensity: LibraryViewDensity
  sortOrder: LibrarySortOrder
  favoritesOnly: boolean
  /**
   * Without blanks or repeats, and at most 200, when read through `sanitizeCategoryPrefs`.
   */
  collapsedGroupIds: string[]
  /** The id of a shown section, or one of the two group filters. */
  selectedGroupFilter: string
}

const MAX_COLLAPSED_GROUPS = 200

/**
 * Builds a new object and a new array on each call, so no two categories share them.
 */
export const getDefaultCategoryLibraryPrefs = (category: LibraryViewCategory): CategoryLibraryPrefs => ({
  groupingMode: 'smart',
  hasExplicitGroupingMode: false,
  smartStrategy: getDefaultSmartStrategy(category),
  viewDensity: getDefaultViewDensity(category),
  sortOrder: 'mru',
  favoritesOnly: false,
  collapsedGroupIds: [],
  selectedGroupFilter: LIBRARY_GROUP_FILTER_ALL,
})

/**
 * The stored text comes back trimmed; one of blanks alone counts as missing.
 */
const textOr = (value: unknown, fallback: string): string =>
  (typeof value === 'string' && value.trim()) || fallback

const collapsedIds = (value: unknown): string[] => {
  // Blank ids are dropped, but the others are kept untrimmed, as they must match section ids
  // exactly.
  const ids = (Array.isArray(value) ? value : []).filter((id) => typeof id === 'string' && id.trim())
  // Repeats go before the cut, so they don't use up room. Of 250 different ids the first 200 stay.
  return [...new Set<string>(ids)].slice(0, MAX_COLLAPSED_GROUPS)
}

/** An invalid field falls back alone. Null when nothing was stored. */
export const sanitizeCategoryPrefs = (
  category: LibraryViewCategory,
  raw: unknown,
): CategoryLibraryPrefs | null => {
  // Null lets a caller tell "nothing stored" from stored defaults. Whatever isn't a record ends
  // here too.
  if (!isRecord(raw)) return null
  const defaults = getDefaultCategoryLibraryPrefs(category)
  // Flags must be exactly `true`: a stored `1` or `'true'` counts as false. Fields that aren't
  // named here are dropped.
  return {
    groupingMode: oneOf(VALID_GROUPING_MODES, raw.groupingMode, defaults.groupingMode),
    hasExplicitGroupingMode: raw.hasExplicitGroupingMode === true,
    smartStrategy: textOr(raw.smartStrategy, defaults.smartStrategy),
    viewDensity: oneOf(VALID_VIEW_DENSITIES, raw.viewDensity, defaults.viewDensity),
    sortOrder: oneOf(LIBRARY_SORT_ORDERS, raw.sortOrder, defaults.sortOrder),
    favoritesOnly: raw.favoritesOnly === true,
    collapsedGroupIds: collapsedIds(raw.collapsedGroupIds),
    selectedGroupFilter: textOr(raw.selectedGroupFilter, defaults.selectedGroupFilter),
  }
}

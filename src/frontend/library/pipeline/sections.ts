/*
 * Arranges items that are already searched and sorted into labelled sections, in one of three
 * ways: by kind for favourites, by smart bucket, or by the user's own groups. The last two pass
 * through `applyFilter`, which narrows the sections to the chosen pill. Items keep their incoming
 * order within custom and ungrouped sections. The sections returned are what the row builder
 * flattens.
 */
import { LIBRARY_GROUP_FILTER_ALL, LIBRARY_GROUP_FILTER_UNGROUPED } from '@/frontend/library/groupFilter'
import { getItemCategory } from '@/frontend/state/items/explorerItem'
import { groupBy } from '@/shared/groupBy'
import type { LibraryGroup, LibraryGroupColorToken, LibraryGroupIconKey } from '@/shared/library/libraryGroup'
import type { BucketLook, SmartBucket } from '@/shared/library/smart/smartBucket'
import type { LibraryItem } from './libraryItem'

interface Look {
  colorToken: LibraryGroupColorToken
  icon: LibraryGroupIconKey
}

export type LibrarySection = { id: string; label: string; items: LibraryItem[] } & (
  | ({ kind: 'favorites_category' } & Look)
  | ({ kind: 'smart'; subtitle?: string } & Look)
  | ({ kind: 'custom'; group: LibraryGroup } & Look)
  | { kind: 'ungrouped' }
)

/** The groups that can be chosen, which of them is, and the sections that this leaves. */
export interface Grouping {
  pills: LibrarySection[]
  selectedGroupFilter: string
  sections: LibrarySection[]
}

/**
 * The order of these entries is the order of the favourites' sections. The keys must match the
 * item categories, because items of a category not named here would appear nowhere.
 */
const FAVORITE_SECTIONS = {
  insights: { label: 'Vuzuveru', colorToken: 'series2', icon: 'sparkles' },
  worksheets: { label: 'Worksheets', colorToken: 'series3', icon: 'file-text' },
  savedQueries: { label: 'Saved Queries', colorToken: 'series1', icon: 'file-text' },
  tables: { label: 'Tables', colorToken: 'series4', icon: 'database' },
  views: { label: 'Views', colorToken: 'series5', icon: 'layers' },
  procedures: { label: 'Stored Procedures', colorToken: 'series7', icon: 'cog' },
  functions: { label: 'Functions', colorToken: 'series6', icon: 'cog' },
  triggers: { label: 'Triggers', colorToken: 'series8', icon: 'shield' },
  localFiles: { label: 'Local Files', colorToken: 'series8', icon: 'folder' },
} satisfies Record<string, BucketLook>

export const groupFavorites = (favorites: readonly LibraryItem[]): Grouping => {
  // Local files have no category of their own and are gathered under this key.
  const byCategory = groupBy<LibraryItem, string>(favorites, (item) => getItemCategory(item) ?? 'localFiles')
  const sections = Object.entries(FAVORITE_SECTIONS).flatMap(([key, look]): LibrarySection[] => {
    const items = byCategory.get(key)
    return items ? [{ kind: 'favorites_category', id: `fav:${key}`, items, ...look }] : []
  })
  return { pills: [], selectedGroupFilter: LIBRARY_GROUP_FILTER_ALL, sections }
}

/** A stored filter that names no pill shows everything, and holds again when its pill is back. */
const applyFilter = (pills: LibrarySection[], sections: LibrarySection[], filter: string): Grouping =>
  pills.some(({ id }) => id === filter)
    ? { pills, selectedGroupFilter: filter, sections: sections.filter(({ id }) => id === filter) }
    : { pills, selectedGroupFilter: LIBRARY_GROUP_FILTER_ALL, sections }

/**
 * Each bucket is both pill and section. A filter narrows the sections but leaves every pill to
 * choose from.
 */
export const groupSmart = (buckets: readonly SmartBucket<LibraryItem>[], filter: string): Grouping => {
  const sections = buckets.map((bucket): LibrarySection => ({ kind: 'smart', ...bucket }))
  return applyFilter(sections, sections, filter)
}

/** An empty group keeps its pill, and its section too unless a search is on. */
export const groupCustom = (
  items: readonly LibraryItem[],
  groups: readonly LibraryGroup[],
  groupOfItem: ReadonlyMap<string, LibraryGroup>,
  filter: string,
  isSearching: boolean,
): Grouping => {
  // Members are keyed by the group object itself, so the map must hold the very objects in
  // `groups`. Items of an equal copy would land in no section. Items without a group gather under
  // undefined.
  const members = groupBy(items, ({ itemKey }) => groupOfItem.get(itemKey))
  const own = groups.map((group): LibrarySection => {
    const { id, name, colorToken, icon } = group
    return { kind: 'custom', id, label: name, colorToken, icon, group, items: members.get(group) ?? [] }
  })
  const ungrouped: LibrarySection = {
    kind: 'ungrouped',
    id: LIBRARY_GROUP_FILTER_UNGROUPED,
    label: 'Ungrouped',
    items: members.get(undefined) ?? [],
  }
  const all = [...own, ungrouped]
  // With A in Sales, B in no group and Empty without items, this keeps all three sections, or
  // Sales and Ungrouped during a search. An ungrouped section without items is dropped either way.
  const sections = all.filter(({ kind, items }) => items.length > 0 || (kind === 'custom' && !isSearching))
  // Without groups of one's own there are no pills, so any stored filter falls back to showing
  // everything.
  return applyFilter(own.length > 0 ? all : [], sections, filter)
}

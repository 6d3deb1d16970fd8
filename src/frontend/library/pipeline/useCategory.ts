/*
 * Gathers from the stores what is needed to show one category of a connection: its items, groups,
 * assignments and preferences. Every derived value is memoised, because later steps use these
 * objects as dependencies and would repeat their work if the identities changed on each render.
 * The hook neither searches nor filters; it hands the whole category on.
 */
import { useMemo } from 'react'
import { getCategoryAssignmentMap, getCategoryGroups } from '@/frontend/library/categoryGroups'
import type { CategoryLibraryPrefs } from '@/frontend/library/categoryPrefs'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { getEffectiveCategoryPrefs } from '@/frontend/library/prefsMap'
import type { ExplorerItem } from '@/frontend/state/items/explorerItem'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { LibraryCategory, LibraryViewCategory } from '@/shared/library/libraryCategory'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { buildLibraryItems, type LibraryItem } from './libraryItem'

/** Where groups live. */
export interface GroupScope {
  connectionId: string
  category: LibraryCategory
}

/** The category in front, before any search or filter. */
export interface ShownCategory {
  connectionId: string
  category: LibraryViewCategory
  /** Undefined in the favourites, where nothing is grouped, selected or dragged. */
  scope: GroupScope | undefined
  items: LibraryItem[]
  groups: LibraryGroup[]
  /** By item key. */
  groupOfItem: ReadonlyMap<string, LibraryGroup>
  prefs: CategoryLibraryPrefs
  updatePrefs: (patch: Partial<CategoryLibraryPrefs>) => void
}

export const useCategory = (
  connectionId: string,
  category: LibraryViewCategory,
  records: readonly ExplorerItem[],
): ShownCategory => {
  const catalog = useWorkbenchStore((state) => state.catalog)
  const groupsByConnection = useLibraryStore((state) => state.groupsByConnection)
  const assignmentsByConnection = useLibraryStore((state) => state.assignmentsByConnection)
  const prefsByConnection = useLibraryStore((state) => state.prefsByConnection)

  // Memoised because the groups and assignments below depend on this object, and a new one on each
  // render would rebuild both.
  const scope = useMemo(
    () => (category === 'favorites' ? undefined : { connectionId, category }),
    [connectionId, category],
  )
  // A new catalog rebuilds all items, since the dialect and the largest row count come from it.
  // Whatever is held by item object then starts afresh.
  const items = useMemo(() => buildLibraryItems(records, catalog), [records, catalog])
  const groups = useMemo(
    () => (scope ? getCategoryGroups(groupsByConnection, scope.connectionId, scope.category) : []),
    [groupsByConnection, scope],
  )
  // Maps each item to a group object taken from `groups` itself, because sections are later
  // matched by that identity.
  const groupOfItem = useMemo(() => {
    const byId = new Map(groups.map((group) => [group.id, group]))
    const assigned = scope
      ? getCategoryAssignmentMap(assignmentsByConnection, scope.connectionId, scope.category)
      : []
    return new Map(
      [...assigned].flatMap(([itemKey, groupId]) => {
        // An assignment to a group that is not among this category's groups is left out, so its
        // item counts as ungrouped.
        const group = byId.get(groupId)
        return group ? [[itemKey, group] as const] : []
      }),
    )
  }, [groups, assignmentsByConnection, scope])

  // The preferences are worked out inside the memo, as they may be a fresh object on each call.
  // They depend on the groups too, which can change the grouping mode shown.
  return useMemo(
    () => ({
      connectionId,
      category,
      scope,
      items,
      groups,
      groupOfItem,
      prefs: getEffectiveCategoryPrefs(prefsByConnection, groupsByConnection, connectionId, category),
      // Reads the store when called, so the action needs no subscription.
      updatePrefs: (patch) => useLibraryStore.getState().setCategoryPrefs(connectionId, category, patch),
    }),
    [connectionId, category, scope, items, groups, groupOfItem, prefsByConnection, groupsByConnection],
  )
}

/*
 * Runs a category's items through sorting, the favourites filter, the search and the grouping.
 * Each step is memoised on the result of the one before, so a change repeats only what follows it.
 * Sorting stands before the search because filtering keeps the order, which spares a new sort for
 * each letter typed.
 */
import { useCallback, useMemo } from 'react'
import { getConnectionFavorites } from '@/frontend/library/favorites'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { createSearch, sortItems } from './searchAndSort'
import { groupCustom, groupFavorites, groupSmart } from './sections'
import { computeSmartBuckets } from './smartBuckets'
import type { ShownCategory } from './useCategory'

/** From a category's items to its sections. Typing a search repeats only the steps from the search on. */
export const usePipeline = (shown: ShownCategory, searchText: string) => {
  const { connectionId, category, scope, items, groups, groupOfItem, prefs } = shown
  const { sortOrder, favoritesOnly, groupingMode, smartStrategy, selectedGroupFilter } = prefs
  const dialect = useWorkbenchStore((state) => state.catalog?.dialect ?? 'sqlite')
  const recency = useLibraryStore((state) => scope && state.mruByConnection[connectionId]?.[scope.category])
  const favoritesMap = useLibraryStore((state) => state.favoritesMap)

  // Favourites are stored by kind and id, so a table and a function of one name are starred
  // separately. The set holds the item objects themselves for quick checks.
  const favorites = useMemo(() => {
    const keys = new Set(
      getConnectionFavorites(favoritesMap, connectionId).map(({ kind, id }) => `${kind}:${id}`),
    )
    return new Set(items.filter(({ kind, itemKey }) => keys.has(`${kind}:${itemKey}`)))
  }, [items, favoritesMap, connectionId])
  const search = useMemo(() => createSearch(groupOfItem), [groupOfItem])
  const sorted = useMemo(
    () =>
      sortItems(
        items,
        sortOrder,
        category,
        new Map(recency?.map(({ itemKey, lastAccessedAt }) => [itemKey, lastAccessedAt])),
      ),
    [items, sortOrder, category, recency],
  )
  // Undefined while the filter is off, so starring an item then does not repeat the filtering.
  const required = favoritesOnly ? favorites : undefined
  const filteredAndSortedItems = useMemo(
    () => search(required ? sorted.filter((item) => required.has(item)) : sorted, searchText),
    [sorted, required, search, searchText],
  )
  // Also returned to callers, who can ask for smart buckets in another grouping mode. Each call
  // computes them anew.
  const findSmartBuckets = useCallback(
    () => (scope ? computeSmartBuckets(scope.category, filteredAndSortedItems, smartStrategy, dialect) : []),
    [scope, filteredAndSortedItems, smartStrategy, dialect],
  )
  // Kept apart from the grouping below, so choosing another pill does not sort the items into
  // buckets again.
  const buckets = useMemo(
    () => (groupingMode === 'smart' ? findSmartBuckets() : undefined),
    [groupingMode, findSmartBuckets],
  )
  const grouping = useMemo(() => {
    // This check must come first: in the favourites the smart mode yields an empty bucket list,
    // which still counts as true and would leave no sections.
    if (!scope) return groupFavorites(filteredAndSortedItems)
    if (buckets) return groupSmart(buckets, selectedGroupFilter)
    if (groupingMode === 'all') return undefined
    return groupCustom(
      filteredAndSortedItems,
      groups,
      groupOfItem,
      selectedGroupFilter,
      searchText.trim() !== '',
    )
  }, [
    scope,
    filteredAndSortedItems,
    buckets,
    groupingMode,
    groups,
    groupOfItem,
    selectedGroupFilter,
    searchText,
  ])

  return {
    favorites,
    /** What passes the search and the starred filter, in order. */
    filteredAndSortedItems,
    /** Undefined: one flat list. */
    grouping,
    findSmartBuckets,
  }
}

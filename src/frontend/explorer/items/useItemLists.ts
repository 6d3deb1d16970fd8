/*
 * Gathers from several stores what the explorer can list, and turns stars into items of those
 * lists. Both hooks memoize on the identity of their inputs: the lists object stays the same until
 * a source changes, and useResolvedFavorites relies on that.
 */
import { useMemo } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { getConnectionFavorites } from '@/frontend/library/favorites'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useOfferedCapabilities } from '@/frontend/roles/useOfferedCapabilities'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ExplorerItem } from './explorerItem'
import { buildItemLists, type ItemLists } from './itemLists'
import { resolveConnectionFavorites } from './resolveConnectionFavorites'

/** What the open connection has to offer. */
export const useItemLists = (): ItemLists => {
  // Each value has its own selector, so a change elsewhere in a store renders nothing. One
  // selector returning a fresh object would look changed after each store update.
  const savedInsights = useInsightsStore((state) => state.savedInsights)
  const savedWorksheets = useWorkbenchStore((state) => state.savedWorksheets)
  const savedQueries = useWorkbenchStore((state) => state.savedQueries)
  const catalog = useWorkbenchStore((state) => state.catalog)
  const connections = useWorkbenchStore((state) => state.connections)
  const capabilities = useOfferedCapabilities()
  return useMemo(
    () =>
      buildItemLists({
        savedInsights,
        savedWorksheets,
        savedQueries,
        catalog,
        connections,
        capabilities,
      }),
    [savedInsights, savedWorksheets, savedQueries, catalog, connections, capabilities],
  )
}

export const useResolvedFavorites = (lists: ItemLists): ExplorerItem[] => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const favoritesMap = useLibraryStore((state) => state.favoritesMap)
  // Pass the object from useItemLists; one built during render would resolve all stars again each
  // time.
  return useMemo(
    () => resolveConnectionFavorites(getConnectionFavorites(favoritesMap, connectionId), lists),
    [favoritesMap, connectionId, lists],
  )
}

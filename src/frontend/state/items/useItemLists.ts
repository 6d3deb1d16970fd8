/*
 * Gives components the item lists and the favorites, and recomputes them only when a store value
 * they rest on has changed. The favorites are resolved against the lists, so a component passes
 * the result of the first hook to the second.
 */
import { useMemo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { getConnectionFavorites } from '@/frontend/library/favorites'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { FavoriteRef } from '@/shared/library/favoriteRef'
import { type ExplorerItem, getItemId } from './explorerItem'
import { buildItemLists, type ItemLists } from './itemLists'

/**
 * The kind is part of the key because a table and an insight could share an id: "table:x" and
 * "insight:x" stay apart.
 */
const keyOf = ({ kind, id }: FavoriteRef) => `${kind}:${id}`

/** In the order in which they were starred. A missing or hidden item keeps its star and shows again later. */
export const resolveConnectionFavorites = (
  refs: readonly FavoriteRef[],
  lists: ItemLists,
): ExplorerItem[] => {
  if (refs.length === 0) return []
  const items = new Map<string, ExplorerItem>()
  for (const item of Object.values(lists).flat()) {
    items.set(keyOf({ kind: item.kind, id: getItemId(item) }), item)
  }
  // Walking the refs, not the items, keeps their order. A ref without an item yields an empty
  // array, which flatMap drops.
  return refs.flatMap((ref) => items.get(keyOf(ref)) ?? [])
}

/** What the open connection has to offer. */
export const useItemLists = (): ItemLists => {
  const savedInsights = useInsightsStore((state) => state.savedInsights)
  const capabilities = useCapabilities()
  const sources = useWorkbenchStore(
    useShallow(({ savedWorksheets, worksheetDrafts, savedQueries, catalog, connections }) => {
      return { savedWorksheets, worksheetDrafts, savedQueries, catalog, connections }
    }),
  )
  return useMemo(
    () => buildItemLists({ savedInsights, capabilities, ...sources }),
    [savedInsights, capabilities, sources],
  )
}

export const useResolvedFavorites = (lists: ItemLists): ExplorerItem[] => {
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const favoritesMap = useLibraryStore((state) => state.favoritesMap)
  // Pass lists that are themselves memoized. A fresh object on each render would rebuild the map
  // every time.
  return useMemo(
    () => resolveConnectionFavorites(getConnectionFavorites(favoritesMap, connectionId), lists),
    [favoritesMap, connectionId, lists],
  )
}

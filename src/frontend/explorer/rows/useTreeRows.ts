/*
 * Subscribes to the stores that the explorer's list depends on and hands their state to
 * buildTreeRows. The item lists are read first because the favorites are resolved against them;
 * role and capabilities decide the blocks.
 */
import { useMemo } from 'react'
import { useExplorerStore } from '@/frontend/explorer/explorerStore'
import { listSectionBlocks } from '@/frontend/explorer/sections'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useCapabilities, useRoleStore } from '@/frontend/roles/roleStore'
import { useItemLists, useResolvedFavorites } from '@/frontend/state/items/useItemLists'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { buildTreeRows } from './buildTreeRows'
import type { ExplorerRow } from './explorerRow'

export const useTreeRows = (): ExplorerRow[] => {
  const lists = useItemLists()
  const favorites = useResolvedFavorites(lists)
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const mruByConnection = useLibraryStore((state) => state.mruByConnection)
  const expandedSections = useExplorerStore((state) => state.expandedSections)
  const role = useRoleStore((state) => state.role)
  const capabilities = useCapabilities()
  // The memo keeps the same array until one of these inputs changes. Code that has the rows among
  // its own dependencies, such as the effect in useShownRows, would otherwise run after each
  // render. A new input of buildTreeRows must be added to the dependencies too.
  return useMemo(
    () =>
      buildTreeRows({
        blocks: listSectionBlocks(role, capabilities),
        expandedSections,
        lists,
        favorites,
        mruByConnection,
        connectionId,
      }),
    [role, capabilities, expandedSections, lists, favorites, mruByConnection, connectionId],
  )
}

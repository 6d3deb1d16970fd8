import { useMemo } from 'react'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ExplorerItem } from './explorerItem'
import { filterItems } from './filterItems'
import { buildGroupNames } from './groupNames'
import { useItemLists } from './useItemLists'

export const useMatches = (text: string): ExplorerItem[] => {
  const lists = useItemLists()
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId) ?? ''
  const groups = useLibraryStore((state) => state.groupsByConnection[connectionId])
  const assignments = useLibraryStore((state) => state.assignmentsByConnection[connectionId])
  const groupNames = useMemo(() => buildGroupNames(groups, assignments), [groups, assignments])
  return useMemo(() => filterItems(lists, text, groupNames), [lists, text, groupNames])
}

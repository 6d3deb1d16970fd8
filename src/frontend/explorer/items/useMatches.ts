/*
 * Joins the item lists, the groups of the active connection and the typed text into the rows that
 * match.
 */
import { useMemo } from 'react'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { ExplorerItem } from '@/frontend/state/items/explorerItem'
import { useItemLists } from '@/frontend/state/items/useItemLists'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { filterItems } from './filterItems'
import { buildGroupNames } from './groupNames'

export const useMatches = (text: string): ExplorerItem[] => {
  const lists = useItemLists()
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId) ?? ''
  // A connection without groups gives undefined, which buildGroupNames replaces by an empty list.
  // A new [] made in the selector would differ each time and defeat the memo below.
  const groups = useLibraryStore((state) => state.groupsByConnection[connectionId])
  const assignments = useLibraryStore((state) => state.assignmentsByConnection[connectionId])
  const groupNames = useMemo(() => buildGroupNames(groups, assignments), [groups, assignments])
  return useMemo(() => filterItems(lists, text, groupNames), [lists, text, groupNames])
}

/*
 * Draws the library of the active connection, or an empty state without one. The category comes
 * from the library store, limited by the user's capabilities; its records go through
 * `useCategory`, and the result feeds the header, the pane and the selection alike. The group
 * editor opens from local state, which is filled by the buttons here or by a request left in the
 * store. Groups are loaded on the first visit to a connection.
 */
import { LayoutGrid } from 'lucide-react'
import { useEffect, useMemo, useState } from 'react'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { useItemLists, useResolvedFavorites } from '@/frontend/state/items/useItemLists'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { Tabs } from '@/frontend/ui/Tabs'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'
import { getLibraryShortLabel } from '@/shared/library/libraryCategoryMeta'
import { getFallbackLibraryCategory } from '@/shared/roles/roleFallbacks'
import { getVisibleLibraryCategories } from '@/shared/roles/roleVisibility'
import { LIBRARY_CATEGORY_ICONS } from './categoryIcons'
import { GroupEditorModal } from './groups/GroupEditorModal'
import type { GroupRequest } from './groups/saveGroup'
import { useUndoToast } from './groups/useUndoToast'
import { LibraryHeaderBar } from './header/LibraryHeaderBar'
import { useLibraryStore } from './libraryStore'
import { CategoryPane } from './list/CategoryPane'
import { useCategory } from './pipeline/useCategory'
import { findSelectedItems } from './selection/selection'

/** What the group editor is open for. The explorer asks for it through the store. */
const useGroupRequest = (connectionId: string) => {
  // Undefined means that the editor is closed.
  const [request, setRequest] = useState<GroupRequest>()
  const pending = useLibraryStore((state) => state.pendingNewGroupRequest)
  useEffect(() => {
    // Without a request the left side is undefined and never equals the id. A request for another
    // connection stays in the store until that one's library is shown.
    if (pending?.connectionId !== connectionId) return
    setRequest({ category: pending.category, itemKeys: pending.initialItemKeys ?? [] })
    // Taken once: were it left in the store, the editor would open again the next time this
    // library is mounted. Clearing runs the effect again, which then stops at the check above.
    useLibraryStore.getState().clearPendingNewGroupRequest()
  }, [pending, connectionId])
  return [request, setRequest] as const
}

const ConnectionLibrary = ({ connectionId }: { connectionId: string }) => {
  const capabilities = useCapabilities()
  // The fallback is worked out on reading, so the store keeps the category that was chosen, even
  // while the capabilities lead to another.
  const category = useLibraryStore((state) => getFallbackLibraryCategory(state.activeCategory, capabilities))
  const lists = useItemLists()
  // Favourites are resolved from the other lists, then set beside them, so that every tab can look
  // up its records by category.
  const records = { ...lists, favorites: useResolvedFavorites(lists) }
  const shown = useCategory(connectionId, category, records[category])
  const { scope, items } = shown

  const selectedKeys = useLibraryStore((state) => state.selectedItemKeys)
  // Without a scope nothing counts as selected, though the store may still hold keys.
  const selected = useMemo(
    () => (scope ? findSelectedItems(items, selectedKeys) : []),
    [scope, items, selectedKeys],
  )
  const [groupModalState, setGroupModalState] = useGroupRequest(connectionId)
  // Kept only in this component: a dismissed banner comes back when the library is mounted anew,
  // for instance after a change of connection.
  const [dismissedStarterBanner, setDismissedStarterBanner] = useState<LibraryViewCategory[]>([])
  useUndoToast(connectionId)

  // Asks whether there is an entry, not whether it has groups: a connection with an empty list is
  // loaded and isn't fetched again.
  const isLoaded = useLibraryStore((state) => connectionId in state.groupsByConnection)
  useEffect(() => {
    if (!isLoaded) void useLibraryStore.getState().loadConnectionLibrary(connectionId)
  }, [isLoaded, connectionId])

  // Does nothing while there is no scope. The new group starts with the selected items, or empty
  // if there are none.
  const newGroup = () =>
    scope &&
    setGroupModalState({ category: scope.category, itemKeys: selected.map(({ itemKey }) => itemKey) })

  // A chosen tab goes through the workbench store rather than being set here. The pane is keyed by
  // category, so its local state starts afresh on each switch.
  return (
    <div className="@container relative flex h-full flex-col">
      <LibraryHeaderBar shown={shown} onNewGroup={newGroup} />
      <Tabs
        aria-label="Library categories"
        variant="filled"
        className="shrink-0 px-4"
        tabs={getVisibleLibraryCategories(capabilities).map((value) => ({
          value,
          label: getLibraryShortLabel(value),
          icon: LIBRARY_CATEGORY_ICONS[value],
          count: records[value].length,
        }))}
        value={category}
        onChange={(chosen) => useWorkbenchStore.getState().openLibraryTab(chosen)}
      />
      <CategoryPane
        key={category}
        shown={shown}
        selected={selected}
        onEditGroup={setGroupModalState}
        onNewGroup={newGroup}
        onDismissStarter={
          dismissedStarterBanner.includes(category)
            ? undefined
            : () => setDismissedStarterBanner([...dismissedStarterBanner, category])
        }
      />
      {groupModalState && (
        <GroupEditorModal
          connectionId={connectionId}
          request={groupModalState}
          items={lists[groupModalState.category]}
          onClose={() => setGroupModalState(undefined)}
        />
      )}
    </div>
  )
}

/** Everything that the open connection holds and the user has saved for it, one category at a time. */
export const CategoryLibraryView = () => {
  // A null or empty id leads to the empty state.
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  // The key mounts a new library for each connection, so an open group editor and dismissed
  // banners don't carry over to the next.
  return connectionId ? (
    <ConnectionLibrary key={connectionId} connectionId={connectionId} />
  ) : (
    <EmptyState icon={LayoutGrid} title="No active database connection">
      Connect to a database or open a Sample Workspace to browse your Category Libraries.
    </EmptyState>
  )
}

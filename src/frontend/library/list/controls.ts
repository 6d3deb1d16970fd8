/*
 * Builds the actions that cards, rows and headers share, and hands them down through a context.
 * The object is memoized, and its handlers read the selection from the store and the visible items
 * from a ref at the moment they run. That way they work on current values without being rebuilt
 * for them.
 */
import { createContext, use, useLayoutEffect, useMemo, useRef } from 'react'
import type { ExplorerMenu } from '@/frontend/common/explorerMenu'
import type { GroupRequest } from '@/frontend/library/groups/saveGroup'
import { libraryItemMenu } from '@/frontend/library/items/libraryItemMenu'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import type { ShownCategory } from '@/frontend/library/pipeline/useCategory'
import { findRange, findSelectedItems } from '@/frontend/library/selection/selection'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { getItemLabel } from '@/frontend/state/items/explorerItem'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'

/** The actions of cards, rows and section headers. A search or selection doesn't redraw them. */
interface LibraryControls extends Pick<ShownCategory, 'connectionId' | 'category' | 'scope'> {
  capabilities: RoleCapabilities
  /** Toggles an item, or adds everything from the one toggled last up to it. */
  handleSelectItemWithModifiers: (item: LibraryItem, asRange: boolean) => void
  /** What a drag or a move takes: the whole selection where the item is part of it. */
  getDragItemKeys: (item: LibraryItem) => string[]
  handleOpenItemContextMenu: (item: LibraryItem, place: Omit<ExplorerMenu, 'header' | 'items'>) => void
  editGroup: (request: GroupRequest) => void
}

/**
 * Has no default, so that `useControls` can tell a missing provider and throw.
 */
export const ControlsContext = createContext<LibraryControls | undefined>(undefined)

export const useControls = (): LibraryControls => {
  const controls = use(ControlsContext)
  if (!controls) throw new Error('An item of the library is drawn outside its list.')
  return controls
}

export const useCreateControls = (
  { connectionId, category, scope, items }: ShownCategory,
  visibleItems: readonly LibraryItem[],
  showMenu: (menu: ExplorerMenu) => void,
  editGroup: LibraryControls['editGroup'],
): LibraryControls => {
  const capabilities = useCapabilities()
  // Key of the item toggled last, where a range starts. As a ref it changes without a redraw.
  const anchorKey = useRef('')
  const visible = useRef(visibleItems)
  // Runs after every render, so the handlers see the list that is on screen.
  useLayoutEffect(() => {
    visible.current = visibleItems
  })

  return useMemo(() => {
    const library = useLibraryStore.getState
    // With a, b and c selected, dragging b takes all three, while dragging d takes d alone.
    // Without a scope it is just the item itself.
    const getDragItemKeys = (item: LibraryItem) => {
      const keys = scope
        ? findSelectedItems(items, library().selectedItemKeys).map(({ itemKey }) => itemKey)
        : []
      return keys.includes(item.itemKey) ? keys : [item.itemKey]
    }
    return {
      connectionId,
      category,
      scope,
      capabilities,
      editGroup,
      getDragItemKeys,
      handleSelectItemWithModifiers: (item, asRange) => {
        const range = asRange && findRange(visible.current, anchorKey.current, item)
        // Adds to the selection and leaves the anchor in place, so the next range starts from the
        // same item. When no range is found, the click counts as a plain toggle.
        if (range) return library().setSelectedItemKeys([...library().selectedItemKeys, ...range])
        anchorKey.current = item.itemKey
        library().toggleItemSelected(item.itemKey)
      },
      // The menu is built on opening, from the selection at that moment.
      handleOpenItemContextMenu: (item, place) =>
        showMenu({
          ...place,
          header: getItemLabel(item),
          items: libraryItemMenu(item, getDragItemKeys(item), editGroup),
        }),
    }
  }, [connectionId, category, scope, items, capabilities, showMenu, editGroup])
}

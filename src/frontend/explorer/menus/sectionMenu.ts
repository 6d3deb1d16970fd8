/*
 * Builds the menu for a section head, which acts on the section as a whole and not on an item.
 * Favourites leave early with a short menu of their own; the other sections share one that offers
 * the library, a new object, a new query and a schema refresh where they apply.
 */
import { CodeXml, GitBranch, LayoutGrid, RefreshCw, StarOff } from 'lucide-react'
import { getSectionLabel, type SectionKey } from '@/frontend/explorer/sections'
import { currentSource } from '@/frontend/state/items/currentSource'
import { clearFavorites } from '@/frontend/state/items/favoriteActions'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { categoryToCreatableKind } from '@/shared/library/libraryCategoryMeta'
import { buildCreateObjectMenuItem } from './createObjectEntry'

/** For the head of a section, which holds `count` items. */
export const sectionMenu = (section: SectionKey, count: number): MenuEntries => {
  const { createSqlTab, setActiveView, refreshCatalog, openLibraryTab } = useWorkbenchStore.getState()
  // Local files have no library tab, so this is false for them.
  const inLibrary = section !== 'localFiles' && {
    icon: LayoutGrid,
    label: `Open ${getSectionLabel(section)} Library`,
    onSelect: () => openLibraryTab(section),
  }
  // `count` matters only here, to disable clearing when there is nothing to clear.
  if (section === 'favorites') {
    return [
      inLibrary,
      { kind: 'separator' },
      {
        icon: StarOff,
        label: 'Clear Favorites',
        danger: true,
        disabled: count === 0,
        onSelect: clearFavorites,
      },
    ]
  }
  const { showSqlEditor, showBrackwell } = currentSource().capabilities
  // Falsy for local files and for categories in which nothing can be created; 'views' leads to
  // 'New View…'.
  const kind = section !== 'localFiles' && categoryToCreatableKind(section)
  return [
    inLibrary,
    { kind: 'separator' },
    kind ? buildCreateObjectMenuItem(kind) : undefined,
    { kind: 'separator' },
    showSqlEditor && { icon: CodeXml, label: 'New Query', onSelect: () => createSqlTab() },
    !showSqlEditor &&
      showBrackwell && {
        icon: GitBranch,
        label: 'New Visual Query',
        // Stands in for 'New Query' when the role hides the editor.
        onSelect: () => setActiveView('wizard'),
      },
    { icon: RefreshCw, label: 'Refresh Schema', onSelect: () => void refreshCatalog(true) },
  ]
}

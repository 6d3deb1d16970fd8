import { CodeXml, GitBranch, LayoutGrid, RefreshCw, StarOff } from 'lucide-react'
import { getSectionLabel, type SectionKey } from '@/frontend/explorer/sections'
import { currentSource } from '@/frontend/state/items/currentSource'
import { clearFavorites } from '@/frontend/state/items/favoriteActions'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { categoryToCreatableKind } from '@/shared/library/libraryCategoryMeta'
import { buildCreateObjectMenuItem } from './createObjectEntry'

const libraryEntries = (section: SectionKey): MenuEntries => {
  if (section === 'localFiles') return []
  const { openLibraryTab } = useWorkbenchStore.getState()
  return [
    {
      icon: LayoutGrid,
      label: `Open ${getSectionLabel(section)} Library`,
      onSelect: () => openLibraryTab(section),
    },
    { kind: 'separator' },
  ]
}

/** For the head of a section, which holds `count` items. */
export const sectionMenu = (section: SectionKey, count: number): MenuEntries => {
  if (section === 'favorites') {
    return [
      ...libraryEntries(section),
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
  const { createSqlTab, setActiveView, refreshCatalog } = useWorkbenchStore.getState()
  const kind = section !== 'localFiles' && categoryToCreatableKind(section)
  return [
    ...libraryEntries(section),
    ...(kind ? [buildCreateObjectMenuItem(kind), { kind: 'separator' as const }] : []),
    showSqlEditor && { icon: CodeXml, label: 'New Query', onSelect: () => createSqlTab() },
    !showSqlEditor &&
      showBrackwell && {
        icon: GitBranch,
        label: 'New Visual Query',
        onSelect: () => setActiveView('wizard'),
      },
    { icon: RefreshCw, label: 'Refresh Schema', onSelect: () => void refreshCatalog(true) },
  ]
}

/*
 * Builds the rail's buttons as plain data, with their counts, marks and click actions.
 * listCategoryItems puts favourites first and turns each section it is given into zero or more
 * items; listShortcutItems gives a different set and FOOTER_ITEMS a fixed one. Counts and marks
 * are computed from the context passed in, so a changed context needs a new list. Click handlers
 * reach the workbench store through getState when they run, or call the jumps in the context.
 */
import { Database, FolderKanban, FolderOpen, House, PanelLeftOpen, Plus, Sparkles, Star } from 'lucide-react'
import type { SidebarJumpSection } from '@/frontend/common/sidebarJumpTarget'
import { LIBRARY_CATEGORY_ICONS } from '@/frontend/library/categoryIcons'
import type { ExplorerItem } from '@/frontend/state/items/explorerItem'
import type { ItemLists } from '@/frontend/state/items/itemLists'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { Icon } from '@/frontend/ui/icon'
import { type LibraryViewCategory, ROUTINE_CATEGORIES } from '@/shared/library/libraryCategory'
import { getLibraryCategoryLabel } from '@/shared/library/libraryCategoryMeta'
import type { SidebarSectionId } from '@/shared/roles/workspaceParts'

/**
 * Local files are left out, so they get no flyout and sectionItems builds their item by hand.
 */
export type RailCategory = Exclude<SidebarJumpSection, 'localFiles'>

export interface RailItem {
  id: string
  label: string
  /** Where it says more than the label and the count. */
  ariaLabel?: string
  /** It has a flyout in place of a tooltip. */
  richCategory?: RailCategory | 'connections'
  icon: Icon
  tint?: 'warm' | 'accent'
  count?: number
  tooltipHint?: string
  active?: boolean
  onClick: () => void
}

export interface RailJumps {
  onJumpToSection: (section: SidebarJumpSection) => void
  onJumpToConnections: () => void
}

/** Where the user is. */
type RailPlace = Pick<
  WorkbenchState,
  | 'activeView'
  | 'selectedTable'
  | 'selectedRoutine'
  | 'activeWorksheetId'
  | 'activeConnectionId'
  | 'connections'
>

export interface RailContext extends RailJumps, RailPlace {
  lists: ItemLists
  favorites: ExplorerItem[]
  libraryCategory: LibraryViewCategory
}

const { getState: get } = useWorkbenchStore

/**
 * Gives the whole list, unranked; routines are the lists of their kinds joined one after another.
 * The rail's count and the flyout footer's total both come from here, so they agree for the same
 * context.
 */
export const listCategory = (category: RailCategory, { lists, favorites }: RailContext): ExplorerItem[] => {
  if (category === 'favorites') return favorites
  return category === 'routines' ? ROUTINE_CATEGORIES.flatMap((kind) => lists[kind]) : lists[category]
}

/** Routines lead to the first kind of which there are any. */
export const libraryOf = (category: RailCategory, { lists }: RailContext): LibraryViewCategory =>
  category === 'routines'
    ? (ROUTINE_CATEGORIES.find((kind) => lists[kind].length > 0) ?? 'triggers')
    : category

const isPlaceOf = (category: RailCategory, context: RailContext): boolean => {
  const { activeView, selectedTable, selectedRoutine, libraryCategory } = context
  switch (activeView) {
    case 'library':
      // The routine kinds share one item, so a library open on triggers marks routines.
      return (
        category ===
        (ROUTINE_CATEGORIES.some((kind) => kind === libraryCategory) ? 'routines' : libraryCategory)
      )
    case 'explorer':
      // A selected routine wins over a selected table. With neither, nothing is marked in the
      // explorer.
      if (selectedRoutine) return category === 'routines'
      return selectedTable !== null && category === (selectedTable.kind === 'view' ? 'views' : 'tables')
    case 'grid':
      return category === 'tables'
    case 'sql':
    case 'wizard':
      return category === 'savedQueries'
    case 'worksheet':
      return category === 'worksheets'
    default:
      // A view whose name equals a category, such as insights, marks it; one like home marks none.
      return category === activeView
  }
}

const categoryItem = (category: RailCategory, context: RailContext): RailItem => ({
  id: category,
  label: category === 'routines' ? 'Routines' : getLibraryCategoryLabel(category),
  richCategory: category,
  icon: LIBRARY_CATEGORY_ICONS[category === 'routines' ? 'procedures' : category],
  count: listCategory(category, context).length,
  active: isPlaceOf(category, context),
  // libraryOf runs at the click but on the context the item was built from, so items must be
  // rebuilt when the lists change.
  onClick: () => get().openLibraryTab(libraryOf(category, context)),
})

const sectionItems = (section: SidebarSectionId, context: RailContext): RailItem[] => {
  if (section === 'databaseObjects') {
    const others = [categoryItem('views', context), categoryItem('routines', context)]
    // Tables stay even when empty; views and routines go when their count is 0. With 5 tables, no
    // views and 2 routines the rail gets tables and routines.
    return [categoryItem('tables', context), ...others.filter(({ count }) => count)]
  }
  if (section !== 'localFiles') return [categoryItem(section, context)]
  const count = context.lists.localFiles.length
  // An empty array lets flatMap in listCategoryItems drop the section altogether, instead of
  // showing a count of 0.
  if (count === 0) return []
  return [
    {
      id: section,
      label: 'Local Files',
      ariaLabel: `Local Files (${count}) — Click to browse`,
      tooltipHint: 'Click to browse',
      icon: FolderOpen,
      count,
      onClick: () => context.onJumpToSection(section),
    },
  ]
}

/**
 * The star follows the spread so that it replaces the icon from categoryItem. With no favourites
 * the condition spreads false, which adds nothing, and the item stays untinted.
 */
export const listCategoryItems = (
  sections: readonly SidebarSectionId[],
  context: RailContext,
): RailItem[] => [
  {
    ...categoryItem('favorites', context),
    icon: Star,
    ...(context.favorites.length > 0 && { tint: 'warm' }),
  },
  ...sections.flatMap((section) => sectionItems(section, context)),
]

/** While no connection is worked in. */
export const listShortcutItems = ({
  activeView,
  connections,
  onJumpToConnections,
}: RailContext): RailItem[] => [
  {
    id: 'home',
    label: 'Home',
    icon: House,
    active: activeView === 'home',
    onClick: () => get().setActiveView('home'),
  },
  {
    id: 'connections',
    label: 'Connections',
    richCategory: 'connections',
    icon: Database,
    count: connections.length,
    onClick: onJumpToConnections,
  },
  {
    id: 'local-files',
    label: 'Local Files',
    ariaLabel: 'Local Files — Open .xlsx, .csv, .sqlite, or .accdb',
    tooltipHint: 'Open .xlsx, .csv, .sqlite, .accdb',
    icon: FolderOpen,
    onClick: () => get().openConnectModal('excel'),
  },
  {
    id: 'open-project',
    label: 'Open Project…',
    ariaLabel: 'Open Project (.omproj)',
    tooltipHint: '.omproj workspace',
    icon: FolderKanban,
    onClick: () => get().openOpenProjectModal(),
  },
  {
    id: 'sample',
    label: 'Sample Library',
    ariaLabel: 'Browse Industry Sample Library',
    tooltipHint: '15 industry packs + ZozorUD',
    icon: Sparkles,
    tint: 'warm',
    onClick: () => get().openSampleLibrary(),
  },
]

/**
 * A constant can serve here, since the handlers fetch the store's state at the click and not when
 * the module loads.
 */
export const FOOTER_ITEMS: readonly RailItem[] = [
  {
    id: 'new-connection',
    label: 'New Connection',
    icon: Plus,
    tint: 'accent',
    onClick: () => get().openConnectModal(),
  },
  {
    id: 'expand-sidebar',
    label: 'Expand Sidebar',
    ariaLabel: 'Expand sidebar',
    icon: PanelLeftOpen,
    onClick: () => get().toggleSidebar(),
  },
]

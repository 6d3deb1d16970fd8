/*
 * Draws a category below its toolbar: the banner and pill bar where they apply, the list or an
 * empty state, the bar for a selection, and the context menu. The pipeline turns the category and
 * the search text into filtered items and, where one applies, a grouping. From these come the
 * visible items, which go both to the list and to the controls. Cards, rows and headers reach the
 * controls through context, and a menu they open comes back as state held here.
 */
import { SearchX } from 'lucide-react'
import { memo, useMemo, useState } from 'react'
import { ExplorerContextMenu } from '@/frontend/common/ExplorerContextMenu'
import type { ExplorerMenu } from '@/frontend/common/explorerMenu'
import { LIBRARY_GROUP_FILTER_ALL } from '@/frontend/library/groupFilter'
import { handlePromoteAllSmartBuckets } from '@/frontend/library/groups/groupCommands'
import { LibraryGroupPillBar } from '@/frontend/library/groups/LibraryGroupPillBar'
import { StarterBanner } from '@/frontend/library/groups/StarterBanner'
import type { GroupRequest } from '@/frontend/library/groups/saveGroup'
import type { LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import type { ShownCategory } from '@/frontend/library/pipeline/useCategory'
import { usePipeline } from '@/frontend/library/pipeline/usePipeline'
import { BulkAssignFloatingBar } from '@/frontend/library/selection/BulkAssignFloatingBar'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { ControlsContext, useCreateControls } from './controls'
import { EmptyCategory } from './EmptyCategory'
import { LibraryList } from './LibraryList'

export interface CategoryContentsProps {
  shown: ShownCategory
  selected: readonly LibraryItem[]
  /**
   * The deferred text, which can lag behind the field. While it lags, unchanged props let memo
   * skip this whole part.
   */
  searchText: string
  onSearch: (text: string) => void
  onEditGroup: (request: GroupRequest) => void
  /** Opens the editor for a new group, which offers to add the selected items. */
  onNewGroup: () => void
  /** Undefined: it has been dismissed. */
  onDismissStarter: (() => void) | undefined
}

/** Everything below the toolbar. Typing a search draws the field first, and this part when there is time. */
export const CategoryContents = memo((props: CategoryContentsProps) => {
  const { shown, selected, searchText, onSearch, onEditGroup, onNewGroup, onDismissStarter } = props
  const { category, scope, items, groups, groupOfItem, prefs, updatePrefs } = shown
  const { favorites, filteredAndSortedItems, grouping, findSmartBuckets } = usePipeline(shown, searchText)
  // Keeps its identity until the collapsed ids change, as the memos built on it here and in the
  // list depend on it.
  const collapsedSet = useMemo(() => new Set(prefs.collapsedGroupIds), [prefs.collapsedGroupIds])
  // Sections of 5, 4 and 3 items with the second collapsed give 8. If all are collapsed the result
  // is an empty array, which `??` keeps; the flat items stand in only without a grouping.
  const visibleItems = useMemo(
    () =>
      grouping?.sections.flatMap((section) => (collapsedSet.has(section.id) ? [] : section.items)) ??
      filteredAndSortedItems,
    [grouping, collapsedSet, filteredAndSortedItems],
  )
  const selectedKeys = useMemo(() => new Set(selected.map(({ itemKey }) => itemKey)), [selected])
  const [menu, setMenu] = useState<ExplorerMenu | null>(null)
  // The setter is stable, but an edit callback with a new identity rebuilds the controls and
  // redraws everything that uses them.
  const controls = useCreateControls(shown, visibleItems, setMenu, onEditGroup)

  const isCustom = prefs.groupingMode === 'custom'
  // The buckets are worked out on the click, not on each render.
  const promoteAll = () => scope && void handlePromoteAllSmartBuckets(scope, findSmartBuckets())
  const resetFilters = () => {
    onSearch('')
    updatePrefs({ favoritesOnly: false, selectedGroupFilter: LIBRARY_GROUP_FILTER_ALL })
  }
  const banner = scope && isCustom && groups.length === 0 && onDismissStarter && (
    <StarterBanner
      scope={scope}
      onPromoteAllSmartGroups={filteredAndSortedItems.length > 0 ? promoteAll : undefined}
      onNewGroup={onNewGroup}
      onDismiss={onDismissStarter}
    />
  )

  // The order matters: a category without items gets its first-step hint, and only one emptied by
  // search or filters offers the reset. Collapsed sections still count as sections, so their
  // headers stay reachable.
  const drawBody = () => {
    if (items.length === 0) return <EmptyCategory category={category} />
    if (filteredAndSortedItems.length === 0 || grouping?.sections.length === 0) {
      return (
        <>
          {banner && <div className="px-4 pt-3">{banner}</div>}
          <EmptyState
            icon={SearchX}
            title="No matching items"
            actions={<Button onClick={resetFilters}>Reset Filters</Button>}
          >
            Try clearing your search or turning off active filters.
          </EmptyState>
        </>
      )
    }
    // Changing one of the values in `choice` scrolls to the top; density and collapsing are not
    // among them and keep the position.
    return (
      <LibraryList
        visibleItems={visibleItems}
        sections={grouping?.sections}
        collapsedSet={collapsedSet}
        isCompact={prefs.viewDensity === 'compact'}
        choice={[
          searchText,
          prefs.groupingMode,
          prefs.smartStrategy,
          prefs.sortOrder,
          prefs.selectedGroupFilter,
        ].join()}
        banner={banner}
        inputsOf={(item) => ({
          item,
          isFavorite: favorites.has(item),
          isSelected: selectedKeys.has(item.itemKey),
          selectionActive: selected.length > 0,
          assignedGroup: grouping ? undefined : groupOfItem.get(item.itemKey),
        })}
      />
    )
  }

  // Custom mode shows the pill bar even without pills, smart mode only with at least one.
  return (
    <ControlsContext value={controls}>
      {scope && grouping && (isCustom || grouping.pills.length > 0) && (
        <LibraryGroupPillBar
          scope={scope}
          isSmart={!isCustom}
          totalCount={filteredAndSortedItems.length}
          grouping={grouping}
          onSelectGroupFilter={(selectedGroupFilter) => updatePrefs({ selectedGroupFilter })}
          onNewGroup={onNewGroup}
          onPromoteAllSmartGroups={promoteAll}
        />
      )}
      {drawBody()}
      {scope && selected.length > 0 && (
        <BulkAssignFloatingBar scope={scope} selected={selected} groups={groups} onNewGroup={onNewGroup} />
      )}
      <ExplorerContextMenu menu={menu} onClose={() => setMenu(null)} />
    </ControlsContext>
  )
})

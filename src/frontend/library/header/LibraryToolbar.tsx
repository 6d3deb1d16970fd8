/*
 * Draws the library's row of view options: search, grouping, sorting, the favorites filter and
 * density. Apart from the search text, which the parent owns, each control shows a value from the
 * category's prefs and writes it back through updatePrefs. Controls for grouping and favorites
 * need a scope, so a category without one gets search, sorting and density alone. Changing the
 * grouping also resets the group filter.
 */
import { LayoutGrid, List, Sparkles, Star } from 'lucide-react'
import type { Ref } from 'react'
import { FilledStar } from '@/frontend/library/categoryIcons'
import type { LibrarySortOrder } from '@/frontend/library/categoryPrefs'
import { LIBRARY_GROUP_FILTER_ALL } from '@/frontend/library/groupFilter'
import type { ShownCategory } from '@/frontend/library/pipeline/useCategory'
import { Button } from '@/frontend/ui/Button'
import { Select } from '@/frontend/ui/overlay/Select'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { SearchField } from '@/frontend/ui/SearchField'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Toolbar, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'
import {
  getDefaultSmartStrategy,
  getLibraryUnit,
  getSmartStrategyOptions,
} from '@/shared/library/libraryCategoryMeta'

/**
 * The const assertion keeps the values as literal types, so the control's onChange yields one of
 * these modes and not just a string.
 */
const GROUPING_MODES = [
  { value: 'custom', label: 'Custom' },
  { value: 'smart', label: 'Smart', icon: Sparkles },
  { value: 'all', label: 'All' },
] as const

const DENSITIES = [
  { value: 'cards', label: 'Cards', icon: LayoutGrid, hint: 'Card Grid view' },
  { value: 'compact', label: 'List', icon: List, hint: 'Compact List view' },
] as const

/**
 * An order without onlyIn is offered in every category; the others depend on figures or dates that
 * just the listed categories are offered to sort by.
 */
const SORT_ORDERS: { value: LibrarySortOrder; label: string; onlyIn?: LibraryViewCategory[] }[] = [
  { value: 'mru', label: 'Recently Used' },
  { value: 'name_asc', label: 'Name (A–Z)' },
  {
    value: 'updated_desc',
    label: 'Last Modified',
    onlyIn: ['insights', 'worksheets', 'savedQueries', 'favorites'],
  },
  { value: 'rows_desc', label: 'Row Count', onlyIn: ['tables'] },
  { value: 'cols_desc', label: 'Column Count', onlyIn: ['tables', 'views'] },
]

/**
 * Goes straight after the unit in the placeholder, hence the leading space. Categories not listed
 * add nothing.
 */
const SEARCHED_BY: Partial<Record<LibraryViewCategory, string>> = {
  tables: ' by name, schema, or column',
  savedQueries: ' by name, SQL, or table',
}

const StrategySelect = ({ shown: { category, prefs, updatePrefs } }: { shown: ShownCategory }) => {
  const options = getSmartStrategyOptions(category)
  // The stored strategy may not be among this category's options. The select then shows the
  // default, without writing it to the prefs until the user picks something.
  const isKnown = options.some(({ value }) => value === prefs.smartStrategy)
  // A new strategy produces other groups, so a filter picked among the old ones may match none of
  // them; the same update therefore sets the filter back to all.
  return (
    <>
      <span className="-mr-2 ml-1.5 @max-[1000px]:hidden whitespace-nowrap text-muted text-sm">
        Group by:
      </span>
      <Select
        label="Group by"
        className="@max-[850px]:max-w-34"
        variant="quiet"
        options={options}
        value={isKnown ? prefs.smartStrategy : getDefaultSmartStrategy(category)}
        onChange={(smartStrategy) =>
          updatePrefs({ smartStrategy, selectedGroupFilter: LIBRARY_GROUP_FILTER_ALL })
        }
      />
    </>
  )
}

interface LibraryToolbarProps {
  shown: ShownCategory
  searchField: Ref<HTMLInputElement>
  searchText: string
  onSearch: (text: string) => void
}

export const LibraryToolbar = ({ shown, searchField, searchText, onSearch }: LibraryToolbarProps) => {
  const { category, scope, items, prefs, updatePrefs } = shown
  // A category can hold a sort order that it doesn't offer, so the list below also lets the
  // current one through. With rows_desc set in views, Row Count stays listed until another order
  // is chosen; without that, the select would have no option for its value.
  const { groupingMode, sortOrder, favoritesOnly, viewDensity } = prefs
  // The placeholder names the number of items from 2 up: 12 items give "Search 12 " and then the
  // unit, while 0 or 1 give just "Search " and the unit. The unit is asked for with a count of 0,
  // so its form doesn't vary with the items. The grouping mode resets the group filter for the
  // same reason as the strategy does.
  return (
    <Toolbar aria-label="Library options" wraps className="shrink-0 px-4">
      <SearchField
        ref={searchField}
        label="Search library"
        placeholder={`Search ${items.length > 1 ? `${items.length} ` : ''}${getLibraryUnit(category, 0)}${SEARCHED_BY[category] ?? ''}…`}
        clearLabel="Clear search"
        shortcut="/"
        className="mr-1 max-w-100 grow-[100] basis-36"
        value={searchText}
        onChange={onSearch}
      />
      {scope && (
        <SegmentedControl
          aria-label="Grouping mode"
          options={GROUPING_MODES}
          value={groupingMode}
          onChange={(groupingMode) =>
            updatePrefs({ groupingMode, selectedGroupFilter: LIBRARY_GROUP_FILTER_ALL })
          }
        />
      )}
      {scope && groupingMode === 'smart' && <StrategySelect shown={shown} />}
      <ToolbarSpacer />
      <Select
        label="Sort items"
        variant="quiet"
        options={SORT_ORDERS.filter(
          ({ value, onlyIn }) => !onlyIn || onlyIn.includes(category) || value === sortOrder,
        )}
        value={sortOrder}
        onChange={(sortOrder) => updatePrefs({ sortOrder })}
      />
      {scope && (
        <Tooltip text="Show only starred favorites in this category">
          <Button
            icon={favoritesOnly ? FilledStar : Star}
            iconWhen="small"
            variant={favoritesOnly ? 'active' : 'quiet'}
            aria-pressed={favoritesOnly}
            onClick={() => updatePrefs({ favoritesOnly: !favoritesOnly })}
          >
            Starred
          </Button>
        </Tooltip>
      )}
      <SegmentedControl
        aria-label="View density"
        labelsWhenRoomy
        options={DENSITIES}
        value={viewDensity}
        onChange={(viewDensity) => updatePrefs({ viewDensity })}
      />
    </Toolbar>
  )
}

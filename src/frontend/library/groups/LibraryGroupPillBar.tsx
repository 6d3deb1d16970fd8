/*
 * Draws the bar of pills that filter a category by group and that also take dropped items. The
 * chosen filter comes in through `grouping` and choices go out through callbacks; the bar's own
 * state is how far it has been scrolled. A first batch of pills is drawn, which grows with
 * scrolling and reaches far enough to include the selected pill, so that this one can scroll
 * itself into view. The button at the end saves smart groups as custom ones or starts a new group,
 * depending on the mode.
 */
import { FolderPlus, Sparkles } from 'lucide-react'
import { type UIEvent, useState, type WheelEvent } from 'react'
import { LIBRARY_GROUP_FILTER_ALL } from '@/frontend/library/groupFilter'
import type { Grouping, LibrarySection } from '@/frontend/library/pipeline/sections'
import type { GroupScope } from '@/frontend/library/pipeline/useCategory'
import { Button } from '@/frontend/ui/Button'
import { FilterPill } from '@/frontend/ui/FilterPill'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { roving } from '@/frontend/ui/roving'
import { GroupDot, GroupRing } from './GroupMarks'
import { useGroupDrop } from './itemDrag'
import '@/frontend/ui/tabTrack.css'

interface GroupPillProps {
  scope: GroupScope
  section: LibrarySection
  isSelected: boolean
  onSelectGroupFilter: (filter: string) => void
}

const GroupPill = ({ scope, section, isSelected, onSelectGroupFilter }: GroupPillProps) => {
  // `dropProps` can be missing, when the section takes no drops. The title then leaves out the
  // hint, and spreading undefined below adds no handlers.
  const { isOver, dropProps } = useGroupDrop(scope, section)
  const { id, kind, label, items } = section
  const dropHint = ` · Click to filter or drop items to ${kind === 'custom' ? 'assign' : 'unassign'}`
  return (
    <FilterPill
      label={label}
      count={items.length}
      mark={kind === 'ungrouped' ? <GroupRing /> : <GroupDot colorToken={section.colorToken} />}
      title={`${label} (${items.length})${dropProps ? dropHint : ''}`}
      ref={isSelected ? reveal : undefined}
      pressed={isSelected}
      dropLabel={isOver ? (kind === 'custom' ? 'Drop to assign' : 'Unassign') : undefined}
      onClick={() => onSelectGroupFilter(isSelected ? LIBRARY_GROUP_FILTER_ALL : id)}
      {...dropProps}
    />
  )
}

/** A large schema has hundreds of groups: more pills are drawn as the bar is scrolled. */
const PILLS_AT_A_TIME = 30

/**
 * Kept outside the component so that the ref callback stays the same function. React runs a ref
 * callback again whenever it changes, so an inline one would pull the bar back to the selected
 * pill at each render. On removal it is called with null.
 */
const reveal = (pill: Element | null) => void pill?.scrollIntoView({ block: 'nearest', inline: 'nearest' })

/** A mouse has no wheel for sideways. */
const scrollSideways = ({ currentTarget, deltaY }: WheelEvent) => currentTarget.scrollBy(deltaY, 0)

interface LibraryGroupPillBarProps {
  scope: GroupScope
  isSmart: boolean
  totalCount: number
  grouping: Grouping
  onSelectGroupFilter: (filter: string) => void
  onNewGroup: () => void
  onPromoteAllSmartGroups: () => void
}

export const LibraryGroupPillBar = (props: LibraryGroupPillBarProps) => {
  const { scope, isSmart, totalCount, grouping, onSelectGroupFilter, onNewGroup, onPromoteAllSmartGroups } =
    props
  const { pills, selectedGroupFilter } = grouping
  // A number of pills, not of pixels; a further batch is drawn beyond it.
  const [reached, setReached] = useState(0)
  // With no selected pill the index is -1, so `reached` decides and the first render draws up to
  // 30. If the pill at index 75 is selected, 105 are drawn, because it has to exist before it can
  // be scrolled to.
  const drawnCount =
    Math.max(
      reached,
      pills.findIndex(({ id }) => id === selectedGroupFilter),
    ) + PILLS_AT_A_TIME
  const drawMore = ({ currentTarget: bar }: UIEvent) => {
    // True when less than one bar width is left to the right: at 400 pixels wide with 2000 of
    // content, that is past 1200. The number drawn so far becomes `reached`, so 30 grows to 60 and
    // then to 90. The limit at the number of pills makes the value settle, after which scrolling
    // causes no more updates.
    if (bar.scrollLeft + 2 * bar.clientWidth > bar.scrollWidth) setReached(Math.min(drawnCount, pills.length))
  }
  return (
    <div className="flex h-10 shrink-0 items-center gap-2 border-line border-b bg-subtle pr-4 pl-3">
      <div
        role="toolbar"
        aria-label="Groups"
        className="tab-track flex min-w-0 flex-1 scroll-px-6 items-center gap-1.5 overflow-x-auto p-1"
        onWheel={scrollSideways}
        onScroll={drawMore}
        {...roving('horizontal')}
      >
        <FilterPill
          label={isSmart ? 'All Smart Groups' : 'All Groups'}
          count={totalCount}
          pressed={selectedGroupFilter === LIBRARY_GROUP_FILTER_ALL}
          onClick={() => onSelectGroupFilter(LIBRARY_GROUP_FILTER_ALL)}
        />
        {pills.slice(0, drawnCount).map((section) => (
          <GroupPill
            key={section.id}
            scope={scope}
            section={section}
            isSelected={section.id === selectedGroupFilter}
            onSelectGroupFilter={onSelectGroupFilter}
          />
        ))}
      </div>
      {isSmart ? (
        <Tooltip text="Convert all current smart buckets into editable custom groups">
          <Button
            size="small"
            variant="soft"
            icon={Sparkles}
            iconWhen="tiny"
            pill
            onClick={onPromoteAllSmartGroups}
          >
            Save as Custom Groups
          </Button>
        </Tooltip>
      ) : (
        <Button size="small" variant="dashed" icon={FolderPlus} pill onClick={onNewGroup}>
          New Group
        </Button>
      )}
    </div>
  )
}

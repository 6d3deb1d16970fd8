/*
 * Draws the items as cards or compact rows, flat or in sections, inside one scrolling box. Items
 * or sections first become a single array of rows, headers included. A short list draws all of
 * them, while a long one asks the virtualizer which indexes are in sight. The drawn rows are then
 * gathered by section again, so that each section can be a drop target.
 */
import { useVirtualizer } from '@tanstack/react-virtual'
import { type ReactNode, useCallback, useLayoutEffect, useMemo } from 'react'
import { useGroupDrop } from '@/frontend/library/groups/itemDrag'
import { LibraryGroupSectionHeader } from '@/frontend/library/groups/LibraryGroupSectionHeader'
import type { LibraryItemViewInputs } from '@/frontend/library/items/itemParts'
import { LibraryItemCard } from '@/frontend/library/items/LibraryItemCard'
import { LibraryItemRow } from '@/frontend/library/items/LibraryItemRow'
import type { LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import { buildItemRows, buildSectionRows, type LibraryVirtualRow } from '@/frontend/library/pipeline/rows'
import type { LibrarySection } from '@/frontend/library/pipeline/sections'
import { cx } from '@/frontend/ui/cx'
import { useSize } from '@/frontend/ui/useSize'
import { groupBy } from '@/shared/groupBy'
import { useControls } from './controls'

/** A list of more items draws only the rows in sight. */
const VIRTUALIZATION_THRESHOLD = 60

/**
 * Checked from wide to narrow: 1400 pixels give 4 columns in a long list but 3 in a short one, 700
 * give 2, and 599 give 1.
 */
const countColumns = (width: number, isLong: boolean): number => {
  if (width >= 1340 && isLong) return 4
  if (width >= 920) return 3
  return width >= 600 ? 2 : 1
}

/**
 * Keyed by row kind. They only stand in until a row is drawn and its real height is measured.
 */
const ESTIMATED_HEIGHTS = { 'section-header': 44, 'compact-row': 40, 'card-row': 150 }

const UNDER_DRAG = 'rounded-xl bg-range/8 outline-dashed outline-2 outline-accent outline-offset-2'

/**
 * The index counts through all rows of the list, not those of the section, since the virtualizer
 * matches measured elements by it.
 */
interface DrawnRow {
  row: LibraryVirtualRow
  index: number
}

interface LibraryGroupSectionProps {
  section: LibrarySection | undefined
  /** Those of its rows that are in sight. */
  rows: DrawnRow[]
  /** Undefined: the list is short, and drawn whole. */
  measureRow: ((element: Element | null) => void) | undefined
  gridColumns: number
  inputsOf: (item: LibraryItem) => LibraryItemViewInputs
}

/** In a short list, items can be dropped anywhere on a section; in a long one, only on its header. */
const LibraryGroupSection = ({
  section,
  rows,
  measureRow,
  gridColumns,
  inputsOf,
}: LibraryGroupSectionProps) => {
  // Called for the flat list too, with an undefined section, so that the hook runs on every
  // render.
  const { isOver, dropProps } = useGroupDrop(useControls().scope, section)
  const drop = { ...dropProps, className: cx(isOver && UNDER_DRAG) }

  const draw = (row: LibraryVirtualRow): ReactNode => {
    switch (row.kind) {
      // The header takes the drop in a long list, where the section element holds just the rows in
      // sight. The hint for an empty section appears only in a short list.
      case 'section-header':
        return (
          <div className="pt-1">
            <div {...(measureRow && drop)}>
              <LibraryGroupSectionHeader row={row} isUnderDrag={isOver} />
            </div>
            {!measureRow && !row.isCollapsed && row.section.items.length === 0 && (
              <p className="mb-3 rounded-xl border border-hairline border-dashed p-4 text-center text-muted text-sm">
                Drag items here or right-click any item → Move to Group
              </p>
            )}
          </div>
        )
      // Each row draws its own sides and bottom; the first and last add the rounded ends, so a run
      // of rows looks like one box.
      case 'compact-row':
        return (
          <div
            className={cx(
              'overflow-hidden border-line border-x border-b bg-surface',
              row.isFirst && 'rounded-t-xl border-t',
              row.isLast && 'mb-3 rounded-b-xl',
            )}
          >
            <LibraryItemRow {...inputsOf(row.item)} />
          </div>
        )
      // The zero minimum lets columns shrink below the width of their content, so a long name
      // can't widen the grid.
      case 'card-row':
        return (
          <div
            className="grid gap-3 pb-3"
            style={{ gridTemplateColumns: `repeat(${gridColumns}, minmax(0, 1fr))` }}
          >
            {row.items.map((item) => (
              <LibraryItemCard key={item.rowKey} {...inputsOf(item)} />
            ))}
          </div>
        )
    }
  }

  // `flow-root` keeps the margins of a row inside its wrapper, so that the measured height
  // includes them.
  return (
    <section aria-label={section?.label} {...(!measureRow && drop)}>
      {rows.map(({ row, index }) => (
        <div key={row.key} ref={measureRow} data-index={index} className="flow-root">
          {draw(row)}
        </div>
      ))}
    </section>
  )
}

interface LibraryListProps {
  /** In order, without those of collapsed sections. */
  visibleItems: readonly LibraryItem[]
  /** Undefined: one flat list. */
  sections: readonly LibrarySection[] | undefined
  collapsedSet: ReadonlySet<string>
  isCompact: boolean
  /** The list goes back to its top when this changes. */
  choice: string
  inputsOf: (item: LibraryItem) => LibraryItemViewInputs
  banner: ReactNode
}

export const LibraryList = ({
  visibleItems,
  sections,
  collapsedSet,
  isCompact,
  choice,
  inputsOf,
  banner,
}: LibraryListProps) => {
  const { ref: scroller, width } = useSize()
  const { ref: top, height: scrollMargin } = useSize()
  // Counts items, not rows: 60 are drawn whole, 61 are virtualized.
  const isLong = visibleItems.length > VIRTUALIZATION_THRESHOLD
  const gridColumns = countColumns(width, isLong)
  // Compact rows ignore the column count, so resizing doesn't rebuild them.
  const layout = isCompact ? 'compact' : gridColumns
  const rows = useMemo(
    () => (sections ? buildSectionRows(sections, collapsedSet, layout) : buildItemRows(visibleItems, layout)),
    [sections, collapsedSet, visibleItems, layout],
  )

  // The hook must run for a short list too, so it gets a count of 0 there. Keys tie measured
  // heights to rows rather than positions, and the memoized key function spares computing all
  // positions again on each render.
  const virtualizer = useVirtualizer({
    count: isLong ? rows.length : 0,
    getScrollElement: () => scroller.current,
    // An index past the end falls back to the compact height.
    estimateSize: (at) => ESTIMATED_HEIGHTS[rows[at]?.kind ?? 'compact-row'],
    getItemKey: useCallback((at: number) => rows[at]?.key ?? at, [rows]),
    overscan: isCompact ? 8 : 2,
    scrollMargin,
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice is another list
  useLayoutEffect(() => void scroller.current?.scrollTo(0, 0), [choice])

  const inSight = virtualizer.getVirtualItems()
  const indexes = isLong ? inSight.map(({ index }) => index) : [...rows.keys()]
  const drawn = indexes.flatMap((index) => (rows[index] ? { row: rows[index], index } : []))
  // Row starts include the scroll margin, so it is taken off again. With a margin of 100 and ten
  // rows of 40 above the first drawn one, that row starts at 500 and the padding is 400.
  const room = {
    height: virtualizer.getTotalSize(),
    paddingTop: (inSight[0]?.start ?? scrollMargin) - scrollMargin,
  }

  // Scroll anchoring is off because the browser would otherwise shift the position itself while
  // the virtualizer changes padding and heights.
  return (
    <div
      ref={scroller}
      className="min-h-0 flex-1 overflow-y-auto pr-1.5 pb-16 pl-4 [overflow-anchor:none] [scrollbar-gutter:stable]"
    >
      <div ref={top} className={cx(sections && !banner ? 'pt-1' : 'pt-3')}>
        {banner}
      </div>
      <div style={isLong ? room : undefined}>
        {[...groupBy(drawn, ({ row }) => row.section)].map(([section, own]) => (
          <LibraryGroupSection
            key={section?.id ?? 'flat'}
            section={section}
            rows={own}
            measureRow={isLong ? virtualizer.measureElement : undefined}
            gridColumns={gridColumns}
            inputsOf={inputsOf}
          />
        ))}
      </div>
    </div>
  )
}

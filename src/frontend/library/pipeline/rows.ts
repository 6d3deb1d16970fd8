/*
 * Flattens sections into the single list of rows that is displayed, with a header before the rows
 * of each open section. A list without groups calls `buildItemRows` directly and passes no
 * section. Row keys carry the section's id, or "flat", so they stay distinct across sections.
 */
import type { LibraryItem } from './libraryItem'
import type { LibrarySection } from './sections'

/** One line of the list. The rows of a list without groups have no section. */
export type LibraryVirtualRow = { key: string } & (
  | {
      kind: 'section-header'
      section: LibrarySection
      isCollapsed: boolean
      canMoveUp: boolean
      canMoveDown: boolean
    }
  | { kind: 'compact-row'; section?: LibrarySection; item: LibraryItem; isFirst: boolean; isLast: boolean }
  | { kind: 'card-row'; section?: LibrarySection; items: LibraryItem[] }
)

/** How many cards stand side by side, or one compact row for each item. */
type RowLayout = number | 'compact'

export const buildItemRows = (
  items: readonly LibraryItem[],
  layout: RowLayout,
  section?: LibrarySection,
): LibraryVirtualRow[] => {
  const place = section?.id ?? 'flat'
  if (layout === 'compact') {
    return items.map((item, at) => ({
      kind: 'compact-row',
      key: `row:${place}:${item.rowKey}`,
      section,
      item,
      isFirst: at === 0,
      isLast: at === items.length - 1,
    }))
  }
  // Seven items at three to a row give ceil(7 / 3) = 3 rows, the last holding one. No items give
  // no rows. The layout must be at least 1, since it divides the count.
  return Array.from({ length: Math.ceil(items.length / layout) }, (_, at) => ({
    kind: 'card-row',
    key: `cards:${place}:${at}`,
    section,
    items: items.slice(at * layout, (at + 1) * layout),
  }))
}

export const buildSectionRows = (
  sections: readonly LibrarySection[],
  collapsedSet: ReadonlySet<string>,
  layout: RowLayout,
): LibraryVirtualRow[] =>
  sections.flatMap((section, at) => {
    const isCollapsed = collapsedSet.has(section.id)
    // A section can move past a custom neighbour only. In custom A, custom B, ungrouped, A can
    // move down and B can move up, but B cannot pass the ungrouped section.
    const header: LibraryVirtualRow = {
      kind: 'section-header',
      key: `sec:${section.id}`,
      section,
      isCollapsed,
      canMoveUp: sections[at - 1]?.kind === 'custom',
      canMoveDown: sections[at + 1]?.kind === 'custom',
    }
    return isCollapsed ? [header] : [header, ...buildItemRows(section.items, layout, section)]
  })

/*
 * Flattens the explorer's sections and item lists into one array of rows. Blocks and their
 * sections are walked in the order given: a section yields its heading and, when expanded, either
 * an empty row or its items. Favorites and local files are listed in full, while the other
 * sections go through pickTopItems with the connection's recency entries and may end in a row that
 * leads to the rest.
 */
import type { ExpandedSectionMap } from '@/frontend/explorer/expandedSections'
import type { SectionBlock, SectionKey } from '@/frontend/explorer/sections'
import { getCategoryMruEntries, type LibraryMruMap } from '@/frontend/library/recencyMap'
import type { ExplorerItem } from '@/frontend/state/items/explorerItem'
import type { ItemLists } from '@/frontend/state/items/itemLists'
import { pickTopItems } from '@/frontend/state/items/pickTopItems'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import { type ExplorerRow, itemRow } from './explorerRow'

interface Tree {
  blocks: readonly SectionBlock[]
  expandedSections: ExpandedSectionMap
  lists: ItemLists
  favorites: readonly ExplorerItem[]
  mruByConnection: LibraryMruMap
  connectionId: string | null
}

export const buildTreeRows = (tree: Tree): ExplorerRow[] => {
  const { blocks, expandedSections, lists, favorites, mruByConnection, connectionId } = tree

  const listTopItems = (section: LibraryCategory): ExplorerRow[] => {
    const items = lists[section]
    // The count is the size of the whole section, not the number left out: with 11 tables of which
    // 9 are visible, it says 11.
    const rest = { key: `rest:${section}`, kind: 'rest', section, count: items.length } as const
    const mruEntries = getCategoryMruEntries(mruByConnection, connectionId, section)
    const { visible, showLibraryRow } = pickTopItems(section, items, mruEntries)
    const rows: ExplorerRow[] = visible.map((item, at) => itemRow(item, { isTopSlot: at === 0 }))
    return showLibraryRow ? [...rows, rest] : rows
  }

  const listItems = (section: SectionKey): ExplorerRow[] => {
    if (section === 'favorites') {
      // The favorites flag also changes the key, so an item that is listed in its own section too
      // doesn't give two rows the same key.
      return favorites.map((item) => itemRow(item, { inFavorites: true, showTypeBadge: true }))
    }
    return section === 'localFiles' ? lists.localFiles.map((item) => itemRow(item)) : listTopItems(section)
  }

  return blocks.flatMap((block) =>
    block.flatMap((section, at): ExplorerRow[] => {
      const { length: count } = section === 'favorites' ? favorites : lists[section]
      const head = {
        key: `section:${section}`,
        kind: 'section',
        section,
        count,
        startsBlock: at === 0,
      } as const
      // A collapsed section still tells its count in the heading, but its items are not picked.
      if (!expandedSections[section]) return [head]
      return count === 0
        ? [head, { key: `empty:${section}`, kind: 'empty', section }]
        : [head, ...listItems(section)]
    }),
  )
}

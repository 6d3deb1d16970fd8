import { getSectionLabel, type SectionKey } from '@/frontend/explorer/sections'
import { type ExplorerItem, getItemId, getItemName } from '@/frontend/state/items/explorerItem'
import type { FavoriteKind } from '@/shared/library/favoriteRef'
import type { LibraryCategory } from '@/shared/library/libraryCategory'

/** One line of the explorer's list. Keys are unique in it. */
export type ExplorerRow = { key: string } & (
  | { kind: 'section'; section: SectionKey; count: number; startsBlock: boolean }
  | ItemRow
  /** Leads to the items that the section doesn't show. */
  | { kind: 'rest'; section: LibraryCategory; count: number }
  | { kind: 'empty'; section: SectionKey }
)

export interface ItemRow {
  kind: 'item'
  item: ExplorerItem
  inFavorites: boolean
  /** The first of its section. */
  isTopSlot: boolean
  /** Says what the item is, where its section doesn't. */
  showTypeBadge: boolean
  /** What the filter looked for. */
  query: string
}

const prefixes: Record<FavoriteKind, string> = {
  insight: 'ins',
  worksheet: 'ws',
  savedQuery: 'sq',
  table: 'tbl',
  view: 'view',
  procedure: 'proc',
  function: 'func',
  trigger: 'trigger',
  localFile: 'file',
}

export const itemRow = (item: ExplorerItem, place: Partial<Omit<ItemRow, 'kind' | 'item'>> = {}) => ({
  key: `${place.inFavorites ? 'fav-' : ''}${prefixes[item.kind]}:${getItemId(item)}`,
  kind: 'item' as const,
  item,
  inFavorites: false,
  isTopSlot: false,
  showTypeBadge: false,
  query: '',
  ...place,
})

/** What typed letters are compared with: names without their schema, which may begin all of them. */
export const getTypedName = (row: ExplorerRow): string => {
  if (row.kind === 'section') return getSectionLabel(row.section)
  return row.kind === 'item' ? getItemName(row.item) : ''
}

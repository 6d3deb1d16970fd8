/*
 * Narrows the items to those matching a search text, and orders them by a chosen figure. Both
 * return new arrays and leave their input as it was. The search keeps one lower-case text per item
 * object, while sorting works out its figures afresh on each call.
 */
import type { LibrarySortOrder } from '@/frontend/library/categoryPrefs'
import { getItemLabel, getUpdatedAt } from '@/frontend/state/items/explorerItem'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { compareNames } from '@/shared/library/compareNames'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'
import { isArtifactCategory } from '@/shared/library/libraryCategoryMeta'
import type { LibraryItem } from './libraryItem'

const wordsOfTable = ({ fullName, schema, columns }: CatalogTable) => [
  fullName,
  schema,
  ...columns.map(({ name }) => name),
]

/**
 * The facts added to an item count too, such as a query's tables and badge. Undefined entries are
 * harmless, as joining turns them into empty text. Procedures and functions share the default.
 */
const listSearchWords = (item: LibraryItem): (string | undefined)[] => {
  switch (item.kind) {
    case 'insight':
      return [item.insight.name, item.insight.description, item.insight.visualType, item.sourceLabel]
    case 'savedQuery':
      return [item.query.name, item.query.sql, item.query.kind, ...item.referencedTables, item.safety.badge]
    case 'worksheet':
      return [item.worksheet.name, item.worksheet.sourceLabel, item.worksheet.isDraft ? 'draft' : 'saved']
    case 'table':
      return wordsOfTable(item.table)
    case 'view':
      return wordsOfTable(item.view)
    case 'localFile':
      return [item.fileConn.name, item.fileConn.type, item.fileConn.filePath]
    case 'trigger':
      return [item.routine.fullName, item.routine.schema, item.targetTable]
    default:
      return [item.routine.fullName, item.routine.schema]
  }
}

/** Finds the items that hold every word of a text, in any order. An item's own text is put together once, when needed. */
export const createSearch = (groupOfItem: ReadonlyMap<string, { name: string }>) => {
  // Held by item object, so rebuilt items get a new text and old ones can be collected. The text
  // includes the group's name: when groups or assignments change, a new search must be created, or
  // old names would still match.
  const haystacks = new WeakMap<LibraryItem, string>()
  const buildSearchHaystack = (item: LibraryItem): string => {
    const haystack = [groupOfItem.get(item.itemKey)?.name, ...listSearchWords(item)].join(' ').toLowerCase()
    haystacks.set(item, haystack)
    return haystack
  }
  return (items: readonly LibraryItem[], searchText: string): LibraryItem[] => {
    // Words hold no whitespace and an item's parts are joined by spaces, so a word cannot match
    // across two parts. Blank text leaves no words, and `every` then accepts each item.
    const words = searchText.toLowerCase().split(/\s+/).filter(Boolean)
    return items.filter((item) =>
      words.every((word) => (haystacks.get(item) ?? buildSearchHaystack(item)).includes(word)),
    )
  }
}

/**
 * A missing or unreadable date parses to NaN, which would upset the comparison, so it becomes 0.
 */
const getItemUpdatedMs = (item: LibraryItem): number => Date.parse(getUpdatedAt(item) ?? '') || 0

const countColumns = (item: LibraryItem): number => {
  if (item.kind === 'table') return item.table.columns.length
  return item.kind === 'view' ? item.view.columns.length : 0
}

/** The larger figure first, and by name where they are equal. */
export const sortItems = (
  items: readonly LibraryItem[],
  sortOrder: LibrarySortOrder,
  category: LibraryViewCategory,
  lastUsed: ReadonlyMap<string, number>,
): LibraryItem[] => {
  const figures: Record<LibrarySortOrder, (item: LibraryItem) => number> = {
    name_asc: () => 0,
    updated_desc: getItemUpdatedMs,
    // The brackets let -1 stand both for other kinds and for tables without an estimate, which
    // keeps them behind a table known to have 0 rows.
    rows_desc: (item) => (item.kind === 'table' ? item.table.rowCountEstimate : undefined) ?? -1,
    cols_desc: countColumns,
    mru: ({ itemKey }) => lastUsed.get(itemKey) ?? 0,
  }
  // Figures and ties are worked out once per item, before the sort compares them. With `name_asc`
  // both are 0 throughout, so the name decides alone.
  const breakTie = sortOrder === 'mru' && isArtifactCategory(category) ? getItemUpdatedMs : () => 0
  return items
    .map((item) => ({
      item,
      figure: figures[sortOrder](item),
      tie: breakTie(item),
      name: getItemLabel(item),
    }))
    .sort((a, b) => b.figure - a.figure || b.tie - a.tie || compareNames(a.name, b.name))
    .map(({ item }) => item)
}

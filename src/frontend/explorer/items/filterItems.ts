/*
 * Narrows the item lists to the rows whose label, worksheet source or group name contains the
 * typed text, and takes from the first hit the category in which a library search begins. Labels
 * are lowered here, but group names are compared as they come, so they must be in lower case
 * already.
 */
import { type ExplorerItem, getItemCategory, getItemLabel } from '@/frontend/state/items/explorerItem'
import type { ItemLists } from '@/frontend/state/items/itemLists'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import { type GroupNames, getGroupName } from './groupNames'

/** The query is in lower case. */
const matches = (item: ExplorerItem, query: string, groupNames: GroupNames): boolean =>
  getItemLabel(item).toLowerCase().includes(query) ||
  (item.kind === 'worksheet' && item.worksheet.sourceLabel?.toLowerCase().includes(query)) ||
  getGroupName(groupNames, item)?.includes(query) === true

export const filterItems = (lists: ItemLists, text: string, groupNames: GroupNames): ExplorerItem[] => {
  // Text made of blanks alone trims to nothing, which each label contains, so no row is dropped.
  const query = text.trim().toLowerCase()
  // This order decides which hit comes first, and so which library category is picked.
  return [
    lists.insights,
    lists.worksheets,
    lists.savedQueries,
    lists.tables,
    lists.views,
    lists.procedures,
    lists.functions,
    lists.triggers,
    lists.localFiles,
  ].flatMap((list) => list.filter((item) => matches(item, query, groupNames)))
}

/** Where the library's own search starts for the same text. */
export const pickBestSearchLibraryCategory = ([first]: readonly ExplorerItem[]): LibraryCategory =>
  (first && getItemCategory(first)) ?? 'tables'

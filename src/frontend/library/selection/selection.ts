import { deleteItem } from '@/frontend/library/items/itemActions'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import { showToast } from '@/frontend/shell/toasts'
import { getFavoriteRef } from '@/frontend/state/items/explorerItem'
import { mayLoseEdits } from '@/frontend/state/items/mayDelete'
import { countOf } from '@/shared/counts'

/** In the order of selection. The store's keys may name items that have been deleted since. */
export const findSelectedItems = (
  items: readonly LibraryItem[],
  selectedKeys: readonly string[],
): LibraryItem[] => {
  if (selectedKeys.length === 0) return []
  const byKey = new Map(items.map((item) => [item.itemKey, item]))
  return selectedKeys.flatMap((key) => byKey.get(key) ?? [])
}

/** Both ends and all between them; undefined when one of the two isn't shown. */
export const findRange = (
  shown: readonly LibraryItem[],
  anchorKey: string,
  item: LibraryItem,
): string[] | undefined => {
  const ends = [shown.findIndex(({ itemKey }) => itemKey === anchorKey), shown.indexOf(item)]
  if (ends.includes(-1)) return undefined
  return shown.slice(Math.min(...ends), Math.max(...ends) + 1).map(({ itemKey }) => itemKey)
}

export const handleBulkStar = (connectionId: string, items: readonly LibraryItem[]): void => {
  const { addFavorites, clearSelection } = useLibraryStore.getState()
  const added = addFavorites(connectionId, items.map(getFavoriteRef))
  if (added > 0) showToast(`Added ${countOf(added, 'item')} to Favorites`, 'success')
  else showToast('All selected items are already starred')
  clearSelection()
}

/** Goes on after a failure. The last message counts only what went, and keeps the errors. */
export const handleBulkDelete = async (items: readonly LibraryItem[]): Promise<void> => {
  if (!(await mayLoseEdits(items))) return
  useLibraryStore.getState().clearSelection()
  const errors: string[] = []
  for (const item of items) {
    const outcome = await deleteItem(item)
    if (!outcome.ok) errors.push(outcome.error)
  }
  const deleted = `Deleted ${countOf(items.length - errors.length, 'item')}`
  if (errors.length === 0) return showToast(deleted)
  const failed = `${countOf(errors.length, 'item')} could not be deleted`
  const summary = errors.length < items.length ? `${deleted}; ${failed}` : failed
  showToast([summary, ...new Set(errors)].join('\n'), 'error')
}

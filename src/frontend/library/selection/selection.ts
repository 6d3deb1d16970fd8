import { deleteItem } from '@/frontend/library/items/itemActions'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import { showToast } from '@/frontend/shell/toasts'
import { getFavoriteRef } from '@/frontend/state/items/explorerItem'
import { mayLoseEdits } from '@/frontend/state/items/mayDelete'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { countOf } from '@/shared/counts'
import type { Outcome } from '@/shared/outcome'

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
  let failures = 0
  const errors = new Set<string>()
  const count = (outcome: Outcome, deletions: number) => {
    if (outcome.ok) return
    failures += deletions
    errors.add(outcome.error)
  }
  // All at once: one by one, each query would write the file that holds them all.
  const queryIds = items.flatMap((item) => (item.kind === 'savedQuery' ? item.query.id : []))
  if (queryIds.length > 0) {
    count(await useWorkbenchStore.getState().deleteSavedQueries(queryIds), queryIds.length)
  }
  for (const item of items) if (item.kind !== 'savedQuery') count(await deleteItem(item), 1)
  const deleted = `Deleted ${countOf(items.length - failures, 'item')}`
  if (failures === 0) return showToast(deleted)
  const failed = `${countOf(failures, 'item')} could not be deleted`
  const summary = failures < items.length ? `${deleted}; ${failed}` : failed
  showToast([summary, ...errors].join('\n'), 'error')
}

import type { FavoriteRef } from '@/shared/library/favoriteRef'
import { type ExplorerItem, getItemId } from './explorerItem'
import type { ItemLists } from './itemLists'

const keyOf = ({ kind, id }: FavoriteRef) => `${kind}:${id}`

/** In the order in which they were starred. What is gone or hidden keeps its star and shows again when it is back. */
export const resolveConnectionFavorites = (
  refs: readonly FavoriteRef[],
  lists: ItemLists,
): ExplorerItem[] => {
  if (refs.length === 0) return []
  const items = new Map<string, ExplorerItem>()
  for (const item of Object.values(lists).flat()) {
    items.set(keyOf({ kind: item.kind, id: getItemId(item) }), item)
  }
  return refs.flatMap((ref) => items.get(keyOf(ref)) ?? [])
}

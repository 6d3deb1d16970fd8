import type { ShelfItem } from '@/shared/insights/shelfItem'

/** The same field in the same grouping, whatever it is called and however it is written. */
const isSameShelfItem = (a: ShelfItem, b: ShelfItem): boolean =>
  a.field === b.field &&
  (a.dateBucket ?? null) === (b.dateBucket ?? null) &&
  (a.aggregation ?? null) === (b.aggregation ?? null)

const toGap = (insertIndex: number, length: number): number =>
  Math.min(Math.max(Math.floor(insertIndex), 0), length)

/** Moves an item to a gap between items, 0 being before the first. The very same list when nothing moves. */
export const reorderShelfItem = (list: ShelfItem[], fromIndex: number, insertIndex: number): ShelfItem[] => {
  const gap = toGap(insertIndex, list.length)
  const item = list[fromIndex]
  if (!item || gap === fromIndex || gap === fromIndex + 1) return list
  return list.toSpliced(fromIndex, 1).toSpliced(gap > fromIndex ? gap - 1 : gap, 0, item)
}

/** Puts an item into a gap, or moves it there when the list has it. A full shelf loses an item at its far end. */
export const insertShelfItem = (
  list: ShelfItem[],
  item: ShelfItem,
  insertIndex: number,
  maxItems = 4,
): ShelfItem[] => {
  const present = list.findIndex((other) => isSameShelfItem(other, item))
  if (present >= 0) return reorderShelfItem(list, present, insertIndex)
  const gap = toGap(insertIndex, list.length)
  const longer = list.toSpliced(gap, 0, item)
  if (longer.length <= maxItems) return longer
  return gap >= maxItems ? longer.slice(-maxItems) : longer.slice(0, maxItems)
}

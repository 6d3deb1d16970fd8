/*
 * Names a shelf item by its alias, else by "Count" for counted rows, else by its field, wrapped in
 * the aggregation unless that is missing or NONE.
 */
import type { Aggregation } from '@/shared/insights/aggregation'
import type { ShelfItem } from '@/shared/insights/shelfItem'

export const formatShelfLabel = (shelf: ShelfItem, defaultAgg?: Aggregation): string => {
  const alias = shelf.alias?.trim()
  if (alias) return alias
  const aggregation = shelf.aggregation ?? defaultAgg
  if (shelf.countsRows && aggregation === 'COUNT') return 'Count'
  return aggregation && aggregation !== 'NONE' ? `${aggregation}(${shelf.field})` : shelf.field
}

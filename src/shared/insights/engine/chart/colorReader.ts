import type { RowValues } from '@/shared/data/cellValue'
import { labelReader } from '@/shared/insights/engine/rows/groupFinder'
import { OTHER_LABEL } from '@/shared/insights/engine/values/labels'
import type { ShelfItem } from '@/shared/insights/shelfItem'

/** Nobody tells more apart, and a series for each of thousands of customers would hold the window for minutes. */
const MOST_COLORS = 200

/** The label of a row's colour. The first to be met have their own, all further ones share one. */
export const colorReader = (color: ShelfItem): ((row: RowValues) => string) => {
  const read = labelReader(color)
  const known = new Set<string>()
  return (row) => {
    const label = read(row)
    if (known.size < MOST_COLORS) known.add(label)
    return known.has(label) ? label : OTHER_LABEL
  }
}

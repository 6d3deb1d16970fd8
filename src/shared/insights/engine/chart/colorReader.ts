import type { RowValues } from '@/shared/data/cellValue'
import { labelReader } from '@/shared/insights/engine/rows/groupFinder'
import type { Bucketed } from '@/shared/insights/engine/values/bucketValue'
import { nameRest } from '@/shared/insights/engine/values/labels'

/** Nobody can tell more colours apart, and thousands of series would freeze the window for minutes. */
const MOST_COLORS = 200

/** The label of a row's colour. The first colours keep their own labels, all further ones share one. */
export const colorReader = (color: Bucketed): ((row: RowValues) => string) => {
  const read = labelReader(color)
  const known = new Set<string>()
  return (row) => {
    const label = read(row)
    if (known.size < MOST_COLORS) known.add(label)
    return known.has(label) ? label : nameRest((name) => known.has(name))
  }
}

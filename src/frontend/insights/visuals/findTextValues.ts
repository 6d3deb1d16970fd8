import { formatCountOf } from '@/shared/counts'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { isBlank, isDash } from '@/shared/insights/engine/values/cells'
import { parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { VisualType } from '@/shared/insights/visualType'
import type { VisualSettings } from './visualPatch'

const DRAW_ALL_MEASURES = new Set<VisualType>(['bar', 'horizontal_bar', 'stacked_bar', 'line', 'area', 'kpi'])

interface TextValues {
  /** There is no number beside them. */
  isAll: boolean
  note: string
}

const findInMeasure = (
  { field, aggregation = 'SUM' }: ShelfItem,
  rows: RowValues[],
): TextValues | undefined => {
  if (aggregation === 'COUNT' || aggregation === 'COUNT_DISTINCT') return undefined
  const read = cellReader(field)
  let isAll = true
  let areDates = true
  let dashes = 0
  let texts = 0
  for (const row of rows) {
    const cell = read(row)
    if (toFiniteNumber(cell) !== null) isAll = false
    else if (isDash(cell)) dashes += 1
    else if (typeof cell === 'string' && !isBlank(cell)) {
      texts += 1
      areDates &&= parseUtcDate(cell) !== null
    }
  }
  if (isAll && texts + dashes > 0)
    return { isAll, note: `${field} holds ${areDates && texts > 0 ? 'dates' : 'text'}: nothing to sum` }
  return texts > 0 ? { isAll, note: `${field}: ${formatCountOf(texts, 'text value')} left out` } : undefined
}

/** What a visual leaves out of its measures, as it is no number; `problem` where there is nothing else to draw. */
export const findTextValues = (
  { visualType, encoding: { y } }: Pick<VisualSettings, 'visualType' | 'encoding'>,
  rows: RowValues[],
): { problem?: string; leftOut: string[] } => {
  // The measures of a scorecard lie elsewhere.
  const shown = visualType === 'scorecard' ? [] : DRAW_ALL_MEASURES.has(visualType) ? y : y.slice(0, 1)
  const found = shown.map((item) => findInMeasure(item, rows))
  const notes = [...new Set(found.flatMap((values) => values?.note ?? []))]
  // A point on a map is worth drawing without its number.
  const isEmpty = visualType !== 'geo_points' && found.every((values) => values?.isAll)
  return isEmpty ? { problem: notes[0], leftOut: [] } : { leftOut: notes }
}

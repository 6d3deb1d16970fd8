import { formatExportCountOf } from '@/shared/counts'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import type { Aggregation } from '@/shared/insights/aggregation'
import { isBlank, isDash } from '@/shared/insights/engine/values/cells'
import { parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'
import { readFigure } from '@/shared/insights/engine/values/toFiniteNumber'
import { oncePerColumn } from './oncePerColumn'

interface FoundTexts {
  /** The column holds no numbers at all. */
  isAll: boolean
  note: string
}

const findInColumn = oncePerColumn((rows, field): FoundTexts | undefined => {
  const read = cellReader(field)
  let isAll = true
  let areDates = true
  let dashes = 0
  let texts = 0
  for (const row of rows) {
    const cell = read(row)
    if (readFigure(cell) !== null) isAll = false
    else if (isDash(cell)) dashes += 1
    else if (typeof cell === 'string' && !isBlank(cell)) {
      texts += 1
      areDates &&= parseUtcDate(cell) !== null
    }
  }
  if (isAll && texts + dashes > 0)
    return { isAll, note: `${field} holds ${areDates && texts > 0 ? 'dates' : 'text'}: nothing to sum` }
  return texts > 0
    ? { isAll, note: `${field}: ${formatExportCountOf(texts, 'text value')} left out` }
    : undefined
})

/** The cells of a measure that are left out because they aren't numbers. */
export const findTexts = (
  rows: RowValues[],
  field: string,
  aggregation?: Aggregation,
): FoundTexts | undefined =>
  aggregation === 'COUNT' || aggregation === 'COUNT_DISTINCT' ? undefined : findInColumn(rows, field)

/*
 * Averages how long a column's different labels are, skipping blanks and capping both rows and
 * labels to bound the work.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { isBlank } from '@/shared/insights/engine/values/cells'

const ROWS_SEEN = 300
const ENOUGH_LABELS = 50

/** Over the different values of a column's first rows; 0 when there are none. */
export const averageLabelLength = (fieldName: string, rows: RowValues[]): number => {
  const read = cellReader(fieldName)
  const labels = new Set<string>()
  let total = 0
  for (const row of rows.slice(0, ROWS_SEEN)) {
    if (labels.size === ENOUGH_LABELS) break
    const value = read(row)
    if (isBlank(value)) continue
    const label = plainCellText(value)
    // This check has to precede the add, or each label would look known and the total stay 0.
    if (!labels.has(label)) total += label.length
    labels.add(label)
  }
  return labels.size === 0 ? 0 : total / labels.size
}

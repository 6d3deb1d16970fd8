import { formatExportCountOf } from '@/shared/counts'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { getEffectiveXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import { isBlank } from '@/shared/insights/engine/values/cells'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { VisualType } from '@/shared/insights/visualType'

/** A line over time has no place for rows without a date: after the last month, they would look like the next. */
export const leaveOutUndated = (
  rows: RowValues[],
  encoding: InsightEncoding,
  visualType: VisualType,
): { dated: RowValues[]; note?: string } => {
  const time = getEffectiveXLevels(encoding).find(({ dateBucket = 'raw' }) => dateBucket !== 'raw')
  if (!time || (visualType !== 'line' && visualType !== 'area')) return { dated: rows }
  const read = cellReader(time.field)
  const dated = rows.filter((row) => !isBlank(read(row)))
  const count = rows.length - dated.length
  return count > 0 && dated.length > 0
    ? { dated, note: `${time.field}: ${formatExportCountOf(count, 'row')} without a date left out` }
    : { dated: rows }
}

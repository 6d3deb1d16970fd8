/*
 * Derives a first pivot from the classified fields, keeping the rest of the fallback encoding.
 * Grouping fields make the rows, a date or a third group makes the columns, and the best measure
 * fills the cells.
 */
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { pickBestMeasure, tellsRowsApart } from '@/shared/insights/recognition/pickBestFields'
import { shelfMeasure } from '@/shared/insights/recognition/shelfMeasure'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { ALL_PIVOT_OPTIONS } from './allPivotOptions'

export const buildStarterPivotEncoding = (
  classifiedFields: ClassifiedField[],
  fallback: InsightEncoding,
): InsightEncoding => {
  const [first] = classifiedFields
  // Fields that tell rows apart are left out, as they would give nearly a row per record.
  const groups = classifiedFields
    .filter((field) => (field.kind === 'dimension' || field.kind === 'geo') && !tellsRowsApart(field))
    .map(({ name }) => ({ field: name }))
  const date = classifiedFields.find(({ kind }) => kind === 'date')
  const measure = pickBestMeasure(classifiedFields.filter(({ kind }) => kind === 'measure'))

  const pickRows = (): ShelfItem[] => {
    // The date makes the columns. As rows, too, its periods would leave nearly all cells empty.
    if (groups.length > 0 || date) return groups.slice(0, 2)
    if (fallback.x) return [fallback.x]
    return first ? [{ field: first.name }] : []
  }
  // Without any measure, records are counted by the first field; with no fields at all, the list
  // is empty.
  const pickMeasures = (): ShelfItem[] => {
    if (measure) return [shelfMeasure(measure)]
    if (fallback.y.length > 0) return fallback.y
    return first ? [{ field: first.name, aggregation: 'COUNT' }] : []
  }
  // Region, product and channel without a date give rows by the first two and columns by channel.
  // The options are copied, so the shared constant isn't handed out.
  return {
    ...fallback,
    pivotRows: pickRows(),
    pivotColumns: date ? [{ field: date.name, dateBucket: 'iso_month' }] : groups.slice(2, 3),
    y: pickMeasures(),
    pivotOptions: { ...ALL_PIVOT_OPTIONS },
  }
}

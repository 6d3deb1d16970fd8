import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { inferNumberFormat } from '@/shared/insights/recognition/inferNumberFormat'
import { pickBestMeasure } from '@/shared/insights/recognition/pickBestFields'
import type { ShelfItem } from '@/shared/insights/shelfItem'

/** The measure on the shelf, else the most telling one of the data. */
export const pickStarterMeasure = (
  classifiedFields: ClassifiedField[],
  { y: [shelved] }: InsightEncoding,
): ShelfItem | undefined => {
  if (shelved?.field) return shelved
  const best = pickBestMeasure(classifiedFields.filter(({ kind }) => kind === 'measure'))
  return best && { field: best.name, aggregation: 'SUM', format: inferNumberFormat(best) }
}

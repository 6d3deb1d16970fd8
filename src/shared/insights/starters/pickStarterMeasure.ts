/*
 * Chooses the measure that the calendar and tree starters share, returning undefined if there is
 * none so that each caller can decide on its own fallback.
 */
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { pickBestMeasure } from '@/shared/insights/recognition/pickBestFields'
import { shelfMeasure } from '@/shared/insights/recognition/shelfMeasure'
import type { ShelfItem } from '@/shared/insights/shelfItem'

/** The measure on the shelf, else the most telling one of the data. */
export const pickStarterMeasure = (
  classifiedFields: ClassifiedField[],
  { y: [shelved] }: InsightEncoding,
): ShelfItem | undefined => {
  // Only the first y item counts, and one with an empty field is treated as absent.
  if (shelved?.field) return shelved
  const best = pickBestMeasure(classifiedFields.filter(({ kind }) => kind === 'measure'))
  return best && shelfMeasure(best)
}

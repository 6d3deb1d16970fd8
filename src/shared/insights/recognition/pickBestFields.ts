import { rateMeasure } from '@/shared/columns/rateMeasure'
import type { ClassifiedField } from './classifiedField'

/** What may only be names made of digits has fewer different values than a figure. */
const rateVariety = ({ meaning, stats }: ClassifiedField): number =>
  meaning.isSure ? 0 : stats.distinctCount

/** Of equal ones the first. */
export const pickBestMeasure = (measures: ClassifiedField[]): ClassifiedField | undefined =>
  measures.toSorted(
    (a, b) => rateMeasure(b.meaning) - rateMeasure(a.meaning) || rateVariety(b) - rateVariety(a),
  )[0]

/** A few groups read best, and a single one says nothing. */
const rateDistinctCount = (count: number): number => {
  if (count === 1) return 2
  if (count < 1 || count > 100) return 0
  return count <= 12 ? 40 : count <= 30 ? 25 : 10
}

/** Names read better than periods and numbers. */
const rateDimension = ({ meaning, stats }: ClassifiedField): number =>
  (meaning.role === 'group' ? 30 : 0) + rateDistinctCount(stats.distinctCount)

/** Grouped by it, nearly every row would stand alone. */
export const tellsRowsApart = ({ meaning: { role } }: Pick<ClassifiedField, 'meaning'>): boolean =>
  role === 'key' || role === 'text'

export const pickBestDimension = (
  dimensions: ClassifiedField[],
  excludeName?: string,
): ClassifiedField | undefined =>
  dimensions
    .filter((field) => field.name !== excludeName && !tellsRowsApart(field))
    .toSorted((a, b) => rateDimension(b) - rateDimension(a))[0]

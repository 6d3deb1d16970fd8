import type { ClassifiedField } from './classifiedField'
import { tellsRowsApart } from './columnRoles'
import { PREFERRED_MEASURE_RE } from './fieldNames'

export const pickBestMeasure = (measures: ClassifiedField[]): ClassifiedField | undefined =>
  measures.find(({ name }) => PREFERRED_MEASURE_RE.test(name)) ?? measures[0]

/** A few groups read best, and a single one says nothing. */
const rateDistinctCount = (count: number): number => {
  if (count === 1) return 2
  if (count < 1 || count > 100) return 0
  return count <= 12 ? 40 : count <= 30 ? 25 : 10
}

const rateDimension = ({ name, stats }: ClassifiedField): number =>
  (tellsRowsApart(name) ? 0 : 30) + rateDistinctCount(stats.distinctCount)

export const pickBestDimension = (
  dimensions: ClassifiedField[],
  excludeName?: string,
): ClassifiedField | undefined =>
  dimensions
    .filter(({ name }) => name !== excludeName)
    .toSorted((a, b) => rateDimension(b) - rateDimension(a))[0]

/*
 * Ranks the columns that aren't measures by adding points for kind, number of distinct values and
 * not telling rows apart.
 */
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { tellsRowsApart } from '@/shared/insights/recognition/columnRoles'

const scoreDistinct = (count: number): number => {
  if (count < 1 || count > 80) return 0
  if (count === 1) return 1
  if (count <= 12) return 40
  return count <= 30 ? 28 : 12
}

const scoreKind = ({ kind, geoRole }: ClassifiedField): number => {
  if (kind === 'date') return 6
  if (kind === 'dimension') return 15
  return geoRole === 'latitude' || geoRole === 'longitude' ? -40 : 12
}

/**
 * A dimension with 20 values gets 35 + 15 + 28 = 78, or 43 if its name tells rows apart.
 */
const score = (field: ClassifiedField): number =>
  (tellsRowsApart(field.name) ? 0 : 35) + scoreKind(field) + scoreDistinct(field.stats.distinctCount)

/** The columns that a tree may split by, the most telling first. */
export const rankDecompCandidateDimensions = (classifiedFields: ClassifiedField[]): ClassifiedField[] =>
  classifiedFields.filter(({ kind }) => kind !== 'measure').toSorted((a, b) => score(b) - score(a))

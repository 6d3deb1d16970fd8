import type { BriefcaseSlicer } from '@/shared/exports/briefcaseExport'
import type { BriefcasePayloadTile } from '@/shared/exports/briefcasePayload'
import type { BriefcaseDimension } from '@/shared/exports/briefcaseTile'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { listConditions } from '@/shared/insights/engine/rows/followCrossFilters'
import { orderLabels } from '@/shared/insights/engine/values/compareBucketValues'

const MAX_SLICERS = 4
const MAX_CHOICES = 100

interface Candidate extends BriefcaseDimension {
  tileCount: number
  values: Set<string>
}

/**
 * The fields that most tiles can be filtered by, each in its most frequent date bucket. For a field that the window
 * has filtered, "All" would promise rows that aren't in the file.
 */
export const extractBriefcaseSlicers = (
  tiles: BriefcasePayloadTile[],
  crossFilters: CrossFilter[] = [],
): BriefcaseSlicer[] => {
  const filtered = new Set(crossFilters.flatMap(listConditions).map(({ field }) => field.toLowerCase()))
  const candidates = new Map<string, Candidate>()
  for (const { dimensionColumn: field, crossFilterValues = [], crossFilterRows, dateBuckets } of tiles) {
    if (!field || filtered.has(field.toLowerCase()) || crossFilterValues.length === 0) continue
    const dateBucket = dateBuckets?.find((dimension) => dimension.field === field)?.dateBucket
    const key = `${dateBucket} ${field.toLowerCase()}`
    const candidate = candidates.get(key) ?? { field, dateBucket, tileCount: 0, values: new Set() }
    candidates.set(key, candidate)
    candidate.tileCount++
    // `crossFilterValues` is cut to a maximum; the rows show whether there are too many values.
    const values = crossFilterRows?.map(({ dimensions }) => dimensions[field]) ?? crossFilterValues
    for (const value of values) if (value) candidate.values.add(value)
  }
  return [...candidates.values()]
    .filter(({ values }) => values.size >= 2 && values.size <= MAX_CHOICES)
    .sort((a, b) => b.tileCount - a.tileCount || a.field.localeCompare(b.field))
    .filter(
      ({ field }, place, ranked) =>
        ranked.findIndex((other) => other.field.toLowerCase() === field.toLowerCase()) === place,
    )
    .slice(0, MAX_SLICERS)
    .map(({ field, dateBucket, values }) => ({
      field,
      dateBucket,
      label: field,
      values: [...values].sort(orderLabels([...values])),
    }))
}

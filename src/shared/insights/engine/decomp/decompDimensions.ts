/*
 * Turns a split dimension, meaning a field with an optional date bucket, into a key, a labelled
 * option and a count of its members. An alias only shapes the label.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { decompDimKey } from '@/shared/insights/configs/decompDimKey'
import type { DateBucket } from '@/shared/insights/dateBucket'
import type { DecompDimension } from '@/shared/insights/decompConfig'
import { labelReader } from '@/shared/insights/engine/rows/groupFinder'
import type { DecompDimensionOption } from './decompTree'

const DATE_BUCKET_LABELS: Partial<Record<DateBucket, string>> = {
  year: 'Year',
  quarter: 'Quarter',
  month: 'Month',
  week: 'Week',
  day: 'Day',
  iso_day: 'Date',
  iso_month: 'Year-Month',
}

export const keyOf = ({ field, dateBucket }: DecompDimension): string => decompDimKey(field, dateBucket)

/** What names the dimension, and nothing else of the record. */
export const dimensionOf = ({ field, dateBucket }: DecompDimension): DecompDimension => ({
  field,
  ...(dateBucket && { dateBucket }),
})

/**
 * A non-blank alias wins. Otherwise a bucket listed above goes in brackets, as in "Created
 * (Month)", and a raw or unlisted one leaves the bare field.
 */
const formatDecompDimensionLabel = ({ field, dateBucket = 'raw', alias }: DecompDimension): string =>
  alias?.trim() || (DATE_BUCKET_LABELS[dateBucket] ? `${field} (${DATE_BUCKET_LABELS[dateBucket]})` : field)

export const toDimensionOption = (dimension: DecompDimension): DecompDimensionOption => ({
  ...dimensionOf(dimension),
  label: formatDecompDimensionLabel(dimension),
})

/**
 * Counts distinct labels, not raw cells, through the same reader that `groupRows` splits by.
 */
export const countMembers = (rows: RowValues[], dimension: DecompDimension): number =>
  new Set(rows.map(labelReader(dimension))).size

import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { decompDimKey } from '@/shared/insights/configs/decompDimKey'
import type { DateBucket } from '@/shared/insights/dateBucket'
import type { DecompDimension } from '@/shared/insights/decompConfig'
import { createBucketReader } from '@/shared/insights/engine/values/bucketValue'
import type { DecompDimensionOption } from './decompTree'

const BUCKET_WORDS: Partial<Record<DateBucket, string>> = {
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

const formatDecompDimensionLabel = ({ field, dateBucket = 'raw', alias }: DecompDimension): string =>
  alias?.trim() || (BUCKET_WORDS[dateBucket] ? `${field} (${BUCKET_WORDS[dateBucket]})` : field)

export const toDimensionOption = (dimension: DecompDimension): DecompDimensionOption => ({
  ...dimensionOf(dimension),
  label: formatDecompDimensionLabel(dimension),
})

/** Gives the member of the dimension that a row belongs to. */
export const memberReader = ({ field, dateBucket }: DecompDimension): ((row: RowValues) => string) => {
  const read = cellReader(field)
  const toBucket = createBucketReader(dateBucket)
  return (row) => toBucket(read(row))
}

export const countMembers = (rows: RowValues[], dimension: DecompDimension): number =>
  new Set(rows.map(memberReader(dimension))).size

import type { RowValues } from '@/shared/data/cellValue'
import { groupBy } from '@/shared/groupBy'
import type { DateBucket } from '@/shared/insights/dateBucket'
import { labelReader } from '@/shared/insights/engine/rows/groupFinder'
import { orderLabels, PLAIN_NUMBER_RE } from '@/shared/insights/engine/values/compareBucketValues'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'

interface DistinctValue {
  key: string
  count: number
}

type Order = (a: DistinctValue, b: DistinctValue) => number

const CALENDAR_PARTS: DateBucket[] = ['quarter', 'month', 'week', 'day']
const YEAR_FIRST_RE = /^\d{4}(?:[-/]|$)/

const isText = ({ key }: DistinctValue): number => Number(!PLAIN_NUMBER_RE.test(key))

const chooseOrder = (values: DistinctValue[], dateBucket: DateBucket): Order => {
  const compare = orderLabels(values.map(({ key }) => key))
  const naturally: Order = (a, b) => compare(a.key, b.key)
  const mostly = (pattern: RegExp) =>
    values.filter(({ key }) => pattern.test(key)).length >= values.length * 0.8
  if (CALENDAR_PARTS.includes(dateBucket)) return naturally
  if (dateBucket === 'year' || mostly(YEAR_FIRST_RE)) return (a, b) => naturally(b, a)
  if (mostly(PLAIN_NUMBER_RE)) return (a, b) => isText(a) - isText(b) || naturally(a, b)
  return (a, b) => b.count - a.count || naturally(a, b)
}

/** A field's values with their rows: parts of the calendar in its order, dates newest first, texts by frequency. */
export const listDistinctValues = (
  rows: RowValues[],
  field: string,
  dateBucket: DateBucket = 'raw',
): DistinctValue[] => {
  const groups = groupBy(rows, labelReader({ field, dateBucket }))
  const values = [...groups].map(([key, { length }]) => ({ key, count: length }))
  const isBlank = ({ key }: DistinctValue) => key === BLANK_LABEL
  const filled = values.filter((value) => !isBlank(value))
  return [...filled.sort(chooseOrder(filled, dateBucket)), ...values.filter(isBlank)]
}

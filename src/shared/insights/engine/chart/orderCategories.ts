/*
 * Decides the order of a chart's categories. A sort by value first reduces each category's
 * accumulators to one number, while a sort by label is left to orderGroups. Without a sort from
 * the user, the levels and a sample of the first labels decide between the two, or the order stays
 * as it was.
 */
import { createPeriodReader } from '@/shared/columns/periods'
import { finalizeAccumulator, mergeAccumulators } from '@/shared/insights/engine/rows/accumulator'
import { orderGroups } from '@/shared/insights/engine/values/compareBucketValues'
import type { CategorySort } from '@/shared/insights/insightEncoding'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { Category, GroupedRows, Part } from './groupRows'

const EXAMINED = 30
/**
 * Only dates with a day may have more text after them, such as a time.
 */
const PERIOD_RE = /^(?:-?\d+(?:\.\d+)?$|\d{4}-\d{2}$|\d{4}-\d{2}-\d{2})/

/** Whether most labels are periods or numbers, which have an order of their own. */
const looksLikeChronologicalCategory = (categories: string[]): boolean => {
  if (categories.length < 2) return false
  const examined = categories.slice(0, EXAMINED)
  const readPeriod = createPeriodReader(examined)
  const periods = examined.filter((label) => PERIOD_RE.test(label) || readPeriod(label))
  // Of 30 labels, 24 are enough and 23 are not.
  return periods.length / examined.length >= 0.8
}

const firstLabel = ({ labels: [label = ''] }: Category): string => label

/** With colours, the value of all of them together. */
const readValue = ({ accumulators }: Category, parts: Part[], measureIndex: number): number => {
  // An index past the last part falls back to that part. With colours, the part only tells the
  // measure, which all of them share.
  const place = Math.min(measureIndex, parts.length - 1)
  const part = parts[place]
  if (!part) return 0
  const { aggregation, start } = part.measure
  if (part.colorGroup === undefined) return finalizeAccumulator(accumulators[place], aggregation) ?? 0
  // Merging into a fresh accumulator leaves the category's own untouched, and finalizing only
  // afterwards keeps an average from becoming an average of averages.
  const total = start()
  for (const accumulator of accumulators) if (accumulator) mergeAccumulators(total, accumulator)
  return finalizeAccumulator(total, aggregation) ?? 0
}

/**
 * Each value is read once, before sorting. Equal values keep their order, and the list in the
 * grouped rows isn't reordered.
 */
const sortByValue = (
  { categories, parts }: GroupedRows,
  isDescending: boolean,
  measureIndex = 0,
): Category[] =>
  categories
    .map((category) => ({ category, value: readValue(category, parts, measureIndex) }))
    .sort((a, b) => (isDescending ? b.value - a.value : a.value - b.value))
    .map(({ category }) => category)

/**
 * As the user sorts them. Else periods and hierarchies by label, and others largest first (`isRanked`)
 * or as first met.
 */
export const orderCategories = (
  grouped: GroupedRows,
  levels: ShelfItem[],
  sortBy: CategorySort | undefined,
  isRanked: boolean,
): Category[] => {
  const { categories } = grouped
  const isDescending = sortBy?.direction === 'desc'
  if (sortBy && sortBy.target !== 'x') return sortByValue(grouped, isDescending, sortBy.measureIndex)
  const hasOwnOrder =
    sortBy ||
    levels.length > 1 ||
    levels.some(({ dateBucket = 'raw' }) => dateBucket !== 'raw') ||
    looksLikeChronologicalCategory(categories.slice(0, EXAMINED).map(firstLabel))
  if (hasOwnOrder) return categories.toSorted(orderGroups(categories, isDescending))
  // Unranked, this is the grouped list itself and not a copy.
  return isRanked ? sortByValue(grouped, true) : categories
}

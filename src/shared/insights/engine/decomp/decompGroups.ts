/*
 * Splits rows by a dimension, reduces each member to one number, and then orders the members or
 * picks the dimension to split by. `resolveMeasureContext` settles what is measured, and its
 * result travels through `groupRows` into `measureRows`. Sorting by value and both steps of a
 * smart split share `compareValues`, so they agree on ties and on missing values.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { groupBy } from '@/shared/groupBy'
import type { Aggregation } from '@/shared/insights/aggregation'
import type { DecompDimension, DecompSortOrder } from '@/shared/insights/decompConfig'
import { measureReader } from '@/shared/insights/engine/chart/readMeasures'
import {
  createAccumulator,
  finalizeAccumulator,
  updateAccumulator,
} from '@/shared/insights/engine/rows/accumulator'
import { labelReader } from '@/shared/insights/engine/rows/groupFinder'
import { formatShelfLabel } from '@/shared/insights/engine/shelf/formatShelfLabel'
import type { Bucketed } from '@/shared/insights/engine/values/bucketValue'
import { compareBucketValues, orderLabels } from '@/shared/insights/engine/values/compareBucketValues'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { ROW_COUNT } from '@/shared/insights/recognition/countRows'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type { SmartDirection } from './decompTree'

/** Values that differ by no more are equal: sums depend on the order of their rows. */
const SMART_SPLIT_EPSILON = 1e-9

export interface DecompMeasureContext {
  field: string
  aggregation: Aggregation
  label: string
  format?: ValueFormat
  /** Members don't add up to their parent. */
  isNonAdditive: boolean
  read: (row: RowValues) => unknown
}

export const resolveMeasureContext = ({ y: [first] }: Pick<InsightEncoding, 'y'>): DecompMeasureContext => {
  // Without a first measure, or with one whose field is empty, rows are counted. The format then
  // stays unset, even if the blank item carries one.
  const item = first?.field ? first : ROW_COUNT
  const { field, aggregation = 'SUM' } = item
  return {
    field,
    aggregation,
    label: formatShelfLabel(item, 'SUM'),
    format: first?.field ? first.format : undefined,
    isNonAdditive: ['AVG', 'MIN', 'MAX', 'COUNT_DISTINCT'].includes(aggregation),
    read: measureReader(item),
  }
}

/** The rows of one member, and their measure. */
export interface DecompGroupEntry {
  rawValue: string
  rows: RowValues[]
  value: number | null
}

export const measureRows = (
  rows: RowValues[],
  { aggregation, read }: DecompMeasureContext,
): number | null => {
  // All rows feed one accumulator, and the aggregation picks its number from it only at the end.
  const accumulator = createAccumulator(aggregation === 'COUNT_DISTINCT')
  for (const row of rows) updateAccumulator(accumulator, read(row))
  return finalizeAccumulator(accumulator, aggregation)
}

/** In the order in which the members first appear. */
export const groupRows = (
  rows: RowValues[],
  dimension: Bucketed,
  measure: DecompMeasureContext,
): DecompGroupEntry[] =>
  [...groupBy(rows, labelReader(dimension))].map(([rawValue, members]) => ({
    rawValue,
    rows: members,
    value: measureRows(members, measure),
  }))

/** Below zero when `a` comes first. Missing values come last. */
const compareValues = (a: number | null, b: number | null, direction: SmartDirection): number => {
  // One null gives 1 or -1 whatever the direction. Two give 0, which leaves the order to the next
  // criterion.
  if (a === null || b === null) return Number(a === null) - Number(b === null)
  const lead = direction === 'high' ? b - a : a - b
  // For 'high', 5 against 8 gives 3, so the 8 goes first. 0.1 + 0.2 against 0.3 gives 0, a tie,
  // where rounding noise would otherwise decide.
  return Math.abs(lead) > SMART_SPLIT_EPSILON ? lead : 0
}

const compareGroups = (a: DecompGroupEntry, b: DecompGroupEntry, direction: SmartDirection): number =>
  compareValues(a.value, b.value, direction) || compareBucketValues(a.rawValue, b.rawValue)

export const sortGroupedEntries = (
  groups: DecompGroupEntry[],
  sortOrder: DecompSortOrder,
): DecompGroupEntry[] => {
  // Built from all labels at once, before the sort starts. `toSorted` leaves the caller's array in
  // its order.
  const compareLabels = orderLabels(groups.map(({ rawValue }) => rawValue))
  return groups.toSorted((a, b) =>
    sortOrder === 'alpha'
      ? compareLabels(a.rawValue, b.rawValue)
      : compareGroups(a, b, sortOrder === 'desc' ? 'high' : 'low'),
  )
}

export const findBestGroup = (
  groups: DecompGroupEntry[],
  direction: SmartDirection,
): DecompGroupEntry | undefined => {
  let best: DecompGroupEntry | undefined
  for (const group of groups) {
    // `Number.isFinite` also rejects null, so a missing or infinite value can't win. The strict
    // comparison keeps the earlier group on a full tie.
    if (Number.isFinite(group.value) && (!best || compareGroups(group, best, direction) < 0)) best = group
  }
  return best
}

export interface DecompSplit {
  dimension: DecompDimension
  groups: DecompGroupEntry[]
  /** Only in a smart split. */
  winner?: DecompGroupEntry
}

/** The candidate whose best member is the most extreme. One with a single member explains nothing, and comes last. */
export const findSmartSplitDimension = (
  rows: RowValues[],
  candidates: DecompDimension[],
  measure: DecompMeasureContext,
  direction: SmartDirection,
): DecompSplit | undefined => {
  // Groups all rows once per candidate, so the cost grows with both.
  const splits = candidates.map((dimension) => ({ dimension, groups: groupRows(rows, dimension, measure) }))
  // Candidates without a finite member drop out. With 'high', a winner of 90 among three members
  // beats 90 among seven, and a lone member of 100 comes after both. On a full tie the stable sort
  // keeps the order of the candidates.
  const [best] = splits
    .flatMap((split) => {
      const winner = findBestGroup(split.groups, direction)
      return winner ? [{ ...split, winner }] : []
    })
    .sort(
      (a, b) =>
        Number(a.groups.length < 2) - Number(b.groups.length < 2) ||
        compareValues(a.winner.value, b.winner.value, direction) ||
        a.groups.length - b.groups.length,
    )
  const [first] = splits
  // If no candidate has a finite value, the first one still splits, led by its first group. That
  // winner is undefined when there are no rows, and without candidates there is no split at all.
  return best ?? (first && { ...first, winner: first.groups[0] })
}

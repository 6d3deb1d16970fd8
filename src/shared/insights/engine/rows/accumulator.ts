import { plainCellText } from '@/shared/grid/rows/cellText'
import type { Aggregation } from '@/shared/insights/aggregation'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'

/** The running state of an aggregation over one group of rows. */
export interface AggregateAccumulator {
  sum: number
  count: number
  numericCount: number
  min: number
  max: number
  first: number | null
  /** Present only for distinct counts. */
  distinctSet?: Set<string>
}

export const createAccumulator = (needsDistinct: boolean): AggregateAccumulator => {
  const accumulator: AggregateAccumulator = {
    sum: 0,
    count: 0,
    numericCount: 0,
    min: Number.POSITIVE_INFINITY,
    max: Number.NEGATIVE_INFINITY,
    first: null,
  }
  if (needsDistinct) accumulator.distinctSet = new Set()
  return accumulator
}

export const updateAccumulator = (
  acc: AggregateAccumulator,
  rawVal: unknown,
  countBlankRows = false,
): void => {
  if (isBlank(rawVal)) {
    if (countBlankRows) acc.count++
    return
  }
  acc.count++
  acc.distinctSet?.add(plainCellText(rawVal))
  const number = toFiniteNumber(rawVal)
  if (number === null) return
  acc.sum += number
  acc.numericCount++
  if (number < acc.min) acc.min = number
  if (number > acc.max) acc.max = number
  acc.first ??= number
}

export const mergeAccumulators = (target: AggregateAccumulator, src: AggregateAccumulator): void => {
  target.sum += src.sum
  target.count += src.count
  target.numericCount += src.numericCount
  target.min = Math.min(target.min, src.min)
  target.max = Math.max(target.max, src.max)
  target.first ??= src.first
  if (target.distinctSet) for (const text of src.distinctSet ?? []) target.distinctSet.add(text)
}

/** Null where the group has no value for the aggregation. */
export const finalizeAccumulator = (
  acc: AggregateAccumulator | undefined,
  aggregation: Aggregation | undefined,
): number | null => {
  if (!acc) return null
  const ifNumeric = (value: number) => (acc.numericCount > 0 ? value : null)
  switch (aggregation) {
    case 'SUM':
      return ifNumeric(acc.sum)
    case 'AVG':
      return ifNumeric(acc.sum / acc.numericCount)
    case 'MIN':
      return ifNumeric(acc.min)
    case 'MAX':
      return ifNumeric(acc.max)
    case 'NONE':
      return acc.first
    case 'COUNT':
      return acc.count
    case 'COUNT_DISTINCT':
      return acc.distinctSet?.size ?? acc.count
    default:
      return ifNumeric(acc.sum) ?? acc.count
  }
}

import { plainCellText } from '@/shared/grid/rows/cellText'
import type { Aggregation } from '@/shared/insights/aggregation'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { readFigure } from '@/shared/insights/engine/values/toFiniteNumber'

/** The running state of an aggregation over one group of rows. */
export interface AggregateAccumulator {
  sum: number
  /** What rounding has taken from the sum: thousands of amounts would else add up to 226831.67000000016. */
  lost: number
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
    lost: 0,
    count: 0,
    numericCount: 0,
    min: Number.POSITIVE_INFINITY,
    max: Number.NEGATIVE_INFINITY,
    first: null,
  }
  if (needsDistinct) accumulator.distinctSet = new Set()
  return accumulator
}

const addToSum = (acc: AggregateAccumulator, number: number): void => {
  const sum = acc.sum + number
  acc.lost += Math.abs(acc.sum) >= Math.abs(number) ? acc.sum - sum + number : number - sum + acc.sum
  acc.sum = sum
}

export const updateAccumulator = (acc: AggregateAccumulator, rawVal: unknown): void => {
  if (isBlank(rawVal)) return
  acc.count++
  acc.distinctSet?.add(plainCellText(rawVal))
  const number = readFigure(rawVal)
  if (number === null) return
  addToSum(acc, number)
  acc.numericCount++
  if (number < acc.min) acc.min = number
  if (number > acc.max) acc.max = number
  acc.first ??= number
}

export const mergeAccumulators = (target: AggregateAccumulator, src: AggregateAccumulator): void => {
  addToSum(target, src.sum)
  target.lost += src.lost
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
  const sum = acc.sum + acc.lost
  switch (aggregation) {
    case 'SUM':
      return ifNumeric(sum)
    case 'AVG':
      return ifNumeric(sum / acc.numericCount)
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
      return ifNumeric(sum) ?? acc.count
  }
}

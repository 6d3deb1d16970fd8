import { expect, test } from 'vitest'
import type { Aggregation } from '@/shared/insights/aggregation'
import { createAccumulator, finalizeAccumulator, mergeAccumulators, updateAccumulator } from './accumulator'

const ALL: Aggregation[] = ['SUM', 'AVG', 'COUNT', 'COUNT_DISTINCT', 'MIN', 'MAX', 'NONE']

const fold = (values: unknown[]) => {
  const accumulator = createAccumulator(true)
  for (const value of values) updateAccumulator(accumulator, value)
  return accumulator
}
const results = (accumulator: ReturnType<typeof fold>) =>
  [...ALL, undefined].map((aggregation) => finalizeAccumulator(accumulator, aggregation))

test.each([
  [
    ['', '1.250', 2, 3],
    [5, 2.5, 3, 3, 2, 3, 2, 5],
  ],
  [
    [1, '1', 'A', 'a', null],
    [1, 1, 4, 3, 1, 1, 1, 1],
  ],
  [
    ['x', 'y'],
    [null, null, 2, 2, null, null, null, 2],
  ],
  [[], [null, null, 0, 0, null, null, null, 0]],
])('%j aggregates to %j', (values, expected) => {
  expect(results(fold(values))).toEqual(expected)
})

test('many amounts add up to the cent, in one group or in several', () => {
  const amounts = Array.from({ length: 10_000 }, (_, index) => (index % 2 ? 0.1 : 1234.56))
  const merged = fold(amounts.slice(0, 3000))
  mergeAccumulators(merged, fold(amounts.slice(3000)))
  for (const accumulator of [fold(amounts), merged])
    expect(finalizeAccumulator(accumulator, 'SUM')).toBe(6_173_300)
})

test('merged groups are as if folded together', () => {
  const merged = fold([3, 'a'])
  mergeAccumulators(merged, fold(['a', 1, null]))
  expect(merged).toEqual(fold([3, 'a', 'a', 1, null]))
  const plain = createAccumulator(false)
  mergeAccumulators(plain, merged)
  expect(plain.distinctSet).toBeUndefined()
})

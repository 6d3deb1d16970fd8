/*
 * Compares exact path strings for a box of 160 by 64, with padding of 4 and 5.
 */
import { expect, test } from 'vitest'
import { buildSmoothSparklinePaths } from './sparklinePaths'

const pathsOf = (values: number[]) =>
  buildSmoothSparklinePaths(
    values.map((value) => ({ value })),
    160,
    64,
    4,
    5,
  )

// One value makes no line, and equal values run at half the height: 64 / 2 = 32.
test.each([
  [[7], ''],
  [[2, 2], 'M 4.00 32.00 L 156.00 32.00'],
  [[0, 10, 5], 'M 4.00 59.00 Q 80.00 5.00 118.00 18.50 L 156.00 32.00'],
])('the line through %j', (values, line) => {
  expect(pathsOf(values).line).toBe(line)
})

test('the area closes along the bottom', () => {
  expect(pathsOf([1, 3]).area).toBe('M 4.00 59.00 L 156.00 5.00 L 156.00 63.00 L 4.00 63.00 Z')
})

/*
 * Checks that a value between two multiples lands on the nearest one in the direction of travel,
 * and that results stay within the range.
 */
import { expect, test } from 'vitest'
import { stepNumber } from './steppedNumber'

test.each([
  [7, 1, { step: 5 }, 10],
  [7, -1, { step: 5 }, 5],
  [10, 10, { step: 5 }, 60],
  [0.3, 1, { step: 0.1 }, 0.4],
  [0.7, -1, { step: 0.1 }, 0.6],
  [-3, -1, {}, -4],
  [98, 10, { max: 100 }, 100],
  [3, -1, { min: 3 }, 3],
])('%d goes %d steps within %o to %d', (value, steps, range, expected) => {
  expect(stepNumber(value, steps, range)).toBe(expected)
})

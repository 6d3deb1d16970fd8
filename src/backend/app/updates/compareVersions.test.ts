/*
 * Checks how version texts split into numbers and how two of them compare, by sign only.
 */
import { expect, test } from 'vitest'
import { compareVersions, parseVersionTuple } from './compareVersions'

test.each([
  ['2026-12-12', [2026, 12, 12]],
  [' V1..2-12rc ', [1, 2, 12]],
  ['2026-12-12-beta', [2026, 12, 12, 0]],
  ['v', [0]],
])('%j reads as %j', (text, numbers) => {
  expect(parseVersionTuple(text)).toEqual(numbers)
})

// Missing places count as 0, so 2026.12 loses to 2026-12-12 at the third number.
test.each([
  ['2026.12.12', 0],
  ['v2026-12-12.0', 0],
  ['2026-12-12-beta', 0],
  ['2026.12.13', 1],
  ['2027', 1],
  ['2026.12', -1],
  ['2026.9.30', -1],
])('%s beside 2026-12-12: %i', (latest, sign) => {
  expect(Math.sign(compareVersions('2026-12-12', latest))).toBe(sign)
})

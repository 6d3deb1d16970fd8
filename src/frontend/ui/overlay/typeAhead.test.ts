/*
 * Checks `findTyped` on labels that share first letters; the numbers are the current index and the
 * expected one.
 */
import { expect, test } from 'vitest'
import { findTyped } from './typeAhead'

const labels = ['Save', 'Save as…', 'Settings', 'Close', 'Select all']

// A single letter starts after the current label, while "sa" starts on it and so may stay at 1.
test.each([
  ['the first letter finds the next match', 's', 0, 1],
  ['the same letter again goes on', 'ss', 1, 2],
  ['and around', 's', 4, 0],
  ['more letters narrow down, and may stay', 'sa', 1, 1],
  ['more letters move on where they must', 'sel', 2, 4],
  ['whatever the case', 'CL', -1, 3],
  ['nothing begins with it', 'x', 0, -1],
])('%s', (_, typed, current, expected) => {
  expect(findTyped(labels, typed, current)).toBe(expected)
})

test('an empty list has no match', () => expect(findTyped([], 'a', -1)).toBe(-1))

/*
 * Checks by example how a copy gets its name: an old copy suffix is dropped first, and case and
 * outer spaces don't matter in taken names.
 */
import { expect, test } from 'vitest'
import { findCopyName } from './copyName'

test.each([
  ['Sales', [], 'Sales (Copy)'],
  ['Sales', ['sales (COPY) '], 'Sales (Copy 2)'],
  ['Sales (Copy 2)', ['Sales (Copy)', 'Sales (Copy 2)'], 'Sales (Copy 3)'],
  ['Sales (copy 7)', [], 'Sales (Copy)'],
  ['Sales(Copy)', [], 'Sales(Copy) (Copy)'],
  [' (Copy)', [], 'Connection (Copy)'],
])('a copy of %j beside %j is named %j', (name, taken, copy) => {
  expect(findCopyName(name, taken)).toBe(copy)
})

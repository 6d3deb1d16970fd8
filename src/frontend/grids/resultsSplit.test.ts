/*
 * Checks that a stored share is clamped and rounded when read, with the default for what is no
 * number.
 */
import { expect, test } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { clampResultsPct, loadResultsPct, saveResultsPct } from './resultsSplit'

test.each([
  ['12', 15],
  ['90', 85],
  ['62.54', 62.5],
  ['much', 44],
  ['', 44],
])('results stored as "%s" take %d percent', (stored, pct) => {
  stubLocalStorage({ 'vorlund.sqlResultsRatio.v1': stored })
  expect(loadResultsPct()).toBe(pct)
  // The extra 0.04 is rounded away: 62.54 is saved as 62.5.
  saveResultsPct(pct + 0.04)
  expect(loadResultsPct()).toBe(clampResultsPct(pct))
})

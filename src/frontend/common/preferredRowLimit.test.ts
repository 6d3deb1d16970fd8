/*
 * Checks which row limits survive a save and a read, with storage replaced by a stub.
 */
import { expect, it } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { getPreferredRowLimit, savePreferredRowLimit } from './preferredRowLimit'

it('remembers a row limit that can be chosen, but never all rows', () => {
  const storage = stubLocalStorage()
  expect(getPreferredRowLimit()).toBe(5000)
  savePreferredRowLimit(50_000)
  savePreferredRowLimit(25_000)
  savePreferredRowLimit(0)
  expect(getPreferredRowLimit()).toBe(50_000)
  // `parseInt` cuts 10000.9 to the preset 10000; 25000 is no preset, 0 isn't lasting and "abc"
  // gives NaN, so these fall back to 5000.
  const read = ['10000.9', '25000', '0', 'abc'].map((text) => {
    storage.set('vorlund.preferredRowLimit.v1', text)
    return getPreferredRowLimit()
  })
  expect(read).toEqual([10_000, 5000, 5000, 5000])
})

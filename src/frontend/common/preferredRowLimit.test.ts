import { expect, it } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { getPreferredRowLimit, savePreferredRowLimit } from './preferredRowLimit'

it('remembers only a row limit that can be chosen', () => {
  const storage = stubLocalStorage()
  expect(getPreferredRowLimit()).toBe(5000)
  savePreferredRowLimit(0)
  savePreferredRowLimit(25_000)
  expect(getPreferredRowLimit()).toBe(0)
  const read = ['10000.9', '25000', 'abc'].map((text) => {
    storage.set('vorlund.preferredRowLimit.v1', text)
    return getPreferredRowLimit()
  })
  expect(read).toEqual([10_000, 5000, 5000])
})

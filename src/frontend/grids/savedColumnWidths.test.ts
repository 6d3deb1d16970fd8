/*
 * Checks the saved widths through the stored text itself, so that a change of its format shows up
 * here as well as a change of behaviour.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { loadSavedWidthsForKey, persistWidthsForKey, removePersistedWidthsForKey } from './savedColumnWidths'

// Puts the real globals back, so that one test's storage does not reach the next.
afterEach(() => vi.unstubAllGlobals())

test('each grid keeps its own widths under one key, whatever its columns are called', () => {
  const storage = stubLocalStorage()
  // A name that plain objects treat specially must survive the round trip; 100.4 is stored as 100.
  persistWidthsForKey('a:tab:1:rs0', new Map([['__proto__', 100.4]]))
  persistWidthsForKey('a:tab:2:rs0', new Map([['constructor', 9000]]))
  // Without a key nothing is written, as the stored text below shows.
  persistWidthsForKey(undefined, new Map([['id', 100]]))
  expect(storage.get('vorlund.resultColumnWidths.v1')).toBe(
    '{"entries":{"a:tab:1:rs0":{"__proto__":100},"a:tab:2:rs0":{"constructor":800}},"order":["a:tab:1:rs0","a:tab:2:rs0"]}',
  )
  expect(loadSavedWidthsForKey('a:tab:1:rs0')).toEqual(new Map([['__proto__', 100]]))
  removePersistedWidthsForKey('a:tab:1:rs0')
  expect(loadSavedWidthsForKey('a:tab:1:rs0')).toBeUndefined()
  expect(loadSavedWidthsForKey('a:tab:2:rs0')).toBeDefined()
})

test('without a storage nothing is kept and nothing fails', () => {
  persistWidthsForKey('a', new Map([['id', 100]]))
  expect(loadSavedWidthsForKey('a')).toBeUndefined()
})

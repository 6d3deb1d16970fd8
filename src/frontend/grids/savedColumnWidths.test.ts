import { afterEach, expect, test, vi } from 'vitest'
import { stubLocalStorage } from '@/frontend/state/testStorage'
import { clampResultsPct, loadResultsPct, saveResultsPct } from './resultsSplit'
import { loadSavedWidthsForKey, persistWidthsForKey, removePersistedWidthsForKey } from './savedColumnWidths'

afterEach(() => vi.unstubAllGlobals())

test('each grid keeps its own widths under one key, whatever its columns are called', () => {
  const storage = stubLocalStorage()
  persistWidthsForKey('a:tab:1:rs0', new Map([['__proto__', 100.4]]))
  persistWidthsForKey('a:tab:2:rs0', new Map([['constructor', 9000]]))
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
  saveResultsPct(50)
  expect([loadSavedWidthsForKey('a'), loadResultsPct()]).toEqual([undefined, 44])
})

test.each([
  ['12', 15],
  ['90', 85],
  ['62.54', 62.5],
  ['much', 44],
  ['', 44],
])('results stored as "%s" take %d percent', (stored, pct) => {
  stubLocalStorage({ 'vorlund.sqlResultsRatio.v1': stored })
  expect(loadResultsPct()).toBe(pct)
  saveResultsPct(pct + 0.04)
  expect(loadResultsPct()).toBe(clampResultsPct(pct))
})

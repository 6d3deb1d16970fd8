/*
 * Tests what the store keeps of a recipe when saving and how it orders the list. Both tests share
 * one store and expect exact lists, so each needs storage without the other's sandboxes.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import type { SavedSandboxSource } from '@/shared/federation/savedSandbox'
import { SavedSandboxStore } from './savedSandboxStore'

isolateStorage()
// The second test sets the clock, which must not stay set for others.
afterEach(() => vi.useRealTimers())

const store = new SavedSandboxStore()
const sourceOf = (alias: string, tableName = 't', rowBudget = 10): SavedSandboxSource => ({
  alias,
  rowBudget,
  source: { kind: 'table', connectionId: 'a', tableName },
})

test('a recipe keeps up to twelve sound sources of different aliases', () => {
  // Of 18 candidates, `orders` repeats `Orders` and `x` has a blank table name. The 16 left are
  // cut to 12: `Orders`, `a_b` and `t0` to `t9`.
  const many = Array.from({ length: 14 }, (_, index) => sourceOf(`t${index}`))
  const sources = [
    sourceOf('Orders', 't', 1e9),
    sourceOf('orders'),
    sourceOf('x', ' '),
    sourceOf('', 'a b'),
    ...many,
  ]
  const saved = store.save({ id: 'ab', name: ' Mine ', sources })
  // `ab` is not accepted as an id, so a new one is generated.
  expect(saved).toMatchObject({ id: expect.stringMatching(/^sbx-.{12}$/), name: 'Mine' })
  expect(saved.sources).toEqual([
    sourceOf('Orders', 't', 250_000),
    sourceOf('a_b', 'a b'),
    ...many.slice(0, 10),
  ])
  expect(() => store.save({ name: ' ', sources })).toThrow('Sandbox name is required.')
  expect(() => store.save({ name: 'x', sources: [sourceOf('x', '')] })).toThrow('at least one valid source')
  // The two failed saves have stored nothing.
  expect(store.list()).toEqual([saved])
})

test('sandboxes are listed by their last opening, which a save does not move', () => {
  const sources = [sourceOf('t')]
  vi.setSystemTime('2026-01-01')
  const first = store.save({ id: 'one', name: 'One', description: 'd', isSample: true, sources })
  vi.setSystemTime('2026-01-02')
  store.save({ id: 'two', name: 'Two', sources })
  vi.setSystemTime('2026-01-03')
  const updatedAt = new Date().toISOString()
  // The second save omits both fields, yet only the description goes; isSample stays.
  expect(store.save({ id: 'one', name: 'One', sources })).toEqual({
    ...first,
    description: undefined,
    updatedAt,
  })
  expect(store.list().map(({ id }) => id)).toEqual(['two', 'one'])
  store.touchLastOpened('one')
  expect(store.list().map(({ id }) => id)).toEqual(['one', 'two'])
  expect([store.delete('one'), store.delete('one'), store.touchLastOpened('one')]).toEqual([
    true,
    false,
    null,
  ])
})

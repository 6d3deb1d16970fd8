/*
 * Takes one store through a first read, an adoption and changes from two storages, each step
 * building on the last.
 */
import { expect, test } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { PreferenceStore } from './preferenceStore'

isolateStorage()

test('one storage is as new as the kept preferences, and none when two have changed them', () => {
  const store = new PreferenceStore()
  expect(store.read()).toBeNull()
  store.adopt('window')
  store.change('window', { theme: 'dark', name: 'Sam' })
  expect(store.read()).toEqual({ storageId: 'window', entries: { theme: 'dark', name: 'Sam' } })
  // Null removes `theme`, while `name` stays although this change does not mention it.
  store.change('browser', { theme: null, role: 'analyst' })
  expect(store.read()).toEqual({ storageId: null, entries: { name: 'Sam', role: 'analyst' } })
})

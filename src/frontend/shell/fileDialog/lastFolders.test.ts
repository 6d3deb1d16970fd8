/*
 * Checks that folders are kept apart by dialog title and that a failed write leaves the earlier
 * folder in place.
 */
import { expect, test, vi } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { lastFolder, rememberFolder } from './lastFolders'

test('each dialog begins where it was last answered, and a full storage stops no answer', () => {
  stubLocalStorage()
  rememberFolder('Export', '/data')
  rememberFolder('Open a table', '/home/ada')
  expect([lastFolder('Export'), lastFolder('Open a table'), lastFolder('Save')]).toEqual([
    '/data',
    '/home/ada',
    null,
  ])
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('The quota has been exceeded.')
  })
  // The throw is caught in writeStoredText, so this call returns normally and '/data' remains the
  // stored answer.
  rememberFolder('Export', '/tmp')
  expect(lastFolder('Export')).toBe('/data')
})

/*
 * Compares the handlers that are registered with the requests that are declared.
 */
import { expect, test, vi } from 'vitest'
import { REQUESTS } from '@/bridge/requests'
import { RequestTable } from '@/bridge/requestTable'
import { createTestPage } from './testing/createTestPage'
import { isolateStorage } from './testing/isolateStorage'

isolateStorage()

const namesIn = ([area, members]: [string, object]) => Object.keys(members).map((name) => `${area}.${name}`)

test('every request that the page can make has a handler', () => {
  // The spy still calls the real method, and its recorded arguments have the same shape as the
  // entries of REQUESTS.
  const handle = vi.spyOn(RequestTable.prototype, 'handle')
  createTestPage()
  expect(handle.mock.calls.flatMap(namesIn).sort()).toEqual(Object.entries(REQUESTS).flatMap(namesIn).sort())
})

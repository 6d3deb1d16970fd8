/*
 * Checks what explainFailure adds to an error: nothing, a note on a saved secret that can't be
 * read, or advice picked by the wording of the error. Each test starts with a new store and one
 * profile that has a password and an SSH password saved. Losing the secrets file therefore costs
 * two secrets at once.
 */
import { writeFileSync } from 'node:fs'
import { beforeEach, expect, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import type { ConnectionStore } from './connectionStore'
import { explainFailure } from './explainFailure'

isolateStorage()

let store: ConnectionStore

beforeEach(async () => {
  store = createTestPage().services.connectionStore
  const sshTunnel = { enabled: true, host: 'gate', port: 22, username: 'me' }
  await store.save({ id: 'c', name: 'Sales', type: 'postgres', password: 'p', sshTunnel, sshPassword: 'q' })
})

test('a failure stands alone while the saved secrets can be read', async () => {
  // 'Refused.' matches no advice, so a second line could only come from the check of the secrets.
  expect(await explainFailure(store, 'c', 'Refused.')).toBe('Refused.')
  expect(await explainFailure(store, 'unknown', 'Refused.')).toBe('Refused.')
})

test('a lost secret is named with what to do about it', async () => {
  // Empties the secrets while the profile still says that it has them. That mismatch is what
  // counts as lost.
  writeFileSync(`${getStorageDir()}/secrets.json`, '{}')
  expect(await explainFailure(store, 'c', 'Refused.')).toBe(
    "Refused.\nThe saved password can't be read any more. Edit the connection and enter it again.",
  )
  // An empty password is still a given one, as only undefined counts as missing. The check moves
  // on to the SSH password, the next in its order.
  expect(await explainFailure(store, 'c', 'Refused.', { password: '' })).toContain('The saved SSH password')
})

test.each([
  ['connect ECONNREFUSED 127.0.0.1:5433', 'Nothing answers there.'],
  ['Failed to connect to db:1433 - Could not connect (sequence)', 'Nothing answers there.'],
  ['Failed to connect to db:1433 in 10000ms', 'The server gives no answer.'],
  ['Connection lost - socket hang up', 'Something else may answer there.'],
  ['getaddrinfo ENOTFOUND db.acme.invalid', 'No server has this name.'],
  ['The server does not support SSL connections', '"Encrypt Connection (TLS)" off'],
  ['Server does not support secure connection', '"Encrypt Connection (TLS)" off'],
  ['self-signed certificate', '"Trust server certificate" on'],
])('"%s" comes with advice', async (error, advice) => {
  // Without a connection id no secret is looked up, so the advice rests on the text alone.
  const text = await explainFailure(store, undefined, error)
  expect(text.split('\n')).toEqual([error, expect.stringContaining(advice)])
})

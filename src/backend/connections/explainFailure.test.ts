import { writeFileSync } from 'node:fs'
import { beforeEach, expect, test } from 'vitest'
import { createTestPage } from '@/backend/createTestPage'
import { isolateStorage } from '@/backend/stores/isolateStorage'
import { getStorageDir } from '@/backend/stores/storageDir'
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
  expect(await explainFailure(store, 'c', 'Refused.')).toBe('Refused.')
  expect(await explainFailure(store, 'unknown', 'Refused.')).toBe('Refused.')
})

test('a lost secret is named with what to do about it', async () => {
  writeFileSync(`${getStorageDir()}/secrets.json`, '{}')
  expect(await explainFailure(store, 'c', 'Refused.')).toBe(
    "Refused.\nThe saved password can't be read any more. Edit the connection and enter it again.",
  )
  expect(await explainFailure(store, 'c', 'Refused.', { password: '' })).toContain('The saved SSH password')
})

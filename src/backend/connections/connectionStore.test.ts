/*
 * Exercises `ConnectionStore` together with a real `SecretStore`, and checks both the answers and
 * the files they leave. The tests follow a profile and its secrets through saving, copying,
 * ordering and deletion. A new store is made before each test, and the clock stands still until a
 * test moves it, so times can be compared exactly.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SecretStore } from '@/backend/stores/secretStore'
import { getStorageDir } from '@/backend/stores/storageDir'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { createTestDesktop } from '@/desktop/testing/testDesktop'
import type { ConnectionProfileInput, SshTunnelInput } from '@/shared/connections/connectionProfileInput'
import { ConnectionStore } from './connectionStore'

isolateStorage()

const SERVER: ConnectionProfileInput = { id: 's', name: 'Sales', type: 'postgres', authMode: 'sql' }
const TUNNEL: SshTunnelInput = { enabled: true, host: 'gate', port: 22, username: 'me' }

let store: ConnectionStore

const getPath = () => join(getStorageDir(), 'connections.json')
const listNames = async () => (await store.list()).map(({ name }) => name)

beforeEach(() => {
  // Only `Date` is faked: it starts at 1970 and stands still, while timers go on as usual for
  // asynchronous work.
  vi.useFakeTimers({ now: 0, toFake: ['Date'] })
  store = new ConnectionStore(new SecretStore(createTestDesktop().encryption))
})

afterEach(() => vi.useRealTimers())

test('a profile is created under the given id, and saved again in its place', async () => {
  await store.save({ ...SERVER, host: 'db', lastConnectedAt: '1970-01-01T00:00:00.500Z' })
  await store.save({ ...SERVER, id: 't' })
  vi.setSystemTime(2000)
  // This input has neither host nor last connection. The host is gone from the result, but the
  // last connection is taken from the stored record.
  const saved = await store.save({ ...SERVER, name: '  ' })
  expect(JSON.parse(readFileSync(getPath(), 'utf8'))).toMatchObject([{ id: 's' }, { id: 't' }])
  expect(saved).toEqual({
    id: 's',
    name: 'Untitled Connection',
    type: 'postgres',
    authMode: 'sql',
    hasStoredPassword: false,
    createdAt: '1970-01-01T00:00:00.000Z',
    updatedAt: '1970-01-01T00:00:02.000Z',
    lastConnectedAt: '1970-01-01T00:00:00.500Z',
  })
})

// Each row saves `tiger` first, then the change. In the last one `none` wins over the password
// sent with it.
test.each([
  ['is kept without a word about it', {}, 'tiger'],
  ['is replaced', { password: 'lion' }, 'lion'],
  ['is cleared by an empty one', { password: '' }, undefined],
  ['goes with the sign-in that needed it', { authMode: 'none', password: 'lion' }, undefined],
] as const)('a stored password %s', async (_, change, password) => {
  await store.save({ ...SERVER, password: 'tiger' })
  const profile = await store.save({ ...SERVER, ...change })
  expect(profile.hasStoredPassword).toBe(password !== undefined)
  expect(await store.getSecrets('s')).toEqual({ password })
  expect(readFileSync(getPath(), 'utf8')).not.toContain('tiger')
})

test('the secrets of a tunnel go with the tunnel', async () => {
  const { sshTunnel } = await store.save({
    ...SERVER,
    sshTunnel: TUNNEL,
    sshPassword: 'p',
    sshPassphrase: '',
  })
  // An empty passphrase counts as none, hence the false flag.
  expect(sshTunnel).toEqual({ ...TUNNEL, hasStoredPassword: true, hasStoredPassphrase: false })
  // With the tunnel off, the new password `q` isn't stored and the old one `p` is deleted.
  const later = await store.save({ ...SERVER, sshTunnel: { ...TUNNEL, enabled: false }, sshPassword: 'q' })
  expect(later.sshTunnel).toBeUndefined()
  expect(await store.getSecrets('s')).toEqual({})
})

test('a copy has its own name, id and secrets, and is no sample', async () => {
  await store.save({ ...SERVER, password: 'tiger', isSample: true, samplePackId: 'pack' })
  await store.touchLastConnected('s')
  const copy = await store.duplicate('s')
  expect(copy).toMatchObject({ name: 'Sales (Copy)', hasStoredPassword: true, isSample: false })
  // The `??` looks at both: a value in either one would fail the test.
  expect(copy?.samplePackId ?? copy?.lastConnectedAt).toBeUndefined()
  expect(await store.getSecrets(copy?.id ?? '')).toEqual({ password: 'tiger' })
  expect((await store.duplicate('s'))?.name).toBe('Sales (Copy 2)')
  // A copy of a copy counts on from the base name instead of becoming `Sales (Copy) (Copy)`.
  expect((await store.duplicate(copy?.id ?? ''))?.name).toBe('Sales (Copy 3)')
  expect(await store.duplicate('unknown')).toBeNull()
})

test('the connection used last comes first', async () => {
  for (const name of ['a', 'b', 'c']) await store.save({ ...SERVER, id: name, name })
  // All three were saved at time 0, so the tie leaves them in the order of saving.
  expect(await listNames()).toEqual(['a', 'b', 'c'])
  vi.setSystemTime(1000)
  await store.touchLastConnected('b')
  expect(await listNames()).toEqual(['b', 'a', 'c'])
})

test('a deleted profile leaves no secret behind', async () => {
  await store.save({ ...SERVER, password: 'tiger', sshTunnel: TUNNEL, sshPassword: 'p', sshPassphrase: 'q' })
  expect(await store.delete('s')).toBe(true)
  expect(await store.delete('s')).toBe(false)
  expect(readFileSync(join(getStorageDir(), 'secrets.json'), 'utf8')).toBe('{}')
})

test('changes made at the same time are all kept', async () => {
  await store.save(SERVER)
  // The touch reaches the profile while the renaming save still waits for the secret store. The
  // save must therefore build on the record as it is after the wait, or the connection time would
  // be lost.
  await Promise.all([
    store.save({ ...SERVER, name: 'Renamed', password: 'tiger' }),
    store.save({ ...SERVER, id: 't', password: 'lion' }),
    store.touchLastConnected('s'),
  ])
  expect(await store.get('s')).toMatchObject({ name: 'Renamed', lastConnectedAt: expect.any(String) })
  expect(await store.get('t')).not.toBeNull()
})

test('a save without a name changes nothing', async () => {
  await store.save({ ...SERVER, password: 'tiger' })
  // Parsed from JSON to get past the type check, as the compiler wants a name.
  const nameless = JSON.parse('{ "id": "s", "type": "postgres", "password": "lion" }')
  await expect(store.save(nameless)).rejects.toThrow('A connection needs a name.')
  // The name is checked before the secrets are written, so `lion` isn't stored.
  expect(await store.getSecrets('s')).toEqual({ password: 'tiger' })
})

test('without a keychain, the passwords are asked for again after a restart', async () => {
  const encryption = { ...createTestDesktop().encryption, isAvailable: async () => false }
  const start = () => new ConnectionStore(new SecretStore(encryption))
  const first = start()
  await first.save({ ...SERVER, password: 'a', sshTunnel: TUNNEL, sshPassword: 'b' })
  const flags = (hasStoredPassword: boolean) => [{ hasStoredPassword, sshTunnel: { hasStoredPassword } }]
  // Both stores read the same profile file, but only the first still holds the passwords, so the
  // second must turn the flags off.
  expect(await first.list()).toMatchObject(flags(true))
  expect(await start().list()).toMatchObject(flags(false))
})

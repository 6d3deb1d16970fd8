/*
 * Tests `SecretStore` against the encryption of the test desktop, which turns `tiger` into
 * `regit`, so the expected file content can be written out. `createStore` makes a second store on
 * the same file, which shares what is on disk but not what is in memory. That tells the two places
 * a secret can be kept apart.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { createTestDesktop } from '@/desktop/testing/testDesktop'
import { SecretStore } from './secretStore'
import { getStorageDir } from './storageDir'

isolateStorage()

let isAvailable: boolean
let store: SecretStore

/**
 * `isAvailable` is read at each call, so a test can switch encryption off for a store that already
 * exists.
 */
const createStore = () =>
  new SecretStore({ ...createTestDesktop().encryption, isAvailable: async () => isAvailable })
const getPath = () => join(getStorageDir(), 'secrets.json')
const readFile = () => JSON.parse(readFileSync(getPath(), 'utf8'))

beforeEach(() => {
  isAvailable = true
  store = createStore()
})

test('a secret is on disk in its encrypted form only', async () => {
  await store.setSecret('a', 'tiger')
  expect(readFile()).toEqual({ a: { encrypted: true, value: btoa('regit') } })
  expect(await createStore().getSecret('a')).toBe('tiger')
})

test('an empty value deletes, and deleting nothing writes nothing', async () => {
  // `deleteSecrets` returns the same entries when it finds no such key, and `update` then skips
  // the write.
  await store.setSecret('a', '')
  expect(existsSync(getPath())).toBe(false)
  await store.setSecret('a', 'tiger')
  await store.setSecret('a', '')
  expect(readFile()).toEqual({})
  expect(await store.hasSecret('a')).toBe(false)
})

test('without encryption a secret lives as long as the program', async () => {
  await store.setSecret('old', 'on disk')
  isAvailable = false
  await store.setSecret('new', 'in memory')
  expect(await store.getSecret('new')).toBe('in memory')
  // The entry is still in the file, but without encryption only memory is asked, so it reads as
  // null.
  expect(await store.getSecret('old')).toBeNull()
  expect(await createStore().getSecret('new')).toBeNull()
  expect(Object.keys(readFile())).toEqual(['old'])
})

test('the keychain is left alone for a secret that was never saved', async () => {
  const isAvailable = vi.fn(async () => true)
  const other = new SecretStore({ ...createTestDesktop().encryption, isAvailable })
  expect(await other.getSecret('a')).toBeNull()
  // `isKept` looks at memory and the file first, and `getSecret` ends there when neither has the
  // key.
  expect(isAvailable).not.toHaveBeenCalled()
})

test('a secret that an earlier install left in the clear is encrypted when it is read', async () => {
  const plain = { encrypted: false, value: btoa('tiger') }
  writeFileSync(getPath(), JSON.stringify({ a: plain, b: plain }))
  expect(await store.getSecret('a')).toBe('tiger')
  // Only the entry that was read is rewritten; `b` stays plain until its own turn. The next
  // reading of `a` goes through `decrypt`.
  expect(readFile()).toEqual({ a: { encrypted: true, value: btoa('regit') }, b: plain })
  expect(await store.getSecret('a')).toBe('tiger')
})

test('a secret that can not be decrypted reads as none, and stays', async () => {
  await store.setSecret('a', 'tiger')
  const decrypt = async () => {
    throw new Error('wrong key')
  }
  const other = new SecretStore({ ...createTestDesktop().encryption, decrypt })
  expect(await other.getSecret('a')).toBeNull()
  // The failed reading left the entry in the file, so a store with the working `decrypt` still
  // gets it.
  expect(await store.getSecret('a')).toBe('tiger')
})

test('secrets set at the same time are all kept', async () => {
  // The calls overlap while they wait for encryption. None is lost, because `update` reads the
  // file afresh and writes it in one synchronous step after that.
  await Promise.all(['a', 'b', 'c'].map((key) => store.setSecret(key, key)))
  expect(Object.keys(readFile()).sort()).toEqual(['a', 'b', 'c'])
})

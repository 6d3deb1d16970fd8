/*
 * Runs a shared store through saving, listing, deleting and logo cleanup, then sends files of
 * several formats through the request that picks a logo. The tests work on files under the storage
 * directory and check both the returned kits and whether a logo can still be read. Which store
 * instance imported a logo matters to the cleanup, so some tests make stores of their own.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { RequestTable } from '@/bridge/requestTable'
import { createTestDesktop } from '@/desktop/testing/testDesktop'
import { registerBrandKitHandlers } from './brandKitHandlers'
import { BrandKitStore } from './brandKitStore'

isolateStorage()
// Setting the system time leaves the date mocked, and later tests would inherit it.
afterEach(() => vi.useRealTimers())

const store = new BrandKitStore()

const importLogo = (into = store) => into.importLogoFromBuffer(Buffer.from('<svg><rect/></svg>')).assetId
const hasLogo = (id: string) => store.readLogoDataUrl(id) !== null

test('a save puts the kit in order; the next keeps its switches and brings it to the top', () => {
  vi.setSystemTime('2026-03-01')
  // The unknown id is replaced by a new one, each digit of `abc` is doubled to `#AABBCC`, and
  // `red`, which is no hex colour, gives way to the default accent.
  const acme = store.saveProfile({
    id: 'unknown',
    name: ' Acme ',
    primaryHex: 'abc',
    accentHex: 'red',
    footerNote: 'Confidential',
    stampExports: false,
  })
  expect(acme).toMatchObject({ name: 'Acme', primaryHex: '#AABBCC', accentHex: '#F5A623', logoAssetId: null })
  expect(acme.id).not.toBe('unknown')
  vi.setSystemTime('2026-03-02')
  const other = store.saveProfile({ name: 'Other' })
  vi.setSystemTime('2026-03-03')
  // The 100 letters are cut to 80, the omitted switch stays false from the first save, and the
  // blank note removes the field.
  const renamed = store.saveProfile({ id: acme.id, name: 'x'.repeat(100), footerNote: ' ' })
  expect(renamed).toMatchObject({ name: 'x'.repeat(80), stampExports: false, createdAt: acme.createdAt })
  expect(renamed).not.toHaveProperty('footerNote')
  expect(() => store.saveProfile({ id: acme.id, name: ' ' })).toThrow('Brand kit name is required.')
  // The kit saved on 3 March comes before the one of 2 March, and the refused save has changed
  // nothing.
  expect(store.listProfiles()).toEqual([renamed, other])
})

test('kits written by hand are put in order, or left out', () => {
  mkdirSync(join(getStorageDir(), 'brand-kit'))
  // Only the last entry has both an id and a name. Its id is trimmed, its logo id is refused for
  // the path in it, and a switch that isn't a boolean falls back to true.
  const entries = [
    7,
    { id: 'a' },
    { name: 'b' },
    { id: ' c ', name: 'C', logoAssetId: '../x', stampExports: 'no' },
  ]
  writeFileSync(join(getStorageDir(), 'brand-kit/profiles.json'), JSON.stringify(entries))
  expect(store.listProfiles()).toMatchObject([{ id: 'c', logoAssetId: null, stampExports: true }])
})

test('a logo goes with the last kit that wears it', () => {
  const logoAssetId = importLogo()
  const first = store.saveProfile({ name: 'First', logoAssetId })
  const second = store.saveProfile({ name: 'Second', logoAssetId })
  // Second still wears the logo, so neither this save nor the unchanged one after it may remove
  // the file.
  store.saveProfile({ ...first, logoAssetId: null })
  store.saveProfile(second)
  expect(hasLogo(logoAssetId)).toBe(true)
  expect(store.deleteProfile(second.id)).toBe(true)
  expect(hasLogo(logoAssetId)).toBe(false)
  expect(store.deleteProfile(second.id)).toBe(false)
})

test('deleting a kit sweeps up what earlier runs left, and spares the logo just picked for another', () => {
  const leftOver = importLogo(new BrandKitStore())
  const worn = importLogo(new BrandKitStore())
  store.saveProfile({ name: 'Edited', logoAssetId: worn })
  // No kit wears this logo yet. It is spared because the same store that does the sweeping
  // imported it, unlike `leftOver`.
  const picked = importLogo()
  store.deleteProfile(store.saveProfile({ name: 'Without a logo' }).id)
  expect([leftOver, worn, picked].map(hasLogo)).toEqual([false, true, true])
})

const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAIAAACQd1PeAAAADElEQVQImWP4z8AAAAMBAQCc479ZAAAAAElFTkSuQmCC',
  'base64',
)

// Sizes are those of the stored file: the SVG goes in with 44 bytes and comes out with 53, having
// lost its comment and handler and gained a namespace.
test.each<[string, Buffer | string, object]>([
  ['a PNG', PNG, { ok: true, mimeType: 'image/png', sizeBytes: PNG.length }],
  ['half a PNG', PNG.subarray(0, 50), { error: 'Could not decode image file. The image may be corrupted.' }],
  ['an SVG', '<!-- mark --><svg onload="x()"><rect/></svg>', { mimeType: 'image/svg+xml', sizeBytes: 53 }],
  [
    'a JPEG',
    Buffer.from('ffd8ff', 'hex'),
    { error: expect.stringMatching(/^JPEG logos are not supported\./) },
  ],
  ['a page', '<html><svg><rect/></svg>', { error: expect.stringMatching(/^HTML files are not supported\./) }],
  ['nothing', '', { error: 'Logo file is empty.' }],
  [
    'too much',
    Buffer.alloc(2 * 1024 * 1024 + 1),
    { error: 'Logo exceeds the 2 MB maximum file size limit.' },
  ],
])('picking %s as a logo', async (_, content, reply) => {
  const requests = new RequestTable()
  const desktop = createTestDesktop()
  registerBrandKitHandlers(requests, desktop, store)
  const path = join(getStorageDir(), 'logo')
  writeFileSync(path, content)
  desktop.choices.push(path)
  expect(await requests.answer('brandKit:pickLogo', [])).toMatchObject(reply)
})

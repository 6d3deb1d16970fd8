/*
 * Runs the background store and its request handlers against real files and real images made with
 * sharp. Some tests call the store directly, others go through the request table by ask, and both
 * reach the same store and folder. Sizes, names and error messages are checked as the user would
 * get them, and a few tests look into the folder or write to it behind the store's back. The last
 * table covers region codes.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { crc32 } from 'node:zlib'
import sharp from 'sharp'
import { beforeEach, expect, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { RequestTable } from '@/bridge/requestTable'
import { createTestDesktop, type TestDesktop } from '@/desktop/testing/testDesktop'
import { normalizeRegionCode } from '@/shared/appearance/normalizeRegionCode'
import { registerBackgroundHandlers } from './backgroundHandlers'
import { BackgroundStore } from './backgroundStore'

// The tests count on starting without stored images: one expects an empty list, and another
// creates the backgrounds folder with a plain mkdirSync, which throws if the folder exists.
isolateStorage()

/**
 * One store can serve all tests because its asset folder asks for the storage directory at each
 * call and doesn't keep the path.
 */
const store = new BackgroundStore()
let desktop: TestDesktop
let ask: (verb: string, ...args: unknown[]) => Promise<unknown>

// Each test gets its own request table and desktop, so file choices queued in one test don't reach
// the next.
beforeEach(() => {
  const requests = new RequestTable()
  desktop = createTestDesktop()
  registerBackgroundHandlers(requests, desktop, store)
  ask = (verb, ...args) => requests.answer(`backgrounds:${verb}`, args)
})

const picture = (width: number, height: number, background = 'teal') =>
  sharp({ create: { width, height, channels: 4, background } })

const png = (width = 40, height = 20, background?: string) =>
  picture(width, height, background).png().toBuffer()

const storedImage = (id: string) => sharp(readFileSync(store.resolveAssetFilePath(id)!))

test('a picture is scaled down and stored once, also when it arrives twice at the same time', async () => {
  const bytes = await picture(3000, 2000).webp().toBuffer()
  // The first two names come out the same after cleaning, so the result doesn't depend on which
  // import finishes first. The third has nothing before its extension and gets the default name.
  const [first, second] = await Promise.all([
    store.importFromBuffer(bytes, 'C:/photos/Sun<set>.final.WEBP'),
    store.importFromBuffer(bytes, 'Sun set .final.webp'),
    store.importFromBuffer(await png(), '.png'),
  ])
  // The long edge shrinks from 3000 to 2560, and 2000 × 2560 / 3000 rounds to 1707. The folder
  // part and the last extension are cut from the name, and each angle bracket turns into a space.
  expect(first).toMatchObject({ name: 'Sun set .final', width: 2560, height: 1707, mimeType: 'image/jpeg' })
  expect(second).toEqual(first)
  expect(
    store
      .list()
      .map(({ name }) => name)
      .sort(),
  ).toEqual(['Custom Background', 'Sun set .final'])
  // Two images and manifest.json.
  expect(readdirSync(join(getStorageDir(), 'backgrounds'))).toHaveLength(3)
})

test('a phone photo stands upright and loses its metadata; what is transparent turns white', async () => {
  // Orientation 6 asks the viewer for a quarter turn, so 400×200 has to be stored as 200×400 once
  // the tag is gone.
  const sideways = await picture(400, 200).withMetadata({ orientation: 6 }).jpeg().toBuffer()
  const photo = await store.importFromBuffer(sideways)
  const { width, height, exif, icc } = await storedImage(photo.id).metadata()
  // toEqual treats an undefined property like a missing one, so this also proves that exif and icc
  // are absent.
  expect({ width, height, exif, icc }).toEqual({ width: 200, height: 400 })
  const clear = await store.importFromBuffer(await png(8, 8, 'transparent'))
  expect([...(await storedImage(clear.id).raw().toBuffer()).subarray(0, 3)]).toEqual([255, 255, 255])
})

test('a small file that declares a huge picture is refused by its header', async () => {
  const bytes = await png()
  // A PNG holds its width at byte 16 and its height at byte 20. The checksum at byte 29 covers
  // bytes 12 to 28 and is renewed, so that the file is refused for its size and not for a broken
  // header.
  bytes.writeUInt32BE(30_000, 16)
  bytes.writeUInt32BE(30_000, 20)
  bytes.writeUInt32BE(crc32(bytes.subarray(12, 29)), 29)
  await expect(store.importFromBuffer(bytes)).rejects.toThrow(
    'Image dimensions (30000×30000) exceed the maximum supported size of 8192×8192px.',
  )
})

test('a picture that is cut off is refused, and nothing is stored', async () => {
  const whole = await picture(800, 800).jpeg().toBuffer()
  await expect(store.importFromBuffer(whole.subarray(0, whole.length / 2))).rejects.toThrow(
    'Could not decode image file. The image may be corrupted.',
  )
  // Decoding comes before the file and the manifest entry are written, so a failure there leaves
  // neither.
  expect(store.list()).toEqual([])
})

test.each([
  ['GIF89a…', 'GIF images are not supported.'],
  ['%PDF-1.7', 'PDF files are not supported.'],
  ['\uFEFF\n <SVG width="9" height="9"/>', 'SVG images are not supported for security reasons.'],
  ['<?xml version="1.0"?>\n<svg/>', 'SVG images are not supported for security reasons.'],
  ['<!DOCTYPE html>', 'HTML files are not supported.'],
  ['<?xml version="1.0"?><a/>', 'Unsupported or unrecognized image format.'],
  ['RIFF0000WAVE', 'Unsupported or unrecognized image format.'],
  ['', 'Image payload is empty.'],
])('an upload of %j is refused, whatever it is called', async (content, error) => {
  // The head and the name both claim a PNG, but the content decides. The upper-case DATA shows
  // that the head is matched in any case; for the empty row nothing is left after it, and the
  // handler refuses before the store is asked.
  const base64 = `DATA:image/png;base64,${Buffer.from(content).toString('base64')}`
  expect(await ask('importFromBuffer', { name: 'photo.png', base64 })).toEqual({
    ok: false,
    error: expect.stringContaining(error),
  })
})

test('a picked file is imported under its name, read back and deleted', async () => {
  const path = join(getStorageDir(), 'Harbour.png')
  writeFileSync(path, await png())
  expect(await ask('pickAndImport')).toEqual({ ok: false, canceled: true })
  // One choice for each of the next three calls: a folder, the image, and the same path again
  // after it has grown.
  desktop.choices.push(getStorageDir(), path, path)
  expect(await ask('pickAndImport')).toEqual({ ok: false, error: 'Selected path is not a regular file.' })
  expect(await ask('pickAndImport')).toMatchObject({ ok: true, asset: { name: 'Harbour' } })
  // Lengthens the file with zeros beyond the limit.
  truncateSync(path, 16_000_000)
  expect(await ask('pickAndImport')).toMatchObject({
    error: 'Image exceeds the 15 MB maximum file size limit.',
  })

  // Ids are accepted in upper case, since the store lowers them before it looks for a file or an
  // entry.
  const id = store.list()[0]!.id.toUpperCase()
  expect(await ask('readDataUrl', id)).toMatchObject({ dataUrl: expect.stringMatching(/^data:image\/jpeg;/) })
  expect(await ask('deleteCustom', id)).toEqual({ ok: true })
  expect(await ask('deleteCustom', id)).toEqual({ ok: false })
  expect(await ask('readDataUrl', id)).toEqual({ ok: false, error: 'Custom background image not found.' })
})

test('an entry whose file is gone is neither listed nor used again', async () => {
  const lost = await store.importFromBuffer(await png())
  // Only the file goes; the manifest still lists the picture with the same digest. The next import
  // must not take that entry for a stored picture, so it gets a new id.
  rmSync(store.resolveAssetFilePath(lost.id)!)
  expect(store.get(lost.id)).toBeNull()
  const again = await store.importFromBuffer(await png())
  expect(again.id).not.toBe(lost.id)
  expect(store.list()).toEqual([again])
})

test('a manifest written by hand is put in order', () => {
  const id = '0f8fad5b-d9cb-469f-a165-70867728950e'
  const folder = join(getStorageDir(), 'backgrounds')
  const sha256 = 'A'.repeat(64)
  mkdirSync(folder)
  writeFileSync(join(folder, `${id}.jpg`), '')
  // The first three entries are dropped: no record, an id that is no UUID, and no digest. The last
  // one is kept and repaired: 9.7 becomes 9, the missing height 1, and the unknown extension jpg.
  const entries = [
    null,
    { id: '../x', sha256 },
    { id },
    { id: id.toUpperCase(), sha256, width: 9.7, ext: 'exe' },
  ]
  writeFileSync(join(folder, 'manifest.json'), JSON.stringify(entries))
  expect(store.list()).toMatchObject([{ id, name: 'Custom Background', width: 9, height: 1, ext: 'jpg' }])
})

test('an image travels in a project file smaller, with its whole name, and arrives once', async () => {
  const { id } = await store.importFromBuffer(await png(2400, 1200), 'Board v1.2.png')
  const bundled = (await store.encodeForPortableBundle(id))!
  // Stored at full size, since 2400 is below 2560, and scaled to a long edge of 1920 only for the
  // project file.
  expect(bundled).toMatchObject({ id, name: 'Board v1.2', width: 1920, height: 960 })
  const { localId, asset } = await store.importFromPortableBundle(bundled)
  // A bundled name isn't treated as a file name; otherwise ".2" would be cut off as an extension.
  expect(asset.name).toBe('Board v1.2')
  // Line breaks after every 76 characters are removed before decoding, so the same bytes give the
  // same digest and the image that is already here.
  const wrapped = bundled.dataBase64.replace(/.{76}/g, '$&\n')
  expect(await store.importFromPortableBundle({ ...bundled, dataBase64: wrapped })).toMatchObject({ localId })
})

test('what a project file calls an image is checked', async () => {
  const wide = (await png(5000, 2)).toString('base64')
  // Each entry passes the checks that come before the one it fails. The last is 5000 pixels wide,
  // which an ordinary import accepts but a bundled one, limited to 4096, doesn't.
  const cases: [unknown, string][] = [
    [null, 'Invalid bundled background entry.'],
    [{ mimeType: 'image/gif' }, 'Unsupported bundled background MIME type: image/gif'],
    [{ mimeType: 'image/png' }, 'Bundled background is missing base64 image data.'],
    [
      { mimeType: 'image/png', dataBase64: 'abcde' },
      'Bundled background contains invalid base64 image data.',
    ],
    [{ mimeType: 'image/png', dataBase64: wide }, 'maximum supported size of 4096×4096px.'],
  ]
  for (const [entry, error] of cases)
    await expect(store.importFromPortableBundle(entry)).rejects.toThrow(error)
})

test.each([
  ['en_gb', 'UK'],
  ['de', 'DE'],
  ['zh-Hant-TW', 'TW'],
  ['es-419', null],
  ['-US', null],
  [undefined, null],
])('the region of %s is %s', (locale, region) => expect(normalizeRegionCode(locale)).toBe(region))

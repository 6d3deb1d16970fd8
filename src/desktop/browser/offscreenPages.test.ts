/*
 * Renders small pages in a real browser and reads sizes, page count and first pixel from the bytes
 * of the PNG or PDF. The temporary folder is redirected to one made for this run, so that the last
 * test can check that nothing stays behind. Tests that put a file of their own there therefore
 * remove it again.
 */
import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { inflateSync } from 'node:zlib'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { createOffscreenPages } from './offscreenPages'

// A render starts a whole browser, which may outlast vitest's default limit.
vi.setConfig({ testTimeout: 30_000 })

const pages = createOffscreenPages(process.env.TESSAREL_BROWSER ?? 'chromium')
const size = { width: 320, height: 200, settleMs: 0 }
let folder: string

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'tessarel-test-'))
  // On POSIX systems `tmpdir()` looks this up at each call, so it also works for `pages`, created
  // earlier.
  vi.stubEnv('TMPDIR', folder)
})

afterAll(async () => {
  vi.unstubAllEnvs()
  await rm(folder, { recursive: true })
})

/**
 * Walks the chunks after the 8-byte signature and joins the `IDAT` ones, which together hold one
 * zlib stream.
 */
const readPng = (bytes: Uint8Array) => {
  const png = Buffer.from(bytes)
  const data: Buffer[] = []
  for (let at = 8; at < png.length; ) {
    const length = png.readUInt32BE(at)
    if (png.toString('latin1', at + 4, at + 8) === 'IDAT') data.push(png.subarray(at + 8, at + 8 + length))
    // Beside its data a chunk has 4 bytes each of length, type and checksum.
    at += length + 12
  }
  // The first pixel follows the byte that names the first row's filter, and no filter changes it.
  const firstPixel = inflateSync(Buffer.concat(data)).toString('hex', 1, 4)
  // The header chunk comes first: 8 bytes of signature, 4 of length and 4 of type put the width at
  // 16.
  return { width: png.readUInt32BE(16), height: png.readUInt32BE(20), firstPixel }
}

const readPdf = (bytes: Uint8Array) => {
  const pdf = Buffer.from(bytes).toString('latin1')
  const [, width, height] = /\/MediaBox \[0 0 ([\d.]+) ([\d.]+)\]/.exec(pdf) ?? []
  // The word boundary keeps `/Type /Pages`, the node above the pages, out of the count.
  const pageCount = pdf.match(/\/Type \/Page\b/g)?.length
  return {
    start: pdf.slice(0, 5),
    pageCount,
    width: Math.round(Number(width)),
    height: Math.round(Number(height)),
  }
}

const TWO_PAGES = '<p>one</p><p style="break-before: page">two</p>'

it.each([
  { paper: 'the size of its styles', style: '@page { size: 400pt 300pt }', width: 400, height: 300 },
  { paper: 'landscape as asked', style: '', width: 792, height: 612 },
])('prints a PDF in $paper', async ({ style, width, height }) => {
  const pdf = await pages.toPdf(`<style>${style}</style>${TWO_PAGES}`, { landscape: true })
  expect(readPdf(pdf)).toEqual({ start: '%PDF-', pageCount: 2, width, height })
})

it('captures overlapping pages at twice their sizes', async () => {
  const wanted = [
    { width: 1280, height: 760, firstPixel: '123456' },
    { width: 301, height: 77, firstPixel: 'abcdef' },
  ]
  const captures = wanted.map(({ width, height, firstPixel }) =>
    pages.toPng(`<body style="background: #${firstPixel}">`, { width, height, settleMs: 20 }),
  )
  expect((await Promise.all(captures)).map(readPng)).toEqual(
    wanted.map((page) => ({ ...page, width: page.width * 2, height: page.height * 2 })),
  )
})

// The viewport is 320 wide. At 900 high the density stays 2; at 16000 it drops to 1 to stay within
// the highest picture; a ratio of 1/3 makes 960, doubled to 1920.
it.each([
  { page: 'height: 900px', picture: { width: 640, height: 1800 } },
  { page: 'height: 16000px', picture: { width: 320, height: 16_000 } },
  { page: 'aspect-ratio: 1/3', picture: { width: 640, height: 1920 } },
])('captures a page of $page whole', async ({ page, picture }) => {
  const png = await pages.toPng(`<!doctype html><body style="margin: 0; ${page}">`, size)
  expect(readPng(png)).toMatchObject(picture)
})

it('shows embedded pictures, runs no script and reads nothing from outside', async () => {
  const requests: string[] = []
  const server = createServer((request, response) => {
    requests.push(request.url ?? '')
    response.end()
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const at = server.address()
  const foreign = `http://127.0.0.1:${typeof at === 'object' ? at?.port : ''}`
  const picture = (color: string) =>
    `<svg xmlns="http://www.w3.org/2000/svg" width="320" height="200"><rect width="320" height="200" fill="${color}"/></svg>`
  const local = join(folder, 'local.svg')
  await writeFile(local, picture('#ff0000'))

  // The pictures lie on one spot: the red local file would cover the green one if it loaded, and
  // the script would empty the page if it ran.
  const png = await pages.toPng(
    `<style>@import "${foreign}/style.css"; body { margin: 0 } img { position: absolute }</style>
    <img src="data:image/svg+xml,${encodeURIComponent(picture('#00aa00'))}">
    <img src="${foreign}/picture.png" alt=""><img src="file://${local}" alt="">
    <script>document.body.innerHTML = ''</script>`,
    size,
  )
  server.close()
  await rm(local)
  expect(readPng(png).firstPixel).toBe('00aa00')
  expect(requests).toEqual([])
})

it('keeps its file from other users', async () => {
  const lister = join(folder, 'lister')
  // Takes the browser's place: it lists the export file and exits without answering. The listing
  // is expected in the start error.
  await writeFile(lister, '#!/bin/sh\nls -l "$TMPDIR"/tessarel-export-*', { mode: 0o755 })
  await expect(createOffscreenPages(lister).toPng('', size)).rejects.toThrow('(-rw-------')
  await rm(lister)
})

it('leaves no file behind, after a failure neither', async () => {
  // The start fails after the file and the profile folder are made, so their removal is tested
  // too.
  await expect(createOffscreenPages('no-such-browser').toPng('', size)).rejects.toThrow('was not found')
  expect(await readdir(folder)).toEqual([])
})

/*
 * Renders the background pictures into assets/. They are committed: neither the start nor the tests run this.
 *
 *   node scripts/backgrounds/make.mjs                             all of them
 *   node scripts/backgrounds/make.mjs city easter                 these two
 *   node scripts/backgrounds/make.mjs --into /tmp --width 800     drafts
 */
import { readdirSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { parseArgs } from 'node:util'
import { chromium } from 'playwright-core'
import sharp from 'sharp'
import { runnerImport } from 'vite'
import { ensureBrowser } from '../browser.mjs'
import { fail, root } from '../program.mjs'

const WANTED_BYTES = 400_000
const prefixes = { curated: 'scenic-', holidays: 'scenic-holiday-' }

/** @param {string} file */
const load = async (file) => (await runnerImport(join(import.meta.dirname, file))).module

/** The best quality that fits, but none so low that a dark sky falls into bands. @param {Buffer} png */
const encode = async (png) => {
  for (let quality = 95; ; quality -= 3) {
    const jpeg = await sharp(png).jpeg({ quality, chromaSubsampling: '4:4:4', progressive: true }).toBuffer()
    if (jpeg.length <= WANTED_BYTES || quality < 75) return jpeg
  }
}

const { values, positionals: names } = parseArgs({
  options: { into: { type: 'string' }, width: { type: 'string', default: '2560' } },
  allowPositionals: true,
})
const sources = Object.entries(prefixes).flatMap(([folder, prefix]) =>
  readdirSync(join(import.meta.dirname, folder)).map((file) => ({
    folder,
    prefix,
    name: basename(file, '.ts'),
  })),
)
const unknown = names.find((name) => !sources.some((source) => source.name === name))
if (unknown) fail(`There is no picture called ${unknown}.`)

const { render } = /** @type {typeof import('./render')} */ (await load('render.ts'))
const browser = await chromium.launch({
  executablePath: await ensureBrowser(),
  // Without the graphics card, every machine draws the same.
  args: [
    '--use-angle=swiftshader',
    '--enable-unsafe-swiftshader',
    '--disable-gpu-watchdog',
    '--disable-accelerated-2d-canvas',
  ],
})
try {
  for (const { folder, prefix, name } of sources) {
    if (names.length > 0 && !names.includes(name)) continue
    const { picture } = /** @type {{ picture: import('./render').Picture }} */ (
      await load(`${folder}/${name}.ts`)
    )
    const page = await browser.newPage()
    const jpeg = await encode(await render(page, picture, Number(values.width)))
    await page.close()
    writeFileSync(join(values.into ?? `${root}assets/${folder}`, `${prefix}${name}.jpg`), jpeg)
    console.log(`${name}: ${Math.round(jpeg.length / 1000)} kB`)
  }
} finally {
  await browser.close()
}

/*
 * Saves a chart or dashboard for a small sales table, opens it, exports it through the menu and
 * examines the resulting file. openInsight does the preparation and returns the page with two
 * helpers: choose picks a menu entry, and save goes on through the file dialog to the bytes on
 * disk. Pictures are judged by size and pixel statistics rather than compared with stored images,
 * so the checks look for ink, colour or brightness in chosen areas.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import type { InsightRecordInput } from '@/shared/insights/insightRecord'
import { tileOf } from '@/shared/insights/testing/testTiles'
import { switchFirstName } from './support/legend'
import { makeFolder } from './support/program'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

const SALES = `
  CREATE TABLE sales (sold TEXT, region TEXT, sales INTEGER);
  INSERT INTO sales VALUES ('2024-03-05', 'East', 30), ('2024-07-09', 'West', 12)`

/**
 * The given parts override the defaults taken from a test tile. The record is saved through
 * window.workbench, so the page is reloaded before the item is looked for. The "&" in its name is
 * there on purpose: it must be left out of file names and escaped in XML.
 */
const openInsight = async (parts: Partial<InsightRecordInput>) => {
  const page = await openDatabase(SALES)
  const { visualType, source, encoding, filters } = tileOf('')
  await page.evaluate(
    async (insight) => {
      const [{ id: connectionId = '' } = {}] = await window.workbench.connections.list()
      await window.workbench.insights.save({ ...insight, connectionId })
    },
    { name: 'Q3 & Q4', visualType, source, encoding, filters, ...parts },
  )
  await page.reload()
  await page
    .getByRole('navigation', { name: 'Workspace' })
    .getByRole('button', { name: 'Shop', exact: true })
    .click()
  await page.getByRole('button', { name: 'Q3 & Q4' }).first().dblclick()

  const choose = async (entry: string) => {
    await page.getByRole('button', { name: 'Export', exact: true }).click()
    await page.getByRole('menuitem', { name: entry }).click()
  }
  // Checks the proposed name, then replaces it with a full path in a new folder. The file is read
  // only after the toast, since before that it may be missing or incomplete.
  const save = async (entry: string, proposed: string, toast: string) => {
    await choose(entry)
    const name = page
      .getByRole('dialog', { name: 'Export as' })
      .getByRole('textbox', { name: 'Name', exact: true })
    expect(await name.inputValue()).toBe(proposed)
    const filePath = join(makeFolder(), proposed)
    await name.fill(filePath)
    await name.press('Enter')
    await page.getByText(toast).waitFor()
    return readFileSync(filePath)
  }
  return { page, choose, save }
}

/**
 * An area of one colour has a deviation of 0 in each channel. One channel above 20 is enough to
 * count as drawn on.
 */
const isDrawnOn = async (picture: Buffer) =>
  (await sharp(picture).stats()).channels.some(({ stdev }) => stdev > 20)

test('a chart goes out as a picture, to the clipboard, as slides and as data', async () => {
  const { page, choose, save } = await openInsight({})
  const png = await save('PNG Image', 'Q3_Q4.png', 'Exported HiDPI PNG image')
  expect((await sharp(png).metadata()).width).toBe(2 * 1212)
  expect(await isDrawnOn(png)).toBe(true)

  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await choose('Copy Image to Clipboard')
  await page.getByText('Copied image to clipboard').waitFor()
  expect(await page.evaluate(async () => (await navigator.clipboard.read())[0]?.types)).toEqual(['image/png'])

  const deck = await save('PowerPoint Slide', 'Q3_Q4.pptx', 'Exported PowerPoint slide (.pptx)')
  // A .pptx file is a zip archive, which keeps the names of its entries uncompressed, so a second
  // slide can be found in the raw bytes.
  expect(deck.includes('ppt/slides/slide2.xml')).toBe(true)

  await choose('Export Data (XLSX / CSV / JSON)…')
  await page
    .getByRole('dialog', { name: 'Export Data' })
    .getByRole('radio', { name: 'Current 2 rows' })
    .waitFor()
})

test('a picture has all of many points', async () => {
  const sql =
    'WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 20000) SELECT i AS x, i AS y FROM n'
  const { save } = await openInsight({
    visualType: 'scatter',
    source: { kind: 'sql', sql, maxRows: 0 },
    encoding: { x: { field: 'x' }, y: [{ field: 'y' }] },
  })
  const png = await save('PNG Image', 'Q3_Q4.png', 'Exported HiDPI PNG image')
  // With y equal to x the points climb to the upper right. This cut-out lies there and stays blank
  // if the last of the 20,000 are left out.
  const lastPoints = { left: 1800, top: 300, width: 480, height: 350 }
  expect(await isDrawnOn(await sharp(png).extract(lastPoints).toBuffer())).toBe(true)
})

test('what is switched off in a legend is missing from the picture, also of a tile', async () => {
  const bars = {
    visualType: 'stacked_bar' as const,
    encoding: {
      x: { field: 'sold' },
      y: [{ field: 'sales' }],
      color: { field: 'region' },
      colorConfig: { seriesColors: { East: '#FF0000', West: '#00FFFF' } },
    },
  }
  const listColors = async (picture: Buffer) => {
    const pixels = (await sharp(picture).removeAlpha().raw().toBuffer()).toString('hex')
    // Without alpha each pixel is six hex digits. Nine equal pixels in a row mean a filled bar and
    // not a stray pixel at some edge.
    return ['ff0000', '00ffff'].filter((color) => pixels.includes(color.repeat(9)))
  }
  const dashboard = { visualType: 'dashboard' as const, tiles: [tileOf('Bars', bars)] }
  // The same bars are tried as a chart of their own and as a tile in a dashboard. Switching off
  // the first legend name, East, must leave only the colour of West in both.
  for (const parts of [bars, dashboard]) {
    const { page, save } = await openInsight(parts)
    await switchFirstName(page.locator('body'))
    const png = await save('PNG Image', 'Q3_Q4.png', parts === bars ? 'HiDPI PNG' : 'Dashboard PNG')
    expect(await listColors(png)).toEqual(['00ffff'])
  }
})

test('the heading of an export can be read on a dark photo', async () => {
  const background = { kind: 'preset', presetId: 'scenic-aurora', intensity: 'vivid', blur: false } as const
  const { page, save } = await openInsight({ background })
  await page.locator('figure canvas').waitFor()
  const png = await save('PNG Image', 'Q3_Q4.png', 'Exported HiDPI PNG image')
  const besideTitle = { left: 1000, top: 60, width: 800, height: 60 }
  // sharp takes its statistics from the input image and ignores pending steps, so the cut-out has
  // to be written to a buffer and read again. Otherwise the whole picture would be measured.
  const { channels } = await sharp(await sharp(png).extract(besideTitle).toBuffer()).stats()
  // Even the darkest channel has to be bright on average, so the ground beside the title is light
  // although the photo is dark.
  expect(Math.min(...channels.map(({ mean }) => mean))).toBeGreaterThan(215)
})

test('a calendar goes out as a drawing, and a cancelled export leaves the menu ready', async () => {
  const { page, choose, save } = await openInsight({
    visualType: 'calendar',
    encoding: { x: { field: 'sold' }, y: [{ field: 'sales' }] },
  })
  await page.getByText('Active Days').first().waitFor()
  // Cancelling must leave no export pending, as the next one starts from the same menu.
  await choose('PDF Report')
  await page.getByRole('dialog', { name: 'Export as' }).getByRole('button', { name: 'Cancel' }).click()
  const svg = await save('SVG Vector', 'Q3_Q4.svg', 'Exported SVG vector graphic')
  // The title is written as text in the SVG, with its "&" escaped as XML demands.
  expect(String(svg)).toContain('Q3 &amp; Q4')
})

test('a dashboard higher than a page goes out whole, with the tiles that were never in sight', async () => {
  const tiles = Array.from({ length: 8 }, (_, order) => tileOf(`Tile ${order}`, { layout: { order } }))
  const { page, save } = await openInsight({ visualType: 'dashboard', tiles })
  await expect.poll(() => page.getByRole('region', { name: /^Tile \d$/ }).count()).toBe(8)
  // Tiles out of sight must finish loading too, so that none goes out as a placeholder.
  await expect.poll(() => page.getByText('Loading tile…').count()).toBe(0)
  await page.locator('canvas').first().waitFor()

  const png = await save('PNG Image', 'Q3_Q4.png', 'Exported Dashboard PNG image')
  const { width, height } = await sharp(png).metadata()
  expect([width, height > 2 * 1200]).toEqual([2560, true])
  // Measured from the lower edge, so the area falls on the last row of tiles whatever the height
  // of the picture.
  const lastTile = { left: 1500, top: height - 480, width: 800, height: 300 }
  expect(await isDrawnOn(await sharp(png).extract(lastTile).toBuffer())).toBe(true)

  const pdf = await save('PDF Report', 'Q3_Q4.pdf', 'Exported Dashboard PDF report (.pdf)')
  // latin1 maps each byte to one character, so binary parts do no harm. The \b keeps "/Type
  // /Pages", the page tree, out of the count.
  expect(pdf.toString('latin1').match(/\/Type \/Page\b/g)).toHaveLength(2)
})

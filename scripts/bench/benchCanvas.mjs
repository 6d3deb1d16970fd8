import { join } from 'node:path'
import Database from 'better-sqlite3'
import { findMiddle, watchKeys } from './benchTyping.mjs'
import { openConnection, saveConnection } from './connections.mjs'

const TABLES = Array.from({ length: 12 }, (_, index) => `t${index}`)

/** @param {string} path */
const fillDatabase = (path) => {
  const columns = Array.from({ length: 59 }, (_, index) => `column_${index} TEXT`)
  const tables = TABLES.map((name) => `CREATE TABLE ${name} (id INTEGER PRIMARY KEY, ${columns});`)
  new Database(path).exec(tables.join('')).close()
}

const QUERY = `SELECT ${TABLES.flatMap((name) => [0, 1, 2, 3].map((index) => `${name}.column_${index}`))}
FROM t0 ${TABLES.slice(1)
  .map((name, before) => `JOIN ${name} ON ${name}.id = t${before}.id`)
  .join(' ')}`

/** Notes the longest frame from now on. */
const watchFrames = () => {
  const page = /** @type {any} */ (globalThis)
  let last = performance.now()
  page.longestFrame = 0
  const onFrame = () => {
    page.longestFrame = Math.max(page.longestFrame, performance.now() - last)
    last = performance.now()
    page.requestAnimationFrame(onFrame)
  }
  page.requestAnimationFrame(onFrame)
}

/**
 * Milliseconds that the window works on a key in a visual query of 12 cards, the SQL that follows included, and the
 * longest frame while a card is dragged.
 * @param {import('playwright-core').Page} page
 * @param {string} folder
 */
export const benchCanvas = async (page, folder) => {
  const filePath = join(folder, 'canvas.db')
  fillDatabase(filePath)
  await saveConnection(page, 'Canvas', filePath)
  await openConnection(page, 'Canvas')
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.locator('.cm-content').click()
  await page.keyboard.press('ControlOrMeta+a')
  await page.keyboard.insertText(QUERY)
  await page.getByRole('button', { name: 'Wizard', exact: true }).click()
  await page.getByRole('textbox', { name: 'Criteria' }).first().click()

  await page.evaluate(watchKeys)
  for (const [index, character] of [..."= 'one value or another'"].entries()) {
    await page.keyboard.type(character)
    await page.waitForFunction((count) => /** @type {any} */ (globalThis).keyTimes.length > count, index)
  }
  /** @type {{ atOnce: number, later: number }[]} */
  const times = await page.evaluate(() => /** @type {any} */ (globalThis).keyTimes)

  const card = await page.getByRole('group', { name: 'Table t1', exact: true }).boundingBox()
  const { x = 0, y = 0 } = card ?? {}
  await page.requestGC()
  await page.mouse.move(x + 40, y + 8)
  await page.mouse.down()
  await page.evaluate(watchFrames)
  await page.mouse.move(x + 340, y + 48, { steps: 60 })
  await page.mouse.up()
  const drag = await page.evaluate(() => /** @type {any} */ (globalThis).longestFrame)
  return { key: findMiddle(times.map(({ atOnce, later }) => atOnce + later)), drag }
}

import { join } from 'node:path'
import Database from 'better-sqlite3'
import { findMiddle, watchKeys } from './benchTyping.mjs'
import { openConnection, saveConnection } from './connections.mjs'
import { findLongestFrame } from './scroll.mjs'

/** One of 260 first words, each of which makes a group. @param {number} at */
const subjectOf = (at) => `Area${String.fromCharCode(97 + (at % 26), 97 + (Math.floor(at / 26) % 10))}`

/** @param {string} filePath */
const fillDatabase = (filePath) => {
  const columns = Array.from({ length: 30 }, (_, at) => `column_${at} TEXT`).join(', ')
  const tables = Array.from(
    { length: 5000 },
    (_, at) => `CREATE TABLE ${subjectOf(at)}Part${at} (${columns});`,
  )
  new Database(filePath).exec(`BEGIN; ${tables.join('')} COMMIT`).close()
}

/** From a press on a tab to the frame behind the one that holds its items. @param {any} tab */
const timeTab = async (tab) => {
  const page = /** @type {any} */ (globalThis)
  const nextFrame = () => new Promise((resolve) => page.requestAnimationFrame(resolve))
  const pressed = performance.now()
  tab.click()
  while (!page.document.querySelector('main article')) await nextFrame()
  await nextFrame()
  return performance.now() - pressed
}

/**
 * Milliseconds that the library of 5,000 tables takes to be drawn, to follow a key in its search, and to scroll.
 * @param {import('playwright-core').Page} page
 * @param {string} folder
 */
export const benchLibrary = async (page, folder) => {
  const filePath = join(folder, 'library.db')
  fillDatabase(filePath)
  await saveConnection(page, 'Shelves', filePath)
  await openConnection(page, 'Shelves')
  await page.getByRole('button', { name: '0 in Views' }).click({ timeout: 120_000 })
  const open = await page.getByRole('tab', { name: 'Tables (5000)' }).evaluate(timeTab)
  const list = page.locator('main .overflow-y-auto').filter({ has: page.getByRole('article') })
  const scrolling = await findLongestFrame(list, [[0, 120]])

  await page.getByRole('searchbox', { name: 'Search library' }).focus()
  await page.evaluate(watchKeys)
  const keys = []
  for (const character of 'column_2 part12') {
    await page.keyboard.type(character)
    await page.waitForFunction(() => /** @type {any} */ (globalThis).keyTimes.length > 0)
    const { atOnce, later } = await page.evaluate(() => /** @type {any} */ (globalThis).keyTimes.pop())
    keys.push(atOnce + later)
  }
  return { open, key: findMiddle(keys), scrolling }
}

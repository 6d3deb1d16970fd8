import { findMiddle } from './benchTyping.mjs'

/**
 * Milliseconds that the command palette takes to open and to follow a key, on a page that `watchKeys` watches.
 * @param {import('playwright-core').Page} page
 */
export const benchPalette = async (page) => {
  /** @param {string} key */
  const time = async (key) => {
    await page.evaluate(() => /** @type {any} */ (globalThis).keyTimes.splice(0))
    await page.keyboard.press(key)
    await page.waitForFunction(() => /** @type {any} */ (globalThis).keyTimes.length > 0)
    const { atOnce, later } = await page.evaluate(() => /** @type {any} */ (globalThis).keyTimes.pop())
    return atOnce + later
  }
  await page.keyboard.down('Control')
  await page.waitForTimeout(300)
  const open = await time('k')
  await page.keyboard.up('Control')
  const keys = []
  for (const character of 'part4999') keys.push(await time(character))
  await page.keyboard.press('Escape')
  return { open, key: findMiddle(keys) }
}

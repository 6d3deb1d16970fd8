import { openConnection } from './connections.mjs'
import { findLongestFrame, GRID_STEPS } from './scroll.mjs'

const ROWS = 100_000

/** Thirty columns of the table that the SQLite figures are read from. */
const columns = ['id', 'customer', 'city', 'amount', 'items', 'day'].flatMap((name) =>
  Array.from({ length: 5 }, (_, copy) => `${name} AS ${name}_${copy + 1}`),
)

/**
 * Notes how long each reply takes to the screen. A query that runs again is answered from the page's memory: the
 * browser would hand a reply on to us as well, and stand still meanwhile.
 */
const watchReplies = () => {
  const page = /** @type {any} */ (globalThis)
  const { query } = page.workbench
  const execute = query.execute
  /** @type {Map<string, string>} */
  const replies = new Map()
  page.drawTimes = []
  query.execute = async (/** @type {{ sql: string }} */ request) => {
    const known = replies.get(request.sql)
    if (known === undefined) {
      const result = await execute(request)
      replies.set(request.sql, JSON.stringify(result))
      return result
    }
    const result = { ...JSON.parse(known), queryId: page.crypto.randomUUID() }
    const replied = performance.now()
    const before = page.document.querySelector('[role=grid]')
    const look = () => {
      const grid = page.document.querySelector('[role=grid]')
      if (grid === before || !grid?.querySelector('[role=gridcell]')) return page.requestAnimationFrame(look)
      // The frame that holds the cells is done when the next one begins.
      page.requestAnimationFrame(() => page.drawTimes.push(performance.now() - replied))
    }
    page.requestAnimationFrame(look)
    return result
  }
}

/**
 * Milliseconds from the reply to the drawn grid, and the longest frame while its rows are scrolled. Uses the
 * connection "Bench".
 * @param {import('playwright-core').Page} page
 */
export const benchGrid = async (page) => {
  await page.setViewportSize({ width: 1400, height: 880 })
  await openConnection(page, 'Bench')
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.evaluate(watchReplies)

  /** @param {number} rows */
  const draw = async (rows) => {
    await page.locator('.cm-content').click()
    await page.keyboard.press('Control+a')
    await page.keyboard.insertText(`SELECT ${columns} FROM orders LIMIT ${rows}`)
    await page.keyboard.press('Control+Enter')
    await page.getByRole('button', { name: `Result 1 (${rows.toLocaleString('en-US')})` }).waitFor()
    const times = []
    for (let run = 0; run < 5; run++) {
      await page.keyboard.press('Control+Enter')
      await page.waitForFunction(() => /** @type {any} */ (globalThis).drawTimes.length > 0)
      times.push(await page.evaluate(() => /** @type {any} */ (globalThis).drawTimes.pop()))
    }
    return Math.min(...times)
  }
  const few = await draw(5000)
  const many = await draw(ROWS)
  await page.getByRole('button', { name: 'Expand results to 100% height' }).click()
  return { few, many, longestFrame: await findLongestFrame(page.getByRole('grid'), GRID_STEPS) }
}

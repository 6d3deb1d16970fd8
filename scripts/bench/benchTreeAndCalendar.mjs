import { join } from 'node:path'
import Database from 'better-sqlite3'
import { openConnection, saveConnection, saveInsight } from './connections.mjs'
import { findShortest } from './findShortest.mjs'

/** 100,000 rows over five years. */
const SALES = `
  CREATE TABLE Sales AS
  WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < 99999)
  SELECT 'Area ' || (i % 3) AS Area, 'Line ' || (i % 13) AS Line, 'Customer ' || (i % 20000) AS Customer,
    i * 1.37 AS Amount, datetime('2021-01-01', '+' || (i * 1577) || ' seconds') AS Sold
  FROM n`

/**
 * Milliseconds from an event on an element until what it changes is laid out.
 * @param {import('playwright-core').Locator} target
 * @param {string} type
 */
const timeEvent = (target, type) =>
  target.evaluate(async (element, type) => {
    const page = /** @type {any} */ (globalThis)
    // Waits until earlier drawing has finished.
    await new Promise((resolve) => setTimeout(resolve, 700))
    await new Promise(page.requestAnimationFrame)
    const began = performance.now()
    element.dispatchEvent(new page.PointerEvent(type, { bubbles: true }))
    await new Promise((resolve) =>
      setTimeout(() => setTimeout(() => resolve(element.getBoundingClientRect()))),
    )
    return performance.now() - began
  }, type)

/**
 * Milliseconds for a click in a tree of three levels, and for a hovered day among five years.
 * @param {import('playwright-core').Page} page
 * @param {string} folder
 */
export const benchTreeAndCalendar = async (page, folder) => {
  const filePath = join(folder, 'tree.db')
  new Database(filePath).exec(SALES).close()
  const levels = ['Area', 'Line', 'Customer'].map((field) => ({ field }))
  await saveInsight(page, {
    connectionId: await saveConnection(page, 'Tree', filePath),
    name: 'Sales explained',
    visualType: 'decomp',
    source: { kind: 'sql', sql: 'SELECT * FROM Sales', maxRows: 0 },
    encoding: { y: [{ field: 'Amount' }] },
    filters: [],
    decompConfig: { explainByFields: levels, expandedDimensions: levels },
    calendarConfig: { rangeMode: 'all_years' },
  })
  await openConnection(page, 'Tree')
  await page.getByRole('button', { name: 'Sales explained' }).first().dblclick()

  const click = await findShortest(() =>
    timeEvent(page.locator('[data-node][aria-pressed=false]', { hasText: /^Area/ }).first(), 'click'),
  )
  await page.getByRole('radio', { name: 'Calendar' }).click()
  let day = 0
  const hover = await findShortest(() =>
    timeEvent(page.locator('[role=gridcell]').nth(++day * 40), 'pointerover'),
  )
  return { click, hover }
}

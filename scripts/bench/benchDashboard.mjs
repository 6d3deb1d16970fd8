import { join } from 'node:path'
import Database from 'better-sqlite3'
import { openConnection, saveConnection, saveInsight } from './connections.mjs'
import { findShortest } from './findShortest.mjs'

const SALES = `
  CREATE TABLE Sales AS
  WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < 49999)
  SELECT 'Area ' || (i % 5) AS Area, 'Line ' || (i % 12) AS Line, i * 1.37 AS Amount,
    datetime('2024-01-01', '+' || (i * 1200) || ' seconds') AS Sold
  FROM n`

const source = { kind: 'sql', sql: 'SELECT * FROM Sales', maxRows: 0 }
const VISUALS = 'bar line donut area stacked_bar horizontal_bar pie line kpi kpi kpi pivot_grid'.split(' ')
const CHART_COUNT = 8

const tiles = VISUALS.map((visualType, order) => ({
  id: `tile-${order}`,
  title: `Tile ${order}`,
  visualType,
  source,
  encoding: {
    x: ['line', 'area'].includes(visualType)
      ? { field: 'Sold', dateBucket: 'iso_month' }
      : { field: order === 0 ? 'Area' : 'Line' },
    y: [{ field: 'Amount' }],
    color: visualType === 'stacked_bar' ? { field: 'Area' } : undefined,
  },
  filters: [],
  layout: { colSpan: 3, rowSpan: 1, heightPx: 240, order },
  crossFilterSource: true,
  crossFilterTarget: true,
}))

/** From a double click on the dashboard's row to the frame with all its charts. */
const timeOpening = async (/** @type {any} */ row, /** @type {number} */ chartCount) => {
  const page = /** @type {any} */ (globalThis)
  const began = performance.now()
  for (const type of ['click', 'dblclick']) row.dispatchEvent(new page.MouseEvent(type, { bubbles: true }))
  while (page.document.querySelectorAll('main canvas').length < chartCount) {
    await new Promise((resolve) => page.requestAnimationFrame(() => setTimeout(resolve)))
  }
  return performance.now() - began
}

/** From the next click to the end of the frame after it. */
const timeNextClick = () => {
  const page = /** @type {any} */ (globalThis)
  page.clickTime = new Promise((resolve) => {
    const measure = () => {
      const began = performance.now()
      page.requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - began)))
    }
    page.addEventListener('click', measure, { capture: true, once: true })
  })
}

/** The longest frame while a tile is taken across all others. */
const timeDrag = async (/** @type {any} */ grip) => {
  const page = /** @type {any} */ (globalThis)
  const { x, y } = grip.getBoundingClientRect()
  const point = (/** @type {string} */ type, step = 0) =>
    grip.dispatchEvent(
      new page.PointerEvent(type, { bubbles: true, clientX: x + step * 14, clientY: y + step * 9 }),
    )
  const nextFrame = () => new Promise((resolve) => page.requestAnimationFrame(resolve))
  point('pointerdown')
  let last = await nextFrame()
  let longest = 0
  for (let step = 1; step <= 120; step++) {
    point('pointermove', Math.min(step, 120 - step))
    const now = await nextFrame()
    longest = Math.max(longest, now - last)
    last = now
  }
  point('pointerup')
  return longest
}

/** The middle of the first bar that crosses a line through the chart. @param {any} chart */
const findBar = (chart) => {
  const y = 120
  const canvas = chart.querySelector('canvas')
  const { data } = canvas.getContext('2d').getImageData(0, y, canvas.width, 1)
  const line = Array.from({ length: canvas.width }, (_, x) => (data[x * 4 + 3] === 255 ? '#' : ' ')).join('')
  const { index = 0, 0: bar = '' } = /#{8,}/.exec(line) ?? {}
  return { x: index + bar.length / 2, y }
}

/**
 * Milliseconds that a dashboard of 12 tiles over 50,000 rows takes to open, to follow a click, and for a frame of a drag.
 * @param {import('playwright-core').Page} page
 * @param {string} folder
 */
export const benchDashboard = async (page, folder) => {
  const filePath = join(folder, 'dashboard.db')
  new Database(filePath).exec(SALES).close()
  await saveInsight(page, {
    connectionId: await saveConnection(page, 'Board', filePath),
    name: 'Twelve',
    visualType: 'dashboard',
    source,
    tiles,
    dashboardConfig: { animateOnLoad: false },
  })
  const open = await findShortest(async () => {
    await openConnection(page, 'Board')
    return page.getByRole('button', { name: 'Twelve' }).first().evaluate(timeOpening, CHART_COUNT)
  })

  const chart = page.getByRole('region', { name: 'Tile 0' }).getByRole('img')
  const position = await chart.evaluate(findBar)
  const click = await findShortest(async () => {
    await page.waitForTimeout(500)
    await page.evaluate(timeNextClick)
    await chart.click({ position })
    const time = await page.evaluate(() => /** @type {any} */ (globalThis).clickTime)
    await page.getByRole('button', { name: 'Remove filter Area' }).click()
    return time
  })

  await page.getByRole('radio', { name: 'Edit' }).click()
  const drag = await findShortest(() => page.getByRole('button', { name: 'Move Tile 0' }).evaluate(timeDrag))
  return { open, click, drag }
}

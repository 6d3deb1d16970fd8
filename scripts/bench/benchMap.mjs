/*
 * Builds a SQLite table of points, saves a map insight over it and opens that in the app, then
 * takes two timings from inside the page. The first switches the map from regions to pins; the
 * second drags the map that this switch leaves on screen, so the order matters.
 */
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { openConnection, saveConnection, saveInsight } from './connections.mjs'
import { findShortest } from './findShortest.mjs'

/**
 * The remainders scatter the points without randomness: row 1 lies at 37.919, -107.285. Their
 * cycles of 18,013 and 45,007 rows share no factor, so no two of the 100,000 rows fall on the same
 * point.
 */
const VISITS = `
  CREATE TABLE Visits AS
  WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < 99999)
  SELECT 30 + (i * 7919 % 18013) / 1000.0 AS Latitude, -122 + (i * 104729 % 45007) / 1000.0 AS Longitude,
    'Texas' AS State, i % 100 AS Amount
  FROM n`

/**
 * Milliseconds from the choice of pins for 100,000 rows to the end of the frame that shows their clusters, and the
 * longest frame while that map is dragged.
 * @param {import('playwright-core').Page} page
 * @param {string} folder
 */
export const benchMap = async (page, folder) => {
  const filePath = join(folder, 'map.db')
  new Database(filePath).exec(VISITS).close()
  await saveInsight(page, {
    connectionId: await saveConnection(page, 'Places', filePath),
    name: 'Visits on a map',
    visualType: 'geo_points',
    source: { kind: 'sql', sql: 'SELECT * FROM Visits', maxRows: 0 },
    encoding: { y: [{ field: 'Amount' }] },
    mapConfig: { scope: 'us', mode: 'choropleth' },
  })
  await openConnection(page, 'Places')
  await page.getByRole('button', { name: 'Visits on a map' }).first().dblclick()
  const map = page.getByRole('application')

  // Each run goes back to regions first, or the click on Pins would change nothing. Every row has
  // the same State, hence "1 region".
  const clusters = await findShortest(async () => {
    await page.getByRole('radio', { name: 'Regions' }).click()
    await map.getByRole('img', { name: '1 region' }).waitFor()
    return page.getByRole('radio', { name: 'Pins' }).evaluate(async (element) => {
      const page = /** @type {any} */ (globalThis)
      const began = performance.now()
      element.dispatchEvent(new page.MouseEvent('click', { bubbles: true }))
      // The timeout set within the frame callback runs after that frame's drawing, so the drawing
      // counts too.
      await new Promise((resolve) => page.requestAnimationFrame(() => setTimeout(resolve)))
      return performance.now() - began
    })
  })
  await map.getByRole('img', { name: '100,000 locations' }).waitFor()

  const dragging = await findShortest(() =>
    map
      .locator('canvas')
      .first()
      .evaluate(async (canvas) => {
        const page = /** @type {any} */ (globalThis)
        const { left, top } = canvas.getBoundingClientRect()
        const point = (/** @type {string} */ type, /** @type {number} */ x) =>
          canvas.dispatchEvent(
            new page.MouseEvent(type, { bubbles: true, clientX: left + x, clientY: top + 20 }),
          )
        let longest = 0
        point('mousedown', 20)
        // One move per frame, 29 in all, each a pixel further right.
        for (let x = 21; x < 50; x++) {
          const began = performance.now()
          point('mousemove', x)
          await new Promise(page.requestAnimationFrame)
          longest = Math.max(longest, performance.now() - began)
        }
        point('mouseup', 50)
        return longest
      }),
  )
  return { clusters, dragging }
}

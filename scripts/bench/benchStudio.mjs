import { join } from 'node:path'
import Database from 'better-sqlite3'
import { openConnection, saveConnection, saveInsight } from './connections.mjs'
import { findShortest } from './findShortest.mjs'

const SALES = `
  CREATE TABLE Sales AS
  WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < 99999)
  SELECT 'Customer ' || (i % 5000) AS Customer, 'Line ' || (i % 12) AS Line, i * 1.37 AS Amount,
    datetime('2024-01-01', '+' || (i * 700) || ' seconds') AS Sold
  FROM n`

/**
 * Milliseconds from a field's drop on an element, or without a field from a click on it, to the end of the next frame.
 * @param {import('playwright-core').Locator} target
 * @param {string} [field]
 */
const timeGesture = (target, field) =>
  target.evaluate(async (element, field) => {
    const page = /** @type {any} */ (globalThis)
    // Waits until earlier drawing has finished.
    await new Promise((resolve) => setTimeout(resolve, 700))
    const dataTransfer = new page.DataTransfer()
    dataTransfer.setData('application/ombrith-insight-field', JSON.stringify({ field }))
    const began = performance.now()
    if (field) element.dispatchEvent(new page.DragEvent('drop', { dataTransfer, bubbles: true }))
    else element.dispatchEvent(new page.MouseEvent('click', { bubbles: true }))
    await new Promise((resolve) => page.requestAnimationFrame(() => setTimeout(resolve)))
    return performance.now() - began
  }, field)

/**
 * Milliseconds that the studio takes over 100,000 rows: for a field on a chart's shelf, for a pivot of 5,000 rows by
 * 12 columns, and for a filter's list of 5,000 values.
 * @param {import('playwright-core').Page} page
 * @param {string} folder
 */
export const benchStudio = async (page, folder) => {
  const filePath = join(folder, 'studio.db')
  new Database(filePath).exec(SALES).close()
  await saveInsight(page, {
    connectionId: await saveConnection(page, 'Studio', filePath),
    name: 'Sales over time',
    visualType: 'line',
    source: { kind: 'sql', sql: 'SELECT * FROM Sales', maxRows: 0 },
    encoding: {
      x: { field: 'Sold', dateBucket: 'iso_month' },
      y: [{ field: 'Amount' }],
      pivotRows: [{ field: 'Customer' }],
    },
    filters: [{ id: 'all', field: 'Customer', operator: 'in', values: [], enabled: false }],
  })
  await openConnection(page, 'Studio')
  await page.getByRole('button', { name: 'Sales over time' }).first().dblclick()
  const studio = page.getByRole('region', { name: 'Vuzuveru' })
  await studio.getByRole('img').waitFor()

  const dropLineOn = (/** @type {string} */ shelf) =>
    findShortest(async () => {
      const time = await timeGesture(studio.getByRole('group', { name: shelf, exact: true }), 'Line')
      await studio.getByRole('button', { name: 'Remove Line' }).click()
      return time
    })
  const drop = await dropLineOn('Color')
  const filterList = await findShortest(async () => {
    const time = await timeGesture(studio.getByRole('button', { name: 'Customer: All', exact: true }))
    await page.keyboard.press('Escape')
    return time
  })
  await studio.getByRole('radio', { name: 'Pivot' }).click()
  await studio.getByRole('table').waitFor()
  return { drop, filterList, pivot: await dropLineOn('Columns') }
}

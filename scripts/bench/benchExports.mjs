import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { findShortest } from './findShortest.mjs'

/** @typedef {import('playwright-core').Page} Page */

/** @param {Page} page @param {string} entry */
const chooseExport = async (page, entry) => {
  await page.getByRole('toolbar', { name: 'Dashboard' }).getByRole('button', { name: 'Export' }).click()
  await page.getByRole('menuitem', { name: entry }).click()
}

/** @param {Page} page @param {string} filePath */
const saveAs = async (page, filePath) => {
  await page.getByRole('textbox', { name: 'Name', exact: true }).fill(filePath)
  await page.keyboard.press('Enter')
}

/** Asks on every frame, where a locator would look only twice a second. */
const awaitExport = async (/** @type {any} */ toolbar) => {
  const page = /** @type {any} */ (globalThis)
  if (!toolbar.textContent.includes('Exporting…')) throw new Error('No export is under way.')
  while (toolbar.textContent.includes('Exporting…')) await new Promise(page.requestAnimationFrame)
}

/** From a choice in a slicer to the end of the frame after it. */
const timeFilter = async (/** @type {any} */ slicer, /** @type {number} */ place) => {
  const page = /** @type {any} */ (globalThis)
  slicer.selectedIndex = place
  const began = performance.now()
  slicer.dispatchEvent(new page.Event('change'))
  await new Promise((resolve) => page.requestAnimationFrame(() => setTimeout(resolve)))
  return performance.now() - began
}

/**
 * Milliseconds that the dashboard in front takes from a file name to a written PDF, and its Briefcase to follow a filter.
 * @param {Page} page
 * @param {string} folder
 */
export const benchExports = async (page, folder) => {
  let count = 0
  const pdf = await findShortest(async () => {
    await chooseExport(page, 'PDF Report')
    const began = performance.now()
    await saveAs(page, join(folder, `board-${++count}.pdf`))
    await page.getByRole('toolbar', { name: 'Dashboard' }).evaluate(awaitExport)
    return performance.now() - began
  })
  await page.getByText('Exported Dashboard PDF report').first().waitFor()

  const filePath = join(folder, 'board.html')
  await chooseExport(page, 'Interactive HTML Briefcase')
  await page.getByRole('switch', { name: 'Open in browser after export' }).click()
  await page.getByRole('button', { name: 'Export .html' }).click()
  await saveAs(page, filePath)
  await page.getByRole('button', { name: 'Done' }).click()

  const report = await page.context().browser()?.newPage()
  if (!report) throw new Error('The page has no browser.')
  await report.goto(pathToFileURL(filePath).href)
  // The field that most tiles have, narrowed and widened again: the slower of the two counts.
  const slicer = report.getByRole('combobox').first()
  const filter = await findShortest(async () =>
    Math.max(await slicer.evaluate(timeFilter, 1), await slicer.evaluate(timeFilter, 0)),
  )
  await report.close()
  return { pdf, filter }
}

import { openConnection } from './connections.mjs'

const ID = 'ws_50000'

/** Asks the back end for something small, again and again. */
const keepAsking = async () => {
  const page = /** @type {any} */ (globalThis)
  page.longestWait = 0
  for (;;) {
    const began = performance.now()
    await page.workbench.app.getBranding()
    page.longestWait = Math.max(page.longestWait, performance.now() - began)
    await new Promise((resolve) => setTimeout(resolve, 5))
  }
}

/**
 * The longest wait of another page for its answer, in milliseconds, while the workbook "Ledger" of 500,000 cells is
 * opened, edited, drafted and saved.
 * @param {import('playwright-core').Page} page
 * @param {import('playwright-core').Page} other
 */
export const benchLargeSheet = async (page, other) => {
  const findDraft = () =>
    other.evaluate((id) => /** @type {any} */ (globalThis).workbench.worksheets.findUnsavedEdits(id), ID)
  const waitForDraft = async (/** @type {boolean} */ isWanted) => {
    while (((await findDraft()) !== null) !== isWanted) await other.waitForTimeout(200)
  }

  await openConnection(page, 'Bench')
  const ledger = page.getByRole('button', { name: 'Ledger' }).first()
  await ledger.waitFor()
  other.evaluate(keepAsking).catch(() => {})
  await ledger.dblclick()
  await page.getByRole('grid', { name: 'Ledger' }).getByRole('gridcell').first().click()
  await page.keyboard.type('42\n')
  await waitForDraft(true)
  await page.keyboard.press('ControlOrMeta+s')
  await waitForDraft(false)
  const longest = await other.evaluate(() => /** @type {any} */ (globalThis).longestWait)
  await other.close()
  return longest
}

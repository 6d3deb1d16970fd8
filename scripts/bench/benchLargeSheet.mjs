import { openConnection } from './connections.mjs'

const ID = 'ws_50000'

/** Asks the back end for something small, for the list of worksheets and for a small worksheet, again and again. */
const keepAsking = async () => {
  const page = /** @type {any} */ (globalThis)
  const { app, connections, worksheets } = page.workbench
  const profiles = await connections.list()
  const { id } = profiles.find((/** @type {{ name: string }} */ { name }) => name === 'Bench')
  const small = { id: 'ws_small', name: 'Small', connectionId: id, sheets: [] }
  await worksheets.save([new TextEncoder().encode(JSON.stringify(small))], small.id)
  page.longestWaits = {}
  /** @type {Record<string, () => Promise<unknown>>} */
  const requests = {
    anything: () => app.getBranding(),
    list: () => Promise.all([worksheets.list(id), worksheets.listDrafts(id)]),
    open: () => worksheets.open(small.id),
  }
  for (const [name, ask] of Object.entries(requests)) {
    const keepOn = async () => {
      const began = performance.now()
      await ask()
      page.longestWaits[name] = Math.max(page.longestWaits[name] ?? 0, performance.now() - began)
      setTimeout(keepOn, 5)
    }
    keepOn().catch(() => {})
  }
}

/**
 * The longest waits of another page for its answers, in milliseconds, while the workbook "Ledger" of 500,000 cells is
 * opened, edited, drafted and saved.
 * @param {import('playwright-core').Page} page
 * @param {import('playwright-core').Page} other
 * @returns {Promise<{ anything: number, list: number, open: number }>}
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
  await other.evaluate(keepAsking)
  await ledger.dblclick()
  await page.getByRole('grid', { name: 'Ledger' }).getByRole('gridcell').first().click()
  await page.keyboard.type('42\n')
  await waitForDraft(true)
  await page.keyboard.press('ControlOrMeta+s')
  await waitForDraft(false)
  const longest = await other.evaluate(() => /** @type {any} */ (globalThis).longestWaits)
  await other.close()
  return longest
}

import { findMiddle, watchKeys } from './benchTyping.mjs'
import { openConnection } from './connections.mjs'
import { findLongestFrame, GRID_STEPS } from './scroll.mjs'

/**
 * Saves a workbook whose ten columns end in two of formulas, on a sheet of 200 columns.
 * @param {{ name: string, rowCount: number }} wanted
 */
const saveWorkbook = async ({ name, rowCount }) => {
  const { workbench } = /** @type {any} */ (globalThis)
  const profiles = await workbench.connections.list()
  const connectionId = profiles.find((/** @type {{ name: string }} */ profile) => profile.name === 'Bench').id
  /** @type {Record<string, object>} */
  const cells = {}
  const formula = (/** @type {string} */ raw) => ({ formula: { raw, cached: { kind: 'empty' } } })
  for (let row = 0; row < rowCount; row++) {
    for (let col = 0; col < 8; col++) {
      const value =
        col % 4 === 3 ? { kind: 'string', value: `item ${row}` } : { kind: 'number', value: row * 1.5 + col }
      cells[`${row}:${col}`] = { value }
    }
    cells[`${row}:8`] = formula(`=A${row + 1}*B${row + 1}`)
    cells[`${row}:9`] = formula(`=ROUND(I${row + 1}/7,2)`)
  }
  const sheet = {
    id: 'sheet',
    name,
    rowCount,
    colCount: 200,
    frozenRows: 1,
    frozenCols: 0,
    colWidths: {},
    cells,
  }
  const now = new Date().toISOString()
  const workbook = {
    id: `ws_${rowCount}`,
    schemaVersion: 1,
    connectionId,
    name,
    isDraft: false,
    activeSheetId: sheet.id,
    sheets: [sheet],
    createdAt: now,
    updatedAt: now,
  }
  await workbench.worksheets.save([new TextEncoder().encode(JSON.stringify(workbook))], workbook.id)
}

/**
 * The longest frame until a draft is ready to leave. It is not sent: the browser would hand it on to us as
 * well, and stand still meanwhile.
 */
const watchAutosave = async () => {
  const page = /** @type {any} */ (globalThis)
  const { prototype } = page.WebSocket
  const { send } = prototype
  let isWritten = false
  prototype.send = (/** @type {Blob} */ message) => {
    isWritten = message.size > 0
    prototype.send = send
  }
  let last = performance.now()
  let longest = 0
  while (!isWritten) {
    await new Promise((resolve) => page.requestAnimationFrame(resolve))
    longest = Math.max(longest, performance.now() - last)
    last = performance.now()
  }
  return longest
}

/**
 * Milliseconds that keys take in a worksheet, and the longest frames of its autosave and of a scroll. Uses the
 * connection "Bench".
 * @param {import('playwright-core').Page} page
 */
export const benchSheetView = async (page) => {
  await page.evaluate(saveWorkbook, { name: 'Model', rowCount: 10_000 })
  await page.evaluate(saveWorkbook, { name: 'Ledger', rowCount: 50_000 })
  await openConnection(page, 'Bench')

  /** @param {string} name */
  const open = async (name) => {
    await page.getByRole('button', { name }).first().dblclick()
    await page.getByRole('grid', { name }).getByRole('gridcell').first().click()
  }
  /** @param {string} key @returns {Promise<number>} */
  const press = async (key) => {
    await page.keyboard.press(key)
    await page.waitForFunction(() => /** @type {any} */ (globalThis).keyTimes.length > 0)
    return page.evaluate(() => /** @type {any} */ (globalThis).keyTimes.pop().atOnce)
  }

  await open('Model')
  await page.evaluate(watchKeys)
  const [arrows, characters, edits] = /** @type {[number[], number[], number[]]} */ ([[], [], []])
  for (let round = 0; round < 15; round++) {
    arrows.push(await press('ArrowDown'))
    characters.push(await press('4'), await press('2'))
    edits.push(await press('Enter'))
  }
  await page.requestGC()
  const autosave = await page.evaluate(watchAutosave)

  await open('Ledger')
  const scrolling = await findLongestFrame(page.getByRole('grid'), GRID_STEPS)
  return {
    edit: findMiddle(edits),
    arrow: findMiddle(arrows),
    character: findMiddle(characters),
    autosave,
    scrolling,
  }
}

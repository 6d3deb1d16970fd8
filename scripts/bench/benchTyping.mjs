import { join } from 'node:path'
import Database from 'better-sqlite3'
import { openConnection, saveConnection } from './connections.mjs'

const TABLES = 3000
const LINES_PER_QUERY = 8

/** @param {string} path */
const fillDatabase = (path) => {
  const database = new Database(path)
  database.exec('BEGIN')
  for (let table = 0; table < TABLES; table++) {
    const columns = Array.from({ length: 20 }, (_, column) => `column_${column}_${table % 97} TEXT`)
    database.exec(`CREATE TABLE table_${table} (id INTEGER PRIMARY KEY, ${columns})`)
  }
  database.exec('COMMIT')
  database.close()
}

/** @param {number} table */
const writeQuery = (table) => `SELECT a.id, b.column_1_${table % 97}, COUNT(*) AS n -- orders of day ${table}
FROM table_${table} a
JOIN table_${table + 1} b ON b.id = a.id
WHERE a.column_2_${table % 97} = 'open'
  AND b.column_3_${table % 97} IS NOT NULL
GROUP BY a.id, b.column_1_${table % 97}
ORDER BY n DESC
LIMIT 100;
`

/**
 * Notes how long the window works on each key: on the text and its next frame, and later on the suggestions. It rests
 * between the two, since the browser puts off everything else until the frame is due. Its many messages leave
 * garbage that takes 60 ms to collect: have that done before frames are timed.
 */
export const watchKeys = () => {
  const page = /** @type {any} */ (globalThis)
  page.keyTimes = []
  const onKey = () => {
    const { port1, port2 } = new page.MessageChannel()
    const pressed = performance.now()
    let atOnce = 0
    const onInput = () => page.queueMicrotask(() => (atOnce = performance.now() - pressed))
    for (const type of ['keydown', 'input']) page.addEventListener(type, onInput, { once: true })
    page.requestAnimationFrame(() => {
      let last = performance.now()
      let isDrawn = false
      let later = 0
      port1.onmessage = () => {
        const now = performance.now()
        if (isDrawn) later = Math.max(later, now - last)
        else atOnce += now - last
        isDrawn = true
        last = now
        if (now - pressed < 150) port2.postMessage(null)
        else page.keyTimes.push({ atOnce, later })
      }
      port2.postMessage(null)
    })
  }
  page.addEventListener('keydown', onKey, { capture: true })
}

/** @param {number[]} numbers */
export const findMiddle = (numbers) => numbers.sort((one, other) => one - other)[numbers.length >> 1] ?? 0

/**
 * Milliseconds that a key press takes at the end of 2,000 lines of SQL, and its suggestions out of 3,000 tables.
 * @param {import('playwright-core').Page} page
 * @param {string} folder
 */
export const benchTyping = async (page, folder) => {
  const filePath = join(folder, 'typing.db')
  fillDatabase(filePath)
  await saveConnection(page, 'Typing', filePath)
  await openConnection(page, 'Typing')
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.locator('.cm-content').click()
  const queries = Array.from({ length: 2000 / LINES_PER_QUERY }, (_, index) => writeQuery(index))
  await page.keyboard.insertText(queries.join(''))

  await page.evaluate(watchKeys)
  const typed = 'SELECT a.column_1_7, b.id FROM table_7 a JOIN table_8 b ON b.id = a.id'
  for (const [index, character] of [...typed].entries()) {
    await page.keyboard.type(character)
    await page.waitForFunction((count) => /** @type {any} */ (globalThis).keyTimes.length > count, index)
  }
  /** @type {{ atOnce: number, later: number }[]} */
  const times = await page.evaluate(() => /** @type {any} */ (globalThis).keyTimes)
  return {
    keyPress: findMiddle(times.map(({ atOnce }) => atOnce)),
    suggestions: findMiddle(times.map(({ later }) => later)),
  }
}

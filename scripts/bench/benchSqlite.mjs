/*
 * Times the same query over 100,000 SQLite rows in two ways: through the `workbench` API inside
 * the page, and with better-sqlite3 directly in this process. The exported function first writes
 * the database file, then saves it as a connection, because the page's request names the
 * connection by its id. Both timings go through `findShortest`, so each result is the shortest of
 * seven runs. The gap between the two numbers is what the way to the page adds to the engine's own
 * work.
 */
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { saveConnection } from './connections.mjs'
import { findShortest } from './findShortest.mjs'

/**
 * Both measurements run this one text, since they can be compared only while the query is the
 * same.
 */
const QUERY = 'SELECT * FROM orders'

/** @param {string} path */
const fillDatabase = (path) => {
  // Creates the file when it is not there. The table is created without IF NOT EXISTS, so a folder
  // that already holds a filled bench.db makes this throw.
  const database = new Database(path)
  // The LIMIT is what ends the recursion, which has no WHERE to stop it, and its number has to
  // agree with the row count checked in `benchSqlite`. Row 3, for example, gets 'Customer 3',
  // 'City 3', an amount of about 4.11, the day 2025-12-29 and a note. Only multiples of 3 have a
  // note, since any other remainder counts as true and gives NULL.
  database.exec(`
    CREATE TABLE orders (id INTEGER PRIMARY KEY, customer TEXT, city TEXT, amount REAL, items INTEGER, day TEXT, note TEXT);
    WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 100000)
    INSERT INTO orders
    SELECT i, 'Customer ' || (i % 5000), 'City ' || (i % 300), i * 1.37, i % 50,
      date('2026-01-01', '-' || (i % 900) || ' days'), iif(i % 3, NULL, 'Leave it at the door')
    FROM n`)
  database.close()
}

/**
 * Milliseconds for 100,000 rows from SQLite: as the page gets them, and with the engine alone.
 * @param {import('playwright-core').Page} page
 * @param {string} folder
 */
export const benchSqlite = async (page, folder) => {
  const filePath = join(folder, 'bench.db')
  fillDatabase(filePath)

  const connectionId = await saveConnection(page, 'Bench', filePath)
  // The inner function runs in the browser and cannot see this module's constants, so the id and
  // the query travel as its argument.
  const fromPage = await findShortest(() =>
    page.evaluate(
      async (request) => {
        const { workbench } = /** @type {any} */ (globalThis)
        // The clock is read inside the page, so Playwright's own trip to the browser and back is
        // not counted.
        const began = performance.now()
        const { error, resultSets } = await workbench.query.execute(request)
        // A failed or incomplete query would end early and win as the shortest time, so it stops
        // the benchmark instead. The `?.` lets an empty list of results reach this error too.
        if (resultSets[0]?.rowCount !== 100_000) throw new Error(error ?? 'Rows are missing.')
        return performance.now() - began
      },
      { connectionId, sql: QUERY, pageSize: 0 },
    ),
  )

  // Opened outside the timed function, so that opening the file is not part of the result.
  const database = new Database(filePath, { readonly: true })
  const alone = await findShortest(() => {
    const began = performance.now()
    // Preparing is timed along with reading, and `all` builds an object for every row, so this
    // covers more than stepping through the table.
    database.prepare(QUERY).all()
    return performance.now() - began
  })
  database.close()
  return { fromPage, alone }
}

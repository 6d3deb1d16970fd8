/*
 * Builds in-memory databases with 5,000 or 1,000 orders, nine customers and one view, then checks
 * what countQuickly counts. Tables are counted first, and the largest count then decides whether a
 * view's plan is short enough to run. Left-out views make isComplete false.
 */
import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import { countQuickly } from './quickCounts'
import { readCatalogObjects } from './readCatalog'

const makeDatabase = (rows: number, viewSql: string) =>
  new Database(':memory:').exec(`
    CREATE TABLE orders (id INTEGER PRIMARY KEY, customer INT, day TEXT);
    CREATE TABLE customers (id INTEGER PRIMARY KEY, name TEXT);
    WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT ${rows})
    INSERT INTO orders SELECT i, i % 9 + 1, i % 30 FROM n;
    INSERT INTO customers SELECT id, 'c' || id FROM orders LIMIT 9;
    CREATE VIEW seen AS ${viewSql}`)

// With 5,000 orders, one full loop passes the limit of 5,000,000 visits, while two nested ones
// need 5,000 × 5,000 = 25,000,000 and are left out. The customer lookup by rowid adds no loop. The
// IN case gives 2223 because customers 1 to 4 have 555, 556, 556 and 556 orders.
test.each([
  ['SELECT * FROM orders o LEFT JOIN customers c ON c.id = o.customer', 5000],
  ['SELECT day, COUNT(*) FROM orders GROUP BY day', 30],
  ['SELECT id FROM orders UNION ALL SELECT id FROM customers', 5009],
  ['SELECT id FROM orders UNION SELECT id FROM customers', 5000],
  ['SELECT * FROM orders WHERE customer IN (SELECT id FROM customers WHERE id < 5)', 2223],
  ['SELECT 1', 1],
  ['SELECT * FROM orders a, orders b', undefined],
  ['SELECT * FROM (SELECT a.id FROM orders a, orders b LIMIT 5)', undefined],
  ['SELECT * FROM orders a WHERE (SELECT COUNT(*) FROM orders b WHERE b.id > a.id) > 5', undefined],
  ['WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT i FROM n', undefined],
  ["SELECT * FROM json_each('[1]')", undefined],
])('with 5,000 orders the view "%s" is counted at once: %s', async (sql, rows) => {
  const database = makeDatabase(5000, sql)
  const { counts, isComplete } = await countQuickly(database, await readCatalogObjects(database))
  expect(Object.fromEntries(counts)).toEqual({ orders: 5000, customers: 9, ...(rows && { seen: rows }) })
  expect(isComplete).toBe(rows !== undefined)
})

// Here 1,000 × 1,000 visits stay within the limit. The broken view fails when its plan is
// prepared, so it gets no count but leaves isComplete true.
test('a small table may be joined with itself, and a broken view keeps nothing waiting', async () => {
  const database = makeDatabase(1000, 'SELECT * FROM orders a, orders b')
  database.exec('CREATE TABLE gone (id); CREATE VIEW broken AS SELECT * FROM gone; DROP TABLE gone')
  const { counts, isComplete } = await countQuickly(database, await readCatalogObjects(database))
  expect([counts.get('seen'), counts.has('broken'), isComplete]).toEqual([1_000_000, false, true])
})

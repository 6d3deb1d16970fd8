/*
 * Checks which query texts may be stopped while their rows are still being counted, and what
 * becomes of a result when the stop comes too late. The two tables feed texts to `isPlainQuery`;
 * the last test drives `RowCounting` through a full page, its timer and a read that succeeds.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { COUNTING_MS, ResultPage } from './resultPage'
import { isPlainQuery, RowCounting } from './rowCounting'

test.each<[string, SqlDialect?]>([
  ['SELECT * FROM orders;'],
  ['-- all\nselect o.*, lower(name) FROM orders o JOIN "big one" b ON (b.id = o.id) WHERE o.id IN (1, 2)'],
  ['WITH recent AS (SELECT * FROM orders) SELECT * FROM recent UNION ALL SELECT * FROM orders'],
  ['SELECT TOP 5 [id] FROM orders ORDER BY id', 'tsql'],
])('%s can be stopped', (sql, dialect = 'postgres') => {
  expect(isPlainQuery(sql, dialect)).toBe(true)
})

// A quoted `"count"` before a parenthesis does not pass as the harmless word COUNT. The SQL Server
// texts have no semicolon, so a second top-level SELECT or another command has to be found by its
// words.
test.each<[string, SqlDialect?]>([
  ['SELECT settle(id) FROM orders'],
  ['SELECT "count"(id) FROM orders'],
  ['SELECT * FROM orders; SELECT 1'],
  ['SELECT * INTO copy FROM orders'],
  ['SELECT * FROM orders FOR UPDATE'],
  ['WITH gone AS (DELETE FROM orders RETURNING *) SELECT * FROM gone'],
  ['INSERT INTO orders SELECT * FROM orders RETURNING *'],
  ['CALL settle_all()'],
  [''],
  ['SELECT * FROM orders LOCK IN SHARE MODE', 'mysql'],
  ['SELECT * FROM orders SELECT * FROM customers', 'tsql'],
  ['SELECT * FROM orders EXEC settle_all', 'tsql'],
  ['SELECT * FROM orders TRUNCATE TABLE orders', 'tsql'],
])('%s runs to its end', (sql, dialect = 'postgres') => {
  expect(isPlainQuery(sql, dialect)).toBe(false)
})

test('a stop that comes when the query has just ended leaves its result as it is', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const page = new ResultPage([{ name: 'id', dataType: 'INT', nullable: false }], { pageSize: 5000 })
  const stop = vi.fn(async () => {})
  const counting = new RowCounting('SELECT id FROM orders', 'mysql', stop)
  // Ids 0 to 5000 make 5001 rows, one more than the page holds, since `watch` ignores a page that
  // isn't cut.
  for (let id = 0; id <= 5000; id++) page.add(() => [id])
  const results = await counting.follow(async () => {
    counting.watch(page)
    vi.advanceTimersByTime(COUNTING_MS)
    return [page.finish()]
  })
  // The read returned normally, so `follow` passes on its counted result and not the page's
  // uncounted one.
  expect(stop).toHaveBeenCalledOnce()
  expect(results).toMatchObject([{ totalRowCountEstimate: 5001 }])
  expect(results[0]?.rows).toHaveLength(5000)
})

/*
 * Checks which rows `applyRowPagination` cuts out of a full list, and what it tells of the rest.
 * Page numbers start at 1, and 0 counts as 1.
 */
import { expect, test } from 'vitest'
import { applyRowPagination } from './pagination'

test.each([
  [
    'a page size of 0 wins over the row limit and gives all',
    1200,
    { pageSize: 0, maxRows: 100 },
    0,
    1200,
    false,
  ],
  ['without a size a page holds 500 rows', 1200, {}, 0, 500, true],
  ['the row limit is the size when there is none', 1200, { maxRows: 10 }, 0, 10, true],
  ['the last page may be short', 25, { pageSize: 10, page: 3 }, 20, 5, false],
  ['one row more than the page is told', 11, { pageSize: 10 }, 0, 10, true],
  ['an exactly full page is whole', 10, { pageSize: 10, page: 0 }, 0, 10, false],
  ['a page behind the end is empty', 10, { pageSize: 10, page: 4 }, undefined, 0, false],
])('%s', (_, total, options, firstId, rowCount, truncated) => {
  // The ids equal the indexes, so the first id shows where the page starts: page 3 of size 10
  // starts at 20 and has 5 of 25 rows left.
  const rows = Array.from({ length: total }, (_, id) => ({ id }))
  const page = applyRowPagination(rows, [], options)
  expect(page).toMatchObject({ rowCount, truncated, totalRowCountEstimate: total })
  expect(page.rows).toHaveLength(rowCount)
  expect(page.rows[0]?.id).toBe(firstId)
})

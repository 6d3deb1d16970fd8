/*
 * Checks the row numbers and page count, including that an empty page reads 0–0 and that there is
 * at least one page.
 */
import { expect, test } from 'vitest'
import { pageRange } from './pageRange'

test.each([
  [{ page: 3, limit: 10_000, loaded: 5000, total: 25_000 }, '20001–25000, 3 pages'],
  [{ page: 1, limit: 0, loaded: 70, total: 70 }, '1–70, 1 pages'],
  [{ page: 2, limit: 5000, loaded: 0, total: 5000 }, '0–0, 1 pages'],
  [{ page: 1, limit: 5000, loaded: 0, total: 0 }, '0–0, 1 pages'],
])('%j holds %s', (page, text) => {
  const { first, last, pageCount } = pageRange(page)
  expect(`${first}–${last}, ${pageCount} pages`).toBe(text)
})

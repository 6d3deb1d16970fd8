/*
 * Feeds rows one by one into a `ResultPage` and checks the page, the count of all rows and the
 * refusal of results that are too long. The refusal is tested both for text that was really
 * collected and for a length foretold from the first rows.
 */
import { expect, test } from 'vitest'
import { ResultPage } from './resultPage'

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
  const page = new ResultPage([{ name: 'id', dataType: 'INT', nullable: false }], options)
  for (let id = 0; id < total; id++) page.add(() => [id])
  const resultSet = page.finish()
  expect(resultSet).toMatchObject({ rowCount, truncated, totalRowCountEstimate: total })
  expect(resultSet.rows).toHaveLength(rowCount)
  expect(resultSet.rows[0]?.id).toBe(firstId)
})

test('a page that can not be shown is refused, and its rows are let go', () => {
  const page = new ResultPage([{ name: 'text', dataType: 'TEXT', nullable: true }], { maxRows: 0 })
  // Two such texts reach the limit of 2 ** 29 and the column names push them over it, so the third
  // row is no longer read.
  const text = 'x'.repeat(2 ** 28)
  for (let row = 0; row < 3; row++) page.add(() => [text])
  expect(() => page.finish()).toThrow('too large to show')
})

test('all rows of a table are refused as soon as its first ones tell that they are too long', () => {
  const columns = [{ name: 'text', dataType: 'TEXT', nullable: true }]
  // The forecast comes after 10,000 rows and counts at most 20 characters of each text, plus 8 for
  // the column name: 28 a row. For 20,000,000 rows that makes 560,000,000, above the limit of
  // 536,870,912; for 100,000 rows only 2,800,000.
  const read = (expectedRows: number) => {
    const page = new ResultPage(columns, { pageSize: 0, expectedRows })
    for (let row = 0; row < 20_000 && !page.isEnough; row++)
      page.add(() => [row < 10_000 ? 'x'.repeat(6000) : 'short'])
    return page
  }
  expect(() => read(20_000_000).finish()).toThrow('too large to show')
  // The long texts at the beginning tell nothing of the others.
  expect(read(100_000).finish().rowCount).toBe(20_000)
})

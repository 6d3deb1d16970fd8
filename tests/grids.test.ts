/*
 * Puts large numbered sets of rows into the two kinds of grid and checks scrolling, sorting,
 * filtering, paging and copying. The first test holds the whole result of a query, the second
 * browses a table page by page. Every row carries its number in its name, so the text of one cell
 * tells which part of the data is shown and in which order. Clipboard failures are forced by
 * replacing the page's own functions.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

/**
 * The recursion has no condition of its own; LIMIT is what stops it. numbersTo(3) gives the ids 1
 * to 3 with "Row 1" to "Row 3".
 */
const numbersTo = (last: number) =>
  `WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT ${last}) SELECT i AS id, 'Row ' || i AS name FROM n`

const cell = (page: Page, name: string) => page.getByRole('gridcell', { name, exact: true })

/**
 * Both ways of copying have to fail, the Clipboard API and the older execCommand, or a fallback
 * from one to the other would still succeed.
 */
const refuseClipboard = (page: Page) =>
  page.evaluate(() => {
    navigator.clipboard.writeText = () => Promise.reject(new Error('Refused'))
    document.execCommand = () => false
  })

const isShownWholeOrNot = (text: Locator) =>
  text.evaluate((element) => {
    const letters = document.createRange()
    letters.selectNodeContents(element)
    const [inner, outer] = [letters.getBoundingClientRect(), element.getBoundingClientRect()]
    // Either the letters start inside their box, or they have been pushed below it and are hidden
    // altogether. Text cut off at its left edge meets neither condition.
    return inner.left >= outer.left || inner.top >= outer.bottom
  })

test('every one of 300,000 rows can be reached, found and copied', async () => {
  const page = await openDatabase('')
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.locator('.cm-focused').waitFor()
  await page.keyboard.insertText(numbersTo(300_000))
  await page.keyboard.press('Control+Enter')
  await page.getByRole('button', { name: /5,000.* rows · / }).click()
  await page.getByRole('menuitemradio', { name: 'All rows' }).click()
  await page.getByRole('button', { name: /^300,000 rows · / }).waitFor()

  await cell(page, 'Row 1').click()
  await page.keyboard.press('Control+End')
  // Control+End goes to the last row and ArrowUp one back, so the copied cell is 299999 while
  // 300000 is in view.
  await page.keyboard.press('ArrowUp')
  await cell(page, 'Row 300000').waitFor()
  await page.keyboard.press('Control+c')
  await page.getByText('Copied cell').waitFor()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('Row 299999')
  // Rows that are not in view do not exist.
  expect(await page.getByRole('row').count()).toBeLessThan(40)

  // The filter ignores case and matches parts: "Row 12345" itself and "Row 123450" to "Row 123459"
  // make 11.
  await page.getByRole('searchbox', { name: 'Filter result rows' }).fill('row 12345')
  await page.getByText('11 / 300,000 shown').waitFor()
  await page.getByRole('button', { name: 'name', exact: true }).click()
  // The second click on the header turns the order round, which puts 123459 on top.
  await page.getByRole('button', { name: 'name', exact: true }).click()
  await expect.poll(() => page.getByRole('gridcell').first().textContent()).toBe('123459')

  // The message of the first copy has to be gone, or it would be mistaken for one about the
  // refused copy.
  await page.getByText('Copied cell').waitFor({ state: 'hidden' })
  await refuseClipboard(page)
  await cell(page, 'Row 123459').click()
  await page.keyboard.press('Control+c')
  // There is no event to wait for when a message must not come, so a false one gets some time to
  // show up.
  await page.waitForTimeout(300)
  expect(await page.getByText('Copied cell').isVisible()).toBe(false)
})

test('a table is sorted and paged by the database, and says so when a row could not be copied', async () => {
  const page = await openDatabase(
    `CREATE TABLE Numbers (id INTEGER PRIMARY KEY, name TEXT); INSERT INTO Numbers ${numbersTo(12_000)}`,
  )
  await page.getByRole('button', { name: 'Top 5,000' }).click()
  await page.getByText('Showing 1–5,000 of 12,000 rows').waitFor()
  await page.setViewportSize({ width: 1024, height: 680 })
  expect(await isShownWholeOrNot(page.getByText('Double-click cell to edit'))).toBe(true)
  await page.getByRole('columnheader').first().getByRole('button').click()
  await cell(page, 'Row 12000').waitFor()
  await page.getByRole('button', { name: 'Next' }).click()
  // In descending order the first page holds 12000 to 7001, so the second starts at 7000. That can
  // only come from sorting the whole table and not just the loaded page.
  await cell(page, 'Row 7000').waitFor()
  await page.getByText('Page 2 of 3').waitFor()
  const copyRow = page.getByRole('button', { name: 'Copy Row' })
  await page.setViewportSize({ width: 790, height: 680 })
  expect(await copyRow.evaluate(({ parentElement: bar }) => bar && bar.scrollWidth - bar.clientWidth)).toBe(0)

  await page.getByRole('searchbox', { name: 'Filter in results' }).fill('row 69')
  // The filter works on the page at hand, 7000 to 2001, where 6999 is the first match.
  await expect.poll(() => page.getByRole('gridcell').first().textContent()).toBe('6999')
  await page.getByRole('gridcell').first().click()
  await page.keyboard.press('ArrowDown')
  await refuseClipboard(page)
  await copyRow.click()
  await page.getByText('Failed to copy row JSON').waitFor()
})

/*
 * Drives the chart studio in a page, the way a user would reach it from a query result or from a
 * table in the explorer. The steps of each test build on one another: a chart has to be drawn
 * before it can be saved, and closed before opening it again proves anything. Waits for visible
 * text separate the steps, because the checks that follow them often read the page a single time.
 * The tests share the window helper and get their page from it.
 */
import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openWindow, openDatabase } = shareWindow()

test('the result of a query becomes a chart in one click, is saved with one key and opens again', async () => {
  const page = await openWindow()
  await page.getByRole('button', { name: 'Open ZozorUD' }).first().click()
  await page.getByRole('button', { name: 'New SQL', exact: true }).click()
  await page
    .getByRole('region', { name: 'SQL Editor' })
    .getByRole('textbox')
    .fill('SELECT Status, SUM(Subtotal) AS revenue FROM Orders GROUP BY Status')
  await page.keyboard.press('Control+Enter')
  await page.getByRole('button', { name: 'Visualize' }).click()

  const studio = page.getByRole('region', { name: 'Vuzuveru' })
  const chart = studio.getByRole('img')
  // The wait is needed because the label below is read once, without a retry. Until the text is
  // there, the chart could still be empty or half drawn.
  await studio.getByText('SUM(revenue) by Status').waitFor()
  expect(await chart.getAttribute('aria-label')).toMatch(/^Column chart of SUM\(revenue\): 4 categories/)
  await studio.getByRole('radio', { name: 'Donut' }).click()
  await studio.getByRole('textbox', { name: 'Insight name' }).fill('Revenue by status')
  await page.keyboard.press('Control+s')
  await page.getByText('Saved insight "Revenue by status"').waitFor()
  expect(await studio.getByRole('button', { name: 'Save', exact: true }).count()).toBe(1)

  // Closing the tab and reloading discard what the page holds in memory, so the donut found
  // further down has to come from the saved insight.
  await page.getByRole('tab', { name: 'Revenue by status' }).press('Delete')
  await studio.waitFor({ state: 'hidden' })
  await page.reload()
  await page.getByRole('button', { name: 'Open ZozorUD' }).click()
  await page.getByRole('button', { name: 'Revenue by status' }).first().dblclick()
  await studio.getByText('SUM(revenue) by Status').waitFor()
  expect(await studio.getByRole('radio', { name: 'Donut' }).isChecked()).toBe(true)
  expect(await chart.getAttribute('aria-label')).toMatch(/^Donut chart of SUM\(revenue\): 4 categories/)
})

test('a name that changes while the user is about to type his own is typed over', async () => {
  const page = await openDatabase("CREATE TABLE Sales AS SELECT 'East' AS Area, 10 AS Amount, 2 AS Units")
  const explorer = page.getByRole('navigation', { name: 'Explorer' })
  await explorer.getByText('Sales', { exact: true }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Create Insight…' }).click()
  const name = page.getByRole('textbox', { name: 'Insight name' })
  // Polls, because the suggested name follows the chosen fields with a delay. A single read could
  // still see the previous name.
  const nameIs = (text: string) => expect.poll(() => name.inputValue()).toBe(text)
  await nameIs('Amount by Area')
  // The selection has to survive the change of the suggestion from "Amount by Area" to "Amount,
  // Units by Area". If it were lost, "Mine" would be added to the suggestion instead of replacing
  // it.
  await name.press('Control+a')
  // Without the focus, as rows that arrive.
  const fields = page.getByRole('complementary', { name: 'Data Fields' })
  await fields.getByText('Units', { exact: true }).dispatchEvent('click')
  await nameIs('Amount, Units by Area')
  await page.keyboard.type('Mine')
  await nameIs('Mine')
})

test('a table of some size is read whole, unless the user wants fewer rows', async () => {
  // The recursion starts at 1 and adds a row as long as i is below 10090, so the last value is
  // 10090 and the table has exactly 10,090 rows.
  const page = await openDatabase(`CREATE TABLE Tills AS WITH RECURSIVE n(i) AS
    (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 10090) SELECT 'Ulm' AS Town, 1.5 AS Amount FROM n`)
  const explorer = page.getByRole('navigation', { name: 'Explorer' })
  await explorer.getByText('Tills', { exact: true }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Create Insight…' }).click()
  // Matches the button by the end of its name, so one locator finds it both as "All 10,090 rows"
  // and as "First 5,000 rows".
  const rows = page.getByRole('region', { name: 'Vuzuveru' }).getByRole('button', { name: / rows$/ })
  const choose = async (limit: string) => {
    await rows.click()
    await page.getByRole('menuitemradio', { name: limit }).click()
  }
  await page.getByRole('button', { name: 'All 10,090 rows' }).waitFor()
  await choose('5,000 rows')
  // Seeing the lower limit take effect gives the last wait its meaning: the label for all rows has
  // been gone in between and must come back.
  await page.getByRole('button', { name: 'First 5,000 rows' }).waitFor()
  await page.getByRole('button', { name: 'Refresh', exact: true }).click()
  await choose('All rows')
  await page.getByRole('button', { name: 'All 10,090 rows' }).waitFor()
})

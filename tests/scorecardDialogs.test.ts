/*
 * Drives the scorecard's SQL helper and metric dialog through Playwright, mostly over a small
 * SQLite table whose sums can be worked out by hand. Each test calls openScorecard, which opens a
 * database, adds a scorecard tab and returns helpers that find controls by role and accessible
 * name. The helpers are lazy locators, so they still work after a dialog closes and opens again.
 * Data flows from the seeded rows through the generated SQL to the text of a metric's article,
 * which is where the tests read it. One test needs a MariaDB server, for a view that is slow
 * rather than endless.
 */
import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { openMysqlEngine } from '@/providers/testing/openEngine'
import { shareWindow } from './support/window'

const { openConnection, openDatabase } = shareWindow()

/** 1,000 in each of three years. */
const SALES = `
  CREATE TABLE Sales (Sold DATE, Area TEXT, Amount INTEGER, Refund INTEGER);
  INSERT INTO Sales (Sold, Area, Amount) VALUES
    ('2022-03-01', 'East', 1000), ('2023-03-01', 'East', 1000), ('2024-02-01', 'East', 400), ('2024-03-01', 'West', 600)`

/**
 * The default argument is evaluated on each call, so every test that passes nothing gets its own
 * opening of the Sales data. A test with other tables or another server passes the promise of its
 * own page.
 */
const openScorecard = async (opening = openDatabase(SALES)) => {
  const page = await opening
  await page.getByRole('button', { name: 'New tab options' }).click()
  await page.getByRole('menuitem', { name: /Scorecard/ }).click()
  const dialog = page.getByRole('dialog')
  return {
    page,
    dialog,
    // A dialog and the page behind it may both have a button of this name. Playwright refuses to
    // click when several match, hence first().
    press: (name: string) => page.getByRole('button', { name, exact: true }).first().click(),
    metric: (name: string) => page.getByRole('article', { name, exact: true }),
    // The combobox is sought inside the dialog, but its options on the whole page, so it doesn't
    // matter where the open list is attached.
    choose: async (label: string, name: string, within: Locator = dialog) => {
      await within.getByRole('combobox', { name: label, exact: true }).click()
      await page.getByRole('option', { name, exact: true }).click()
    },
  }
}

test('the builder writes a scorecard, and opens again as it was left', async () => {
  const { page, dialog, press, metric } = await openScorecard()
  await press('SQL Helper')
  await dialog.getByRole('radio', { name: 'MTD vs Prior Month' }).check()
  await dialog.getByRole('spinbutton', { name: 'Target' }).first().fill('1,200')
  const target = dialog.getByRole('spinbutton', { name: 'Target' }).last()
  await target.fill('7')
  await target.blur()
  // Selecting the 7 and typing over it sends real keys, as a user would. Since 12,50 is no valid
  // grouping of thousands, leaving the field has to bring back the 7, whereas 1,200 above is
  // accepted as 1200.
  await target.selectText()
  await page.keyboard.type('12,50')
  await target.blur()
  // And not 12, as it begins.
  expect(await target.inputValue()).toBe('7')
  await target.press('Enter')
  await press('Use in Scorecard')
  await page.getByText('Applied "Sales Scorecard KPIs" to Scorecard').waitFor()
  // The latest month in the data is March 2024 with 600, against the target of 1,200. That is half
  // of it, hence the status checked next. Polling is needed because the figure comes from a query.
  await expect.poll(() => metric('Total Amount MTD').textContent()).toMatch(/600.*1,200/)
  expect(await metric('Total Amount MTD').textContent()).toContain('Off Tr')

  await press('SQL Helper')
  expect(await dialog.getByRole('radio', { name: 'MTD vs Prior Month' }).isChecked()).toBe(true)
  await dialog.getByRole('textbox', { name: 'Query Name' }).fill('Monthly')
  await press('Save to Saved Queries')
  await page.getByText('Saved query "Monthly"').waitFor()
  await press('SQL Helper')
  await press('Open in SQL Editor ↗')
  await page.getByRole('region', { name: 'SQL Editor' }).getByText('WITH anchor AS').first().waitFor()
})

// Placed_on comes first but holds 27.12.2026, so the builder has to pass it over for Paid_on,
// whose empty cell does no harm. Choosing Placed_on by hand gives an explanation instead of SQL.
// Note_date is accepted in spite of its dash, and the SQL appears.
test('the builder proposes no dates that SQL would take for none, and refuses them', async () => {
  const { dialog, press, choose } = await openScorecard(
    openDatabase(`
      CREATE TABLE Orders (Placed_on TEXT, Paid_on TEXT, Note_date TEXT, Amount REAL);
      INSERT INTO Orders VALUES ('2026-12-01', '', '-', 5), ('27.12.2026', '2026-12-27', '2026-12-27', 9)`),
  )
  await press('SQL Helper')
  await dialog.getByRole('combobox', { name: 'Date Column' }).getByText('Paid_on (TEXT)').waitFor()
  await choose('Date Column', 'Placed_on (TEXT)')
  await dialog.getByText("they aren't written like 2026-12-27").waitFor()
  await choose('Date Column', 'Note_date (TEXT)')
  await dialog.getByText('CROSS JOIN bounds').first().waitFor()
})

test('an endless view keeps no scorecard waiting, however often the builder was opened', async () => {
  // SALES ends without a semicolon, so one is added before the next statement. The recursion in
  // Visits has no end condition, so max(i) never returns and any read of Seen_on would run
  // forever.
  const { page, dialog, press } = await openScorecard(
    openDatabase(`${SALES};
      CREATE VIEW Visits AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT max(i) AS Seen_on FROM n`),
  )
  for (let times = 0; times < 3; times++) {
    await press('SQL Helper')
    await dialog.getByText('CROSS JOIN bounds').first().waitFor()
    // Leaves time for work begun by the opening to get under way before Escape closes the dialog.
    // After three such rounds the scorecard's own query must still get its turn.
    await page.waitForTimeout(300)
    await page.keyboard.press('Escape')
    await dialog.waitFor({ state: 'hidden' })
  }
  await press('SQL Helper')
  await press('Use in Scorecard')
  await page.getByText('Applied "Sales Scorecard KPIs" to Scorecard').waitFor()
})

describeWithMariadb('MariaDB', (server) => {
  test('the look at a slow view ends, and the next ones follow', async () => {
    const engine = await openMysqlEngine(server)
    // Creating the view is quick, but reading seen_on takes 120 seconds for its single row. The
    // dates of the orders view have to be examined all the same.
    await engine.run(`CREATE VIEW arrivals AS SELECT CONCAT(SLEEP(120)) AS seen_on, 5 AS amount`)
    await engine.run(`CREATE VIEW orders AS SELECT '27.12.2026' AS placed_on, 5 AS amount`)
    await engine.close()
    const { dialog, press, choose } = await openScorecard(
      openConnection({ type: 'mysql', database: 'shop', ...server }),
    )
    await press('SQL Helper')
    await choose('Fact Table / View', 'shop.orders')
    // The label carries the column type: the literal 27.12.2026 has ten characters, which makes it
    // varchar(10).
    await choose('Date Column', 'placed_on (varchar(10))')
    await dialog.getByText("they aren't written like 2026-12-27").waitFor()
  })
})

test('a statement that fails is not reported as applied', async () => {
  const { page, dialog, press, choose } = await openScorecard()
  await press('SQL Helper')
  await choose('Dialect:', 'Oracle')
  await dialog.getByText('Previewing Oracle syntax (active connection is SQLite).').waitFor()
  await press('Use in Scorecard')
  // Oracle syntax is sent to SQLite, and which part it rejects first decides the message. Waiting
  // for the error matters, as count() below doesn't wait and would find nothing if it ran too
  // early.
  await page.getByText(/no such (column|function)|wrong number of arguments/).waitFor()
  expect(await page.getByText(/^Applied/).count()).toBe(0)
})

// The expected figures follow from the period: 3,000 over all rows, 1,000 for 2024 and 600 for
// March 2024. The proposed target of 1,050 is 5% above the 1,000 of the year.
test('a metric is previewed over its period, saved, edited and deleted', async () => {
  const { page, dialog, press, metric, choose } = await openScorecard()
  await press('Select Data Source')
  await page.keyboard.type('sal')
  await page.keyboard.press('Enter')
  await metric('East').waitFor()
  await page.getByRole('radio', { name: 'Multi-Metric' }).check()
  await page.getByRole('button', { name: 'Amount', exact: true }).dblclick()
  await dialog.waitFor()

  const preview = () => dialog.getByRole('region', { name: 'Live Bullet Preview' }).textContent()
  expect(await preview()).toContain('3,000 vs No target')
  await choose('Period Window', 'Year-to-Date (YTD)')
  await dialog.getByRole('radio', { name: 'Fixed Number' }).check()
  expect(await preview()).toContain('1,000 vs 1,050')
  await dialog.getByRole('spinbutton', { name: 'Target Value' }).fill('')
  await page.keyboard.press('Enter')
  expect(await dialog.getByRole('alert').textContent()).toBe('Enter a numeric target value.')
  // Typed without a click, so the rejected field must still have the focus after the alert.
  await page.keyboard.type('900')
  await dialog.getByRole('radio', { name: 'Table / View' }).check()
  await choose('Period Window', 'Month-to-Date (MTD)')

  await press('New Perspective')
  await page.keyboard.type('Growth')
  // Enter here only adds the perspective. The dialog has to stay open, since the preview is read
  // and Save Metric pressed afterwards.
  await page.keyboard.press('Enter')
  await expect.poll(preview).toContain('Growth')
  await press('Save Metric')
  await expect.poll(() => metric('Total Amount MTD').textContent()).toMatch(/600.*900/)

  await metric('Total Amount MTD').getByRole('button', { name: 'Total Amount MTD', exact: true }).click()
  await press('Edit Metric')
  await dialog.getByRole('textbox', { name: 'Metric Name' }).fill('Takings')
  await page.keyboard.press('Enter')
  await expect.poll(() => metric('Takings').textContent()).toMatch(/600.*900/)
  await press('Edit Metric')
  await press('Delete')
  await metric('Takings').waitFor({ state: 'detached' })
})

/*
 * Exercises the inspector of a single table: changing its structure, following a reference,
 * starting a query and copying its definition. The tests open the SHOP database and go through the
 * overview to the article of one table, which then serves as the scope for further lookups. Two
 * tests change the table from outside while the form is open, to see how the inspector copes with
 * knowledge that is out of date.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

/**
 * A table name with a space and a column named after a keyword make quoting necessary. The
 * reference to Orders gives the inspector a link to follow. Both detail rows leave it NULL, so
 * they need no matching order.
 */
const SHOP = `
  CREATE TABLE Orders (id INTEGER PRIMARY KEY, placed TEXT);
  CREATE TABLE "Order Details" (line INTEGER PRIMARY KEY, "order" INTEGER REFERENCES Orders(id));
  INSERT INTO "Order Details" VALUES (1, NULL), (2, NULL);
`

/**
 * Returns a locator, not a fixed element: it looks the article up again at each use and so remains
 * usable after the table is redrawn.
 */
const inspect = async (page: Page, table: string) => {
  const overview = page.getByRole('article', { name: 'Database overview' })
  await overview.getByRole('button', { name: table, exact: true }).first().click()
  return page.getByRole('article', { name: table })
}

test('a table gets a column and an index, loses the index, and leads to the tables it refers to', async () => {
  const page = await openDatabase(SHOP)
  const inspector = await inspect(page, 'Order Details')
  const cell = (name: string) => inspector.getByRole('cell', { name, exact: true })

  await inspector.getByRole('button', { name: 'Add Column' }).click()
  const apply = inspector.getByRole('button', { name: 'Apply ALTER TABLE' })
  // Nothing is clicked before typing, so this also relies on the form putting the focus into its
  // name field. SQLite ignores case in column names, which is why "LINE" collides with the
  // existing "line".
  await page.keyboard.type('LINE')
  await inspector.getByText('Column "LINE" already exists on Order Details.').waitFor()
  expect(await apply.isDisabled()).toBe(true)
  await inspector.getByRole('textbox', { name: 'Column Name' }).fill('amount')
  await apply.click()
  await cell('amount').waitFor()

  await inspector.getByRole('tab', { name: 'Indexes & Keys (1)' }).click()
  await inspector.getByRole('button', { name: 'Index order' }).click()
  const panel = inspector.getByRole('region', { name: 'Create Index on Order Details' })
  await panel.getByRole('button', { name: 'Create Index', exact: true }).click()
  // The proposed name joins idx, the table and the column in lower case, with an underscore for
  // the space: "Order Details" and "order" give idx_order_details_order.
  await cell('idx_order_details_order').waitFor()
  expect(await inspector.getByRole('button', { name: 'Index order' }).count()).toBe(0)
  // The button that led to the form is gone by now. When a focused element is removed, the focus
  // falls back to the body, and a keyboard user would lose his place. Polling allows the focus to
  // be moved after the redraw.
  await expect.poll(() => page.evaluate(() => document.activeElement?.tagName)).not.toBe('BODY')

  const drop = inspector.getByRole('button', { name: 'Drop idx_order_details_order' })
  await drop.click()
  // Escape may close the question but not drop the index. The second click on the same button
  // succeeds only if the index is still listed.
  await page.keyboard.press('Escape')
  await inspector.getByText('Drop secondary index').waitFor({ state: 'hidden' })
  await drop.click()
  await inspector.getByRole('button', { name: 'Confirm Drop Index' }).click()
  await inspector.getByText('No indexes reported for this table.').waitFor()

  await inspector.getByRole('button', { name: /Orders\(id\)/ }).press('Enter')
  await page.getByRole('article', { name: 'Orders', exact: true }).waitFor()
})

/** Adds a column to a table that somebody else has changed while the form was open. */
const addAmountAfter = async (change: string) => {
  const page = await openDatabase(SHOP)
  const inspector = await inspect(page, 'Orders')
  await inspector.getByRole('button', { name: 'Add Column' }).click()
  await page.keyboard.type('amount')
  // The statement goes directly to the program, past the form, which was opened beforehand.
  // Running it earlier would let the form start with the changed table, and there would be nothing
  // outdated to test.
  await page.evaluate(async (sql) => {
    const [shop] = await window.workbench.connections.list()
    await window.workbench.query.execute({ connectionId: shop?.id ?? '', sql })
  }, change)
  await inspector.getByRole('button', { name: 'Apply ALTER TABLE' }).click()
  return { page, inspector }
}

test('a refused change shows the table as it is by now', async () => {
  const { inspector } = await addAmountAfter('ALTER TABLE Orders ADD amount')
  // The first message is SQLite's refusal. The second is the form's own check, which let "amount"
  // pass before and can only object once the columns have been read again.
  await inspector.getByText('duplicate column name: amount').waitFor()
  await inspector.getByText('Column "amount" already exists on Orders.').waitFor()
})

test('a change of a table that is gone by now says so', async () => {
  const { page, inspector } = await addAmountAfter('ALTER TABLE Orders RENAME TO Purchases')
  await inspector.waitFor({ state: 'hidden' })
  // Looked for in the page and not in the inspector, because the article of the vanished table has
  // just been hidden.
  await page.getByText('no such table: Orders').waitFor()
})

test('a query begun from a table finds it under an odd name, and can be opened again from the overview', async () => {
  const page = await openDatabase(SHOP)
  const inspector = await inspect(page, 'Order Details')
  await inspector.getByRole('button', { name: 'New SQL' }).click()
  await page.getByRole('button', { name: /^Run/ }).click()
  // The two rows are those that SHOP inserts, so the count shows that the generated statement
  // reached the table with the space in its name.
  await page
    .getByText(/^2 rows/)
    .first()
    .waitFor()
  await page.getByRole('tab', { name: 'Overview' }).click()
  await page.getByRole('button', { name: 'SELECT * FROM "Order Details" LIMIT 500;' }).click()
  await page.getByRole('tab', { name: 'Recent_Query' }).waitFor()
})

test('a copy that the system refuses is not called a success', async () => {
  const page = await openDatabase(SHOP)
  const inspector = await inspect(page, 'Orders')
  // Both ways of copying are made to fail, the clipboard interface and the older command. With
  // just one of them replaced, the other could still succeed as a fallback.
  await page.evaluate(() => {
    navigator.clipboard.writeText = () => Promise.reject(new Error('refused'))
    document.execCommand = () => false
  })
  await inspector.getByRole('button', { name: 'Copy DDL' }).click()
  await page.getByText('Failed to copy DDL').waitFor()
  expect(await inspector.getByText('Copied').count()).toBe(0)
})

import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { composeWord } from './support/inputMethod'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

const openShop = () =>
  openDatabase(`
    CREATE TABLE Customers (id INTEGER PRIMARY KEY, Name TEXT);
    CREATE TABLE Orders (id INTEGER PRIMARY KEY, Buyer INTEGER REFERENCES Customers (id), "Price-Tax" REAL);
    CREATE TABLE "Odd ""Notes""" (Author TEXT, Note TEXT);
    INSERT INTO Customers VALUES (1, 'Ann'), (2, 'Bob'), (3, 'Cy');
    INSERT INTO Orders VALUES (1, 1, 10), (2, 2, 20), (3, 1, 35)`)

const partsOf = (page: Page) => {
  const canvas = page.getByRole('region', { name: 'Diagram canvas' })
  const results = page.getByRole('region', { name: 'Query Results' })
  return {
    canvas,
    results,
    card: (name: string) => canvas.getByRole('group', { name: `Table ${name}` }),
    field: (number: number) => page.getByRole('group', { name: `Field ${number}`, exact: true }),
    sql: () => page.getByRole('region', { name: 'Live SQL Preview' }).locator('pre').innerText(),
    cells: () => results.getByRole('gridcell').allInnerTexts(),
  }
}

const addTable = async (page: Page, search: string) => {
  await page.getByRole('button', { name: 'Add Table' }).click()
  await page.getByRole('combobox', { name: 'Search tables' }).fill(search)
  await page.keyboard.press('Enter')
}

const openBuilder = async (opening = openShop()) => {
  const page = await opening
  await page.getByRole('button', { name: 'New tab options' }).click()
  await page.getByRole('menuitem', { name: 'Visual Brackwell' }).click()
  await page.getByText('Visual Query Canvas').waitFor()
  return page
}

const bringSql = async (sql: string) => {
  const page = await openShop()
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.locator('.cm-focused').waitFor()
  await page.keyboard.press('Control+a')
  await page.keyboard.insertText(sql)
  await page.getByRole('button', { name: 'Wizard', exact: true }).click()
  return page
}

test('Enter and Escape belong to the input method until its word is done', async () => {
  const page = await openBuilder()
  const { canvas, card } = partsOf(page)
  await page.getByRole('button', { name: 'Add Table' }).click()
  const search = page.getByRole('combobox', { name: 'Search tables' })
  await composeWord(page, 'ord', 'Enter', 'Escape')
  expect(await search.inputValue()).toBe('ord')
  expect(await canvas.getByRole('group', { name: /^Table / }).count()).toBe(0)
  await page.keyboard.insertText('orders')
  await page.keyboard.press('Enter')
  await card('Orders').waitFor()
})

test('a query is drawn, run and saved, and comes back as it was', async () => {
  const page = await openBuilder()
  const { canvas, card, field, sql, cells } = partsOf(page)
  await page
    .getByTitle(/Drag icon onto Brackwell/)
    .filter({ hasText: 'Customers' })
    .dragTo(canvas)
  await card('Customers').waitFor()
  await addTable(page, 'orders')
  await page.getByText('Auto-joined Customers.id → Orders.Buyer').waitFor()

  await card('Customers').getByRole('checkbox', { name: 'id' }).uncheck()
  await card('Orders').getByRole('checkbox', { name: 'id' }).uncheck()
  await card('Orders').getByRole('checkbox', { name: 'Buyer' }).uncheck()
  await field(1).getByRole('textbox', { name: 'Criteria' }).fill("<> 'Bob'")
  await field(2).getByRole('combobox', { name: 'Aggregate' }).click()
  await page.getByRole('option', { name: 'SUM' }).click()
  await page.keyboard.press('Control+Enter')
  await expect.poll(cells).toEqual(['Ann', '45.00'])
  await canvas.getByRole('button', { name: 'INNER' }).click()
  // On a table in the sidebar too, the key runs the query.
  await page.locator('nav [data-roving]', { hasText: 'Orders' }).press('Control+Enter')
  await expect.poll(cells).toEqual(['Ann', '45.00', 'Cy', 'NULL'])
  const written = await sql()

  await page.keyboard.press('Control+s')
  await page.getByRole('textbox', { name: 'Name of the query' }).fill('Spending')
  await page.keyboard.press('Enter')
  await page.getByText('Saved visual query "Spending"').waitFor()
  await page.reload()
  await page
    .getByRole('navigation', { name: 'Workspace' })
    .getByRole('button', { name: 'Shop', exact: true })
    .click()
  await page.getByText('Spending', { exact: true }).first().dblclick()
  await canvas.getByRole('button', { name: 'LEFT' }).waitFor()
  expect(await sql()).toBe(written)
})

test('a query that runs with a day that nobody can read says so', async () => {
  const page = await openBuilder()
  await addTable(page, 'customers')
  await partsOf(page).field(2).getByRole('textbox', { name: 'Criteria' }).fill('>= 31/12/2024')
  await page.keyboard.press('Control+Enter')
  await page.getByText('Write a day like 12/31/2024, not "31/12/2024".').waitFor()
})

test('criteria are shown and read as the window writes numbers, and as their column holds them', async () => {
  const window = await openShop()
  const devtools = await window.context().newCDPSession(window)
  onTestFinished(() => devtools.detach())
  await devtools.send('Emulation.setLocaleOverride', { locale: 'de-DE' })
  const page = await bringSql(
    'select name, o.id from customers c join orders o on buyer = c.id where o.id <= 1.125',
  )
  const { field, sql } = partsOf(page)
  const criteriaOf = (number: number) => field(number).getByRole('textbox', { name: 'Criteria' })
  expect(await criteriaOf(2).inputValue()).toBe('<= 1,125')
  await criteriaOf(2).press('End')
  await criteriaOf(2).pressSequentially('5 or 1.000')
  await criteriaOf(1).fill('007')
  await expect.poll(sql).toMatch(/WHERE .+ = '007'\n.+ <= 1\.1255 or .+ = 1000\)/)
})

test('in SQLite, a sum is found in a view, and a version as it is written', async () => {
  const page = await openBuilder(
    openDatabase("CREATE VIEW totals AS SELECT 10 + 15 AS total, CAST('1.10' AS TEXT) AS version"),
  )
  await addTable(page, 'totals')
  const { field, cells } = partsOf(page)
  await field(1).getByRole('textbox', { name: 'Criteria' }).fill('25')
  await field(2).getByRole('textbox', { name: 'Criteria' }).fill('1.10')
  await page.keyboard.press('Control+Enter')
  await expect.poll(cells).toEqual(['25', '1.10'])
})

test('Ctrl+Z brings a removed table back, and leaves the fields alone that nobody is in', async () => {
  const page = await openBuilder()
  const { card, field } = partsOf(page)
  await addTable(page, 'customers')
  const criteria = field(1).getByRole('textbox', { name: 'Criteria' })
  await criteria.click()
  await page.keyboard.type('> 16000')
  await card('Customers').getByRole('checkbox', { name: 'Name' }).press('Space')
  await page.keyboard.press('Control+z')
  expect(await criteria.inputValue()).toBe('> 16000')

  await card('Customers').getByRole('button', { name: 'Remove Customers' }).press('Enter')
  await card('Customers').waitFor({ state: 'detached' })
  await page.keyboard.press('Control+z')
  await card('Customers').waitFor()
  expect(await criteria.inputValue()).toBe('> 16000')
})

test('a double-click on Visualize makes one insight', async () => {
  const page = await openBuilder()
  await addTable(page, 'customers')
  await page.getByRole('button', { name: 'Visualize' }).dblclick()
  await page.getByRole('button', { name: '3 rows' }).waitFor()
  const tabs = page.getByRole('tablist', { name: 'Open tabs' }).getByRole('tab')
  expect(await tabs.count()).toBe(3)
})

test('columns are joined by a drag, by their handles and by keys, whatever their table is called', async () => {
  const page = await openBuilder()
  const { canvas, card, sql } = partsOf(page)
  await addTable(page, 'customers')
  await addTable(page, 'notes')
  const name = card('Customers').locator('[draggable]', { hasText: 'Name' })
  const author = card('Odd "Notes"').locator('[draggable]', { hasText: 'Author' })
  const expectJoin = async (condition: string) => {
    await expect.poll(sql).toContain(`ON ${condition}`)
    await canvas.getByRole('button', { name: 'Remove join' }).click()
    await expect.poll(sql).toContain('CROSS JOIN')
    await page.getByText('Odd "Notes" isn\'t joined').waitFor()
  }

  await author.dragTo(name)
  await expectJoin('"on"."Author" = "c"."Name"')
  await name.locator('.source').dragTo(author.locator('.target'), { steps: 4 })
  await expectJoin('"c"."Name" = "on"."Author"')
  await name.getByRole('checkbox').press('j')
  await author.getByRole('checkbox').press('j')
  await expectJoin('"c"."Name" = "on"."Author"')
})

test('SQL becomes a picture, and an edit there keeps what the grid has no row for', async () => {
  const page = await bringSql(`select name, o."price-tax" from customers c join orders o on buyer = c.id
    where name = 'Bob' or o.id > 1 and name = 'Ann' order by 2`)
  const { card, field, cells } = partsOf(page)
  await page.getByText('Preserved SQL Filters:').waitFor()
  expect(await card('Orders').getByRole('checkbox', { name: 'Price-Tax' }).isChecked()).toBe(true)
  await field(1).getByRole('textbox', { name: 'Output name' }).fill('Who')
  await page.getByRole('button', { name: 'Run Query' }).click()
  await expect.poll(cells).toEqual(['Bob', '20.00', 'Ann', '35.00'])
  await page.getByRole('button', { name: 'Open in SQL Editor' }).click()
  await page.locator('.cm-content', { hasText: 'name AS "Who"' }).waitFor()
})

test('SQL that no graph can hold is kept, and still runs', async () => {
  const text = 'WITH big AS (SELECT * FROM Orders WHERE id > 2) SELECT Buyer FROM big'
  const page = await bringSql(text)
  const { sql, cells } = partsOf(page)
  await page.getByText('Common Table Expressions (WITH / CTEs) pause visual sync.').waitFor()
  expect(await page.getByRole('button', { name: 'Add Field' }).isDisabled()).toBe(true)
  expect(await page.getByRole('button', { name: 'Group By (Σ)' }).isDisabled()).toBe(true)
  await page.keyboard.press('Control+Enter')
  await expect.poll(cells).toEqual(['1'])
  expect(await sql()).toBe(text)
})

test('the keyboard reaches every field of a grid that is far wider than the window', async () => {
  const names = Array.from({ length: 30 }, (_, index) => `Name AS n${index + 1}`)
  const page = await bringSql(`SELECT ${names} FROM Customers`)
  const { field, sql } = partsOf(page)
  await field(1).getByRole('textbox', { name: 'Output name' }).focus()
  await field(30).getByRole('textbox').first().waitFor({ state: 'detached' })
  for (let number = 2; number <= 30; number++) {
    const name = field(number).getByRole('textbox', { name: 'Output name' })
    await name.waitFor()
    for (let control = 0; control < 7; control++) await page.keyboard.press('Tab')
  }
  await page.keyboard.type('last')
  await expect.poll(sql).toMatch(/"n29",\s+\S+ AS "last"/)

  await page.getByRole('button', { name: 'Add Field' }).click()
  await page.keyboard.type('1+1')
  await expect.poll(sql).toContain('1+1')
})

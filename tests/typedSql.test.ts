import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

const THINGS = 'Tax Order Ware Group Line Lead Good Begin Total Note Date Where From Null True'.split(' ')
const PARTS =
  'Amount Revenue Items Houses Values Rates Stock Entries Notes Levels Plans Steps Marks Zones Links'.split(
    ' ',
  )

/** Names that begin like almost any word, or hold its letters. */
const manyTables = Array.from({ length: 300 }, (_, at) => {
  const thing = THINGS[at % THINGS.length]
  const part = PARTS[Math.floor(at / THINGS.length) % PARTS.length]
  const name = `${thing}${part}${at < THINGS.length * PARTS.length ? '' : at}`
  return `CREATE TABLE ${name} (${name}Id INTEGER PRIMARY KEY, Subtotal${part} REAL, Avg${thing}Value REAL, ShippedDate);`
}).join('')

const TEXTS = [
  ['insert into t values (1,', "'it''s', (2))", '-- not (', "select ':-(' as x", 'from "a b"', ';'],
  ["/* it's (here */ select (1)", `select "a's (", ')'`, '/* (', "it's */ select ('b')"],
  ['SELECT *', 'FROM TaxAmount t', 'WHERE ShippedDate is null', 'and 1 = true', 'or t.ShippedDate = 1'],
  ['DROP TABLE t', 'GO', 'TRUNCATE TABLE ta'],
  ['BEGIN', 'COMMIT', 'END', 'GO'],
  [
    'select region, total',
    'from (select 1 as region, 2 as total) x',
    'group by region',
    'order by total',
    'limit 5',
  ],
  [
    'select a.ShippedDate no',
    'from OrderItems a',
    'join WareStock wa',
    'on a.OrderItemsId = wa.WareStockId',
    'where no',
  ],
  ['with le as (select 1 as li)', 'select li', 'from le', 'cross join LineItems li', 'union', 'select 2 so'],
  ['create table gro (', 'id int,', 'name text,', 'ord', ')', 'select *', 'from t'],
  ['alter table TaxRates add no', 'create index tot', 'on TaxRates (ShippedDate)', 'rename to wh'],
]

test('what is typed arrives as typed, with Enter at the end of each line', async () => {
  const page = await openDatabase(manyTables)
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  const editor = page.locator('.cm-content')
  for (const lines of TEXTS) {
    await editor.click()
    await page.keyboard.press('Control+a')
    await page.keyboard.press('Delete')
    for (const line of lines) {
      await page.keyboard.type(line)
      // As long as the suggestions take.
      await page.waitForTimeout(200)
      await page.keyboard.press('Enter')
    }
    expect(await page.locator('.cm-line').allInnerTexts()).toEqual([...lines, '\n'])
  }
  await page.keyboard.type('select * from ta')
  await page.getByRole('option', { name: /^TaxAmount Table/ }).waitFor()
  // The open list follows each key at once.
  await page.keyboard.type('xam')
  await page.keyboard.press('Enter')
  expect(await page.locator('.cm-line').last().innerText()).toBe('select * from TaxAmount')
  // "to" is a word of SQL, but no column.
  await page.keyboard.type(' a join TotalAmount b on b.to')
  await page.getByRole('option', { name: /^TotalAmountId/, selected: true }).waitFor()
  // A whole name is finished.
  await page.keyboard.type('talAmountId')
  await page.getByRole('option').first().waitFor({ state: 'detached' })
})

test('a script that fails is marked where it stopped, and the sidebar shows what it has made', async () => {
  const page = await openDatabase('CREATE TABLE Old (id)')
  await page.getByRole('button', { name: 'New SQL Query' }).click()
  await page.locator('.cm-content').click()
  await page.keyboard.press('Control+a')
  await page.keyboard.insertText('CREATE TABLE Fresh (id);\nSELECT 1;\nINSERT INTO Nowhere\n  VALUES (1)')
  await page.keyboard.press('Control+Enter')
  await page.getByText('Stopped at statement 3, line 3.').waitFor()
  expect(await page.locator('.cm-failedLine').allInnerTexts()).toEqual(['INSERT INTO Nowhere'])
  await page
    .getByRole('treeitem', { name: 'Fresh' })
    .or(page.getByRole('button', { name: 'Fresh' }))
    .first()
    .waitFor()
  await page.keyboard.insertText(' ')
  expect(await page.locator('.cm-failedLine').count()).toBe(0)
})

import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type {} from '@/frontend/shell/workbench'
import { shareBrowser } from './support/browser'
import { makeFolder, READY, startProgram } from './support/program'

const browser = shareBrowser()

const openDatabase = async (script: string) => {
  const configFolder = makeFolder()
  const filePath = join(configFolder, 'shop.db')
  new Database(filePath).exec(script).close()
  const program = startProgram({ configFolder })
  const page = await browser().newPage({ viewport: { width: 1400, height: 880 } })
  await page.goto(await program.waitFor(READY))
  await page.evaluate(
    (filePath) => window.workbench.connections.save({ name: 'Shop', type: 'sqlite', filePath }),
    filePath,
  )
  await page.reload()
  const hub = page.getByRole('navigation', { name: 'Workspace' })
  await hub.getByRole('button', { name: 'Shop', exact: true }).click()
  await page.getByRole('navigation', { name: 'Explorer' }).waitFor()
  return page
}

const focusedRow = (page: Page) =>
  page.evaluate(() => document.activeElement?.closest('[data-row]')?.textContent)

test('a table is found, starred, counted and opened without a mouse', async () => {
  const page = await openDatabase(`
    CREATE TABLE Customers (id INTEGER PRIMARY KEY);
    CREATE TABLE "Order Details" (id INTEGER PRIMARY KEY);
    INSERT INTO "Order Details" VALUES (1), (2), (3)`)
  await page.getByRole('searchbox', { name: 'Filter objects…' }).fill('det')
  await page.keyboard.press('ArrowDown')
  expect(await focusedRow(page)).toBe('Order DetailsTable')

  await page.keyboard.press('ContextMenu')
  await page.keyboard.press('Enter')
  await page.getByText('Added "Order Details" to Favorites').waitFor()
  await page.keyboard.press('Enter')
  await page.getByRole('tab', { name: 'Order Details', selected: true }).waitFor()

  await page.getByRole('button', { name: 'Clear filter' }).click()
  const explorer = page.getByRole('navigation', { name: 'Explorer' })
  await explorer.getByRole('button', { name: 'Order Details' }).nth(1).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Count Rows (SQL)' }).click()
  await page.getByRole('tab', { name: 'Order Details_count', selected: true }).waitFor()
  await page.getByRole('main').getByText('row_count').last().waitFor()
})

test('of 5,000 tables only those in sight are drawn, and the keys reach them all', async () => {
  const tables = Array.from({ length: 5000 }, (_, at) => `CREATE TABLE T${at + 10_000} (id INTEGER);`)
  const page = await openDatabase(`BEGIN; ${tables.join('')} COMMIT`)
  await page.getByRole('button', { name: 'All 5,000 Tables' }).click()
  await page.keyboard.type('t12345')
  expect(await focusedRow(page)).toContain('T12345')
  expect(await page.locator('[data-row]').count()).toBeLessThan(60)

  // The row with the focus stays, wherever the list is scrolled to.
  await page.getByRole('navigation', { name: 'Explorer' }).hover()
  await page.mouse.wheel(0, -100_000)
  await page.getByRole('button', { name: 'Favorites' }).waitFor()
  await page.keyboard.press('ArrowDown')
  expect(await focusedRow(page)).toContain('T12346')
})

/*
 * Checks what outlives a change of connection: unsaved SQL follows the user, and a connection can
 * be deleted from its menu in the sidebar. openTwo prepares a database with two connections, Shop
 * and its copy, and connect enters one of them through the sidebar. Both lead to the same Orders
 * table, so a statement would work on either.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { refuseToReload } from './support/refuseToReload'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

const hub = (page: Page) => page.getByRole('navigation', { name: 'Workspace' })

/** On the home view, with a second connection to the same database. */
const openTwo = async () => {
  const page = await openDatabase('CREATE TABLE Orders (id INTEGER PRIMARY KEY)')
  await page.evaluate(async () => {
    const [shop] = await window.workbench.connections.list()
    if (shop) await window.workbench.connections.duplicate(shop.id)
  })
  // The copy was made through the bridge, past the page, so the page is loaded again to list it.
  await page.reload()
  return page
}

const connect = async (page: Page, name: string) => {
  await hub(page).getByRole('button', { name, exact: true }).click()
  await page.getByText('Connected to').waitFor()
}

test('unsaved SQL is there on the next connection, changes nothing there unasked, and holds the window', async () => {
  const page = await openTwo()
  await connect(page, 'Shop')
  await page.getByRole('button', { name: /New SQL Query tab/ }).click()
  await page.locator('.cm-content').click()
  await page.keyboard.insertText('INSERT INTO Orders DEFAULT VALUES')
  await page.keyboard.press('Control+Enter')
  // On the connection where it was written, the statement runs without a question.
  await page.getByText('Affected rows: 1.').waitFor()

  await page.getByRole('button', { name: /^Tessarel/ }).click()
  await connect(page, 'Shop (Copy)')
  await page.getByRole('tab', { name: 'Query_2' }).click()
  await page.getByText('From Shop').waitFor()
  await page.keyboard.press('Control+Enter')
  // The same keys on the other connection must bring up this notice and not a second insert.
  await page.getByText('This text was written on Shop, and it may change data.').waitFor()

  await refuseToReload(page)
  expect(await page.locator('.cm-content').textContent()).toBe('INSERT INTO Orders DEFAULT VALUES')
})

test('the menu of a connection in the sidebar stays open on the way to it', async () => {
  const page = await openTwo()
  await hub(page).getByRole('button', { name: 'Shop (Copy)', exact: true }).hover()
  await hub(page).getByRole('button', { name: 'Actions for Shop (Copy)' }).click()
  // Moves far from the entry that the menu hangs on, since leaving it must not close the menu.
  await page.mouse.move(700, 700)
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  // The first Delete only opens a group that asks again; the one inside it deletes.
  await page.getByRole('group').getByRole('menuitem', { name: 'Delete' }).click()
  await hub(page).getByText('Shop (Copy)').waitFor({ state: 'hidden' })
})

import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { makeFolder } from './support/program'
import { shareWindow } from './support/window'

const { openWindow } = shareWindow()

const createShop = () => {
  const file = join(makeFolder(), 'shop.db')
  new Database(file).exec('CREATE TABLE Customers (id INTEGER PRIMARY KEY)').close()
  return file
}

const dropFile = async (page: Page, path: string, x: number, y: number) => {
  const devtools = await page.context().newCDPSession(page)
  const data = { items: [], files: [path], dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await devtools.send('Input.dispatchDragEvent', { type, x, y, data })
  }
}

test('a new user connects to a database file, edits the connection and deletes it', async () => {
  const page = await openWindow()
  const home = page.getByRole('main')
  await home.getByRole('button', { name: /^SQLite/ }).click()
  const path = page.getByLabel(/^Local File Path/)
  await path.fill('/nowhere/shop.db')
  await page.getByRole('button', { name: 'Test Connection' }).click()
  await page.getByText('SQLite file not found: /nowhere/shop.db').waitFor()
  await path.fill(createShop())
  await path.press('Enter')
  await page.getByText('Connected to shop.db').waitFor()

  await page
    .getByRole('button', { name: /^shop\.db/ })
    .first()
    .click()
  await page.getByRole('menuitem', { name: 'All Connections (Home)' }).click()
  await home.getByRole('button', { name: 'Open shop.db' }).waitFor()

  await home.getByRole('button', { name: 'Actions for shop.db' }).click()
  await page.getByRole('menuitem', { name: 'Edit Connection' }).click()
  await page.getByLabel('Connection Name').fill('Corner shop')
  await page.getByRole('button', { name: 'Production' }).click()
  await page.getByRole('button', { name: 'Save Changes' }).click()
  await page.getByText('Saved changes to Corner shop').waitFor()

  await home.getByRole('button', { name: 'Actions for Corner shop' }).click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await page.keyboard.press('Escape')
  await home.getByRole('button', { name: 'Actions for Corner shop' }).click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await page.getByRole('group').getByRole('menuitem', { name: 'Delete' }).click()
  await page.getByText('No saved connections yet.').waitFor()
})

test('a dropped file is taken in one place and changes nothing elsewhere', async () => {
  const page = await openWindow()
  const notes = join(makeFolder(), 'notes.txt')
  writeFileSync(notes, '')
  const address = page.url()
  await dropFile(page, notes, 700, 800)
  await page.keyboard.press('Control+n')
  await page.getByRole('dialog').waitFor()
  await dropFile(page, notes, 700, 400)
  await page.keyboard.press('Escape')

  const zone = await page.getByText('Drop .omproj').boundingBox()
  await dropFile(page, notes, (zone?.x ?? 0) + 5, (zone?.y ?? 0) + 5)
  await page.getByText(/^Supported files:/).waitFor()
  expect(page.url()).toBe(address)
})

import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

const openShop = () => openDatabase('CREATE TABLE Orders (id INTEGER PRIMARY KEY)')

const titles = (page: Page) => page.getByRole('tab').allTextContents()
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
const newQuery = (page: Page) => page.getByRole('button', { name: /New SQL Query tab/ }).click()

test('tabs open, change places, pin and close, by mouse and by keyboard', async () => {
  const page = await openShop()
  for (let count = 0; count < 4; count++) await newQuery(page)
  expect(await titles(page)).toEqual(['Overview', 'Query_2', 'Query_3', 'Query_4', 'Query_5'])

  await tab(page, 'Query_2').dragTo(tab(page, 'Query_4'))
  expect(await titles(page)).toEqual(['Overview', 'Query_3', 'Query_4', 'Query_2', 'Query_5'])

  await tab(page, 'Query_5').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Pin Tab' }).click()
  expect(await titles(page)).toEqual(['Overview', 'Query_5', 'Query_3', 'Query_4', 'Query_2'])

  await tab(page, 'Query_3').click()
  await page.keyboard.press('Control+Tab')
  await page.keyboard.press('Control+w')
  expect(await titles(page)).toEqual(['Overview', 'Query_5', 'Query_3', 'Query_2'])

  await tab(page, 'Query_3').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Close All Tabs' }).click()
  expect(await titles(page)).toEqual(['Overview', 'Query_5'])
  expect(await tab(page, 'Database Overview').getAttribute('aria-selected')).toBe('false')
})

test('a tooltip waits until the pointer moves over what appeared under it', async () => {
  const page = await openShop()
  await newQuery(page)
  await page.waitForTimeout(800)
  expect(await page.getByRole('tooltip').count()).toBe(0)
  await tab(page, 'Query_2').hover({ position: { x: 30, y: 12 } })
  await page.getByRole('tooltip', { name: /^Query_2/ }).waitFor()
})

test('six tabs can be searched in a list', async () => {
  const page = await openShop()
  const list = page.getByRole('button', { name: 'List all open tabs' })
  for (let count = 0; count < 4; count++) await newQuery(page)
  expect(await list.count()).toBe(0)
  await newQuery(page)
  expect(await list.textContent()).toBe('6')
  await list.click()
  await page.keyboard.type('query_3')
  await page.keyboard.press('Enter')
  expect(await tab(page, 'Query_3').getAttribute('aria-selected')).toBe('true')
})

test('a tab with unsaved work closes only after an answer', async () => {
  const page = await openShop()
  await newQuery(page)
  await page.locator('.cm-content').click()
  await page.keyboard.type('SELECT 1')
  await page.keyboard.press('Control+w')
  const question = page.getByRole('dialog', { name: 'Save changes to "Query_2"?' })
  await question.waitFor()
  await page.keyboard.press('Control+w')
  await page.keyboard.press('Escape')
  await question.waitFor({ state: 'hidden' })
  expect(await page.locator('.cm-content').textContent()).toBe('SELECT 1')

  await page.keyboard.press('Control+w')
  await question.getByRole('button', { name: 'Save & Close' }).click()
  await question.waitFor({ state: 'hidden' })
  expect(await titles(page)).toEqual(['Overview'])
  const saved = await page.evaluate(async () => {
    const [connection] = await window.workbench.connections.list()
    return window.workbench.savedQueries.list(connection?.id ?? '')
  })
  expect(saved).toMatchObject([{ name: 'Query_2', sql: 'SELECT 1' }])
})

/*
 * Checks how the database overview arranges its cards and findings by workspace role, against a
 * small shop schema. The tests open that schema, switch role through localStorage and a reload,
 * then follow a card to the place it leads to. The small locator helpers look inside the overview
 * article, so equal names elsewhere on the page do not match.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

/**
 * Built to give advisories: log has no primary key, and orders.customer refers to customers
 * without an index.
 */
const SHOP = `CREATE TABLE customers (id INTEGER PRIMARY KEY, name TEXT UNIQUE);
  CREATE TABLE orders (id INTEGER PRIMARY KEY, customer INTEGER REFERENCES customers (id));
  CREATE TABLE log (line TEXT);
  INSERT INTO customers VALUES (1, 'Ada'); INSERT INTO orders VALUES (1, 1), (2, 1)`

const overview = (page: Page) => page.getByRole('article', { name: 'Database overview' })
const section = (page: Page, name: string) => overview(page).getByRole('region', { name })
const titles = (page: Page) => overview(page).getByRole('heading', { level: 2 }).allTextContents()

/**
 * After the reload the database has to be chosen again before its overview is there to wait for.
 */
const reopenAs = async (page: Page, role: WorkspaceRole) => {
  await page.evaluate(
    (role) => localStorage.setItem('vorlund.workspaceRole.v1', JSON.stringify({ role })),
    role,
  )
  await page.reload()
  await page
    .getByRole('navigation', { name: 'Workspace' })
    .getByRole('button', { name: 'Shop', exact: true })
    .click()
  await overview(page).waitFor()
}

test('an administrator sees what is wrong first, and gets from there to the fix', async () => {
  const page = await openDatabase(SHOP)
  // Counts the foreign keys around customers: orders points in once, nothing points out.
  await section(page, 'Core Entity Hubs').getByText('1 in · 0 out').waitFor()
  expect(await titles(page)).toEqual([
    'Largest Tables',
    'Recent Queries',
    'Core Entity Hubs',
    'Schema Health',
  ])
  expect(await page.getByRole('button', { expanded: true, name: /Missing Primary Key/ }).count()).toBe(0)

  await reopenAs(page, 'dba')
  const health = section(page, 'Schema Health')
  await health.getByText('3 advisories').waitFor()
  // For this role the missing key is unfolded without a click, unlike before the switch.
  await health.getByRole('button', { name: 'log Inspect & Fix' }).waitFor()
  await health.getByRole('button', { name: /Unindexed Foreign Keys/ }).click()
  // A single button left means that opening this group has folded the other.
  expect(await health.getByRole('button', { name: /Inspect & Fix/ }).count()).toBe(1)
  await health.getByRole('button', { name: 'orders Inspect & Fix' }).click()
  await page.getByRole('heading', { level: 1, name: 'orders' }).waitFor()
  await page.getByRole('tab', { name: /^Indexes/, selected: true }).waitFor()
})

test('an analyst finds a saved insight among the cards, and opens it there', async () => {
  const page = await openDatabase(SHOP)
  await reopenAs(page, 'analyst')
  await section(page, 'Saved Queries').getByText('No saved queries yet on').waitFor()
  await overview(page).getByRole('button', { name: 'Visualize: orders' }).click()
  await page.getByRole('textbox', { name: 'Insight name' }).fill('Orders by customer')
  await page.keyboard.press('Control+s')
  await page.getByText('Saved insight "Orders by customer"').waitFor()
  // Delete on a tab closes the tab; the insight stays saved, as the card shows next.
  await page.getByRole('tab', { name: 'Orders by customer' }).press('Delete')

  await overview(page).getByText('0 dashboards · 1 visual', { exact: true }).waitFor()
  await section(page, 'Dashboards & Vuzuveru')
    .getByRole('button', { name: /Orders by customer/ })
    .click()
  await page.getByRole('tab', { name: 'Orders by customer', selected: true }).waitFor()
})

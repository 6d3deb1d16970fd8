import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

/** A sale on each of 600 days from 1 January 2024, its amount one more than the day before. */
const SALES = `
  CREATE TABLE Sales AS
  WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 600)
  SELECT date('2023-12-31', '+' || i || ' days') AS Sold, iif(i % 2, 'East', 'West') AS Area,
    iif(i % 3, 'Web', 'Store') AS Channel, 'Ticket ' || i AS Ticket, i AS Amount
  FROM n`

const source = { kind: 'sql', sql: 'SELECT * FROM Sales' } as const
const y = [{ field: 'Amount' }]
const TREE = {
  visualType: 'decomp',
  encoding: { y },
  decompConfig: normalizeDecompConfig({
    explainByFields: [{ field: 'Area' }, { field: 'Channel' }],
    expandedDimensions: [{ field: 'Area' }],
  }),
} as const
const CALENDAR = { visualType: 'calendar', encoding: { x: { field: 'Sold' }, y } } as const

type Visual = Pick<DashboardTile, 'visualType' | 'encoding' | 'decompConfig'>

const openSaved = async (visual: Visual | { visualType: 'dashboard'; tiles: DashboardTile[] }) => {
  const page = await openDatabase(SALES)
  await page.evaluate(
    async (insight) => {
      const [{ id: connectionId = '' } = {}] = await window.workbench.connections.list()
      await window.workbench.insights.save({ ...insight, connectionId })
    },
    { name: 'Takings', source, filters: [], encoding: { y }, ...visual },
  )
  await page.reload()
  await page
    .getByRole('navigation', { name: 'Workspace' })
    .getByRole('button', { name: 'Shop', exact: true })
    .click()
  await page.getByRole('button', { name: 'Takings' }).first().dblclick()
  return page
}

const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key)
}

test('a tree is walked, split, locked and reset from the keyboard', async () => {
  const page = await openSaved(TREE)
  const path = () => page.getByRole('navigation', { name: 'Decomposition active path' }).textContent()
  await page.locator('[data-node]', { hasText: 'SUM(Amount)' }).focus()
  await press(page, 'ArrowRight', 'ArrowDown')
  expect(await path()).toBe('SUM(Amount)180.3KEast49.9%')

  await press(page, 'ArrowRight', 'Escape')
  expect(await page.locator(':focus').getAttribute('aria-label')).toBe('Split East by a dimension')
  await press(page, 'Enter', 'ArrowDown', 'Enter')
  await page.getByRole('button', { name: 'Store Lowest 30K' }).waitFor()
  await page.getByRole('button', { name: 'Save*' }).waitFor()

  await page.getByRole('button', { name: 'Lock Channel' }).press('Enter')
  await page.getByRole('button', { name: 'Reset', exact: true }).press('Enter')
  expect(await path()).toBe('SUM(Amount)180.3KWest50.1%Store33.6%')
  await page.getByRole('button', { name: 'Remove Area level' }).press('Enter')
  expect(await page.locator('[data-node]').count()).toBe(1)
  expect(await page.locator(':focus').getAttribute('data-node')).not.toBeNull()
})

test('a level that shows all its members draws only those in sight', async () => {
  const page = await openSaved(TREE)
  await page.getByRole('button', { name: 'Split SUM(Amount) by a dimension' }).click()
  await page.getByRole('menuitem', { name: 'More Fields From Dataset (2)' }).click()
  await page.getByRole('menuitem', { name: 'Ticket' }).click()
  await page.getByRole('button', { name: '+ 592 more items…' }).press('Enter')
  expect(await page.locator(':focus').textContent()).toMatch(/^Ticket 592/)
  expect(await page.locator('[data-node]').count()).toBeLessThan(50)

  await page.locator('.decomp-stage').evaluate((stage) => stage.scrollTo(0, stage.scrollHeight))
  await page.getByRole('button', { name: /^Ticket 3 / }).waitFor()
  await page.getByRole('button', { name: 'Show top 8 only' }).click()
  await expect.poll(() => page.locator('[data-node]').count()).toBe(10)

  await page.locator('.decomp-stage').dispatchEvent('wheel', { ctrlKey: true, deltaY: -1 })
  await page.getByText('110%').waitFor()
})

test('the keyboard finds every grid of a calendar, whatever day it was on', async () => {
  const page = await openSaved(CALENDAR)
  const tabStops = () =>
    page
      .locator('[role=gridcell][tabindex="0"]')
      .evaluateAll((cells) => cells.map((cell) => cell.getAttribute('data-date')))
  await page.getByRole('gridcell', { name: 'Wed, Jan 1, 2025: 367 SUM(Amount)' }).focus()
  await press(page, 'ArrowRight', 'ArrowDown')
  expect(await page.getByRole('tooltip').textContent()).toMatch(
    /^Thu, Jan 9, 2025365d streak375SUM\(Amount\)▼ -10%/,
  )

  await page.getByRole('button', { name: '2024', exact: true }).click()
  await page.getByText('67,161').waitFor()
  expect(await tabStops()).toEqual(['2024-01-01'])
  await page.getByRole('button', { name: 'All', exact: true }).click()
  await page.getByRole('gridcell', { name: 'Mar 5, 2025' }).focus()
  await expect.poll(tabStops).toEqual(['2025-03-05', '2024-01-01'])
})

test('in tiles they filter each other, and a narrow tree becomes a cascade', async () => {
  const tileOf = (title: string, visual: Visual, colSpan: number, order: number): DashboardTile => ({
    ...visual,
    id: title,
    title,
    source,
    filters: [],
    layout: { colSpan, rowSpan: 1, order },
    crossFilterSource: true,
    crossFilterTarget: true,
  })
  const tiles = [tileOf('Why', TREE, 9, 0), tileOf('Short', TREE, 3, 1), tileOf('When', CALENDAR, 12, 2)]
  const page = await openSaved({ visualType: 'dashboard', tiles })
  const tile = (name: string) => page.getByRole('region', { name, exact: true })
  const day = (name: string) => tile('When').getByRole('gridcell', { name })

  await day('Jan 1, 2025').click()
  await day('Jan 3, 2025').click({ modifiers: ['Shift'] })
  await tile('Short').getByText('1 level · 3 rows').waitFor()
  expect(await tile('When').getByRole('gridcell', { selected: true }).count()).toBe(3)
  await tile('When').getByRole('button', { name: 'Filter Jan 2025' }).focus()
  await press(page, 'ArrowRight', 'Enter')
  await tile('Why').getByText('1 level · 28 rows').waitFor()
  await day('Feb 3, 2025').press('Escape')
  await tile('Why').getByText('1 level · 600 rows').waitFor()

  await tile('Why').getByRole('button', { name: /^East/ }).click()
  await tile('When').getByText('183/365 active').waitFor()
  await tile('Why').locator('[data-node]', { hasText: 'SUM(Amount)' }).click()
  await tile('When').getByText('365/365 active').waitFor()
  expect(await page.getByRole('button', { name: 'Save*' }).count()).toBe(0)
})

import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Locator, Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { tileOf } from '@/shared/insights/testing/testTiles'
import { shareBrowser } from './support/browser'
import { switchFirstName } from './support/legend'
import { makeFolder } from './support/program'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()
const getBrowser = shareBrowser()

const HOSTILE = '</script><b>$&'
const SALES = `CREATE TABLE Sales (Area, Amount, Returned);
  INSERT INTO Sales (Area, Amount) VALUES ('East', 1000.5), ('East', NULL), ('East', 2000), ('West', 700), ('${HOSTILE}', 1)`
const SOURCE = { kind: 'sql', sql: 'SELECT * FROM Sales' } as const
const AREA = { field: 'Area' }
const AVERAGE = { field: 'Amount', aggregation: 'AVG', format: { style: 'currency', decimals: 2 } } as const

const VISUALS: Pick<DashboardTile, 'title' | 'visualType' | 'encoding' | 'scorecardConfig'>[] = [
  { title: 'Turnover', visualType: 'kpi', encoding: { y: [{ field: 'Amount' }] } },
  {
    title: 'Best',
    visualType: 'horizontal_bar',
    encoding: {
      x: AREA,
      y: [AVERAGE],
      sortBy: { target: 'y', direction: 'desc', topN: 1, groupOther: false },
    },
  },
  { title: 'Table', visualType: 'pivot_grid', encoding: { pivotRows: [AREA], y: [AVERAGE] } },
  {
    title: 'Goals',
    visualType: 'scorecard',
    encoding: { y: [] },
    scorecardConfig: normalizeScorecardConfig({
      singleQueryBindings: { metricField: 'Area', actualField: 'Returned', targetField: 'Amount' },
    }),
  },
]

const openDashboard = async (visuals: typeof VISUALS) => {
  const page = await openDatabase(SALES)
  const tiles = visuals.map((visual, order) => ({
    ...tileOf(visual.title),
    ...visual,
    source: SOURCE,
    layout: { colSpan: 4, rowSpan: 1 as const, order },
  }))
  await page.evaluate(
    async ({ tiles, source }) => {
      const [{ id: connectionId = '' } = {}] = await window.workbench.connections.list()
      const empty = { encoding: { y: [] }, filters: [] }
      await window.workbench.insights.save({
        ...empty,
        name: 'Q4 / Sales',
        visualType: 'dashboard',
        connectionId,
        source,
        tiles,
      })
    },
    { tiles, source: SOURCE },
  )
  await page.reload()
  await page
    .getByRole('navigation', { name: 'Workspace' })
    .getByRole('button', { name: 'Shop', exact: true })
    .click()
  await page.getByRole('button', { name: 'Q4 / Sales' }).first().dblclick()
  await tile(page, 'Best').locator('canvas').first().waitFor()
  return page
}

const tile = (page: Page, name: string) => page.getByRole('region', { name, exact: true })

/** Exports the dashboard in front, and opens the file in a browser without a network. */
const exportAndOpen = async (page: Page, switchedOff: string[] = []) => {
  const folder = makeFolder()
  await page.getByRole('toolbar', { name: 'Dashboard' }).getByRole('button', { name: 'Export' }).click()
  await page.getByRole('menuitem', { name: 'Interactive HTML Briefcase (.html)' }).click()
  const dialog = page.getByRole('dialog', { name: 'Interactive HTML Briefcase', exact: true })
  for (const name of ['Open in browser after export', ...switchedOff])
    await dialog.getByRole('switch', { name }).click()
  await dialog.getByRole('button', { name: 'Export .html' }).click()
  const name = page.getByRole('textbox', { name: 'Name', exact: true })
  expect(await name.inputValue()).toBe('Q4_Sales.html')
  const path = join(folder, 'report.html')
  await name.fill(path)
  await page.keyboard.press('Enter')
  await dialog.getByText(/^Exported Interactive Briefcase \(report\.html · \d+ KB\)$/).waitFor()
  await dialog.getByRole('button', { name: 'Done' }).click()

  const report = await getBrowser().newPage({ offline: true })
  onTestFinished(() => report.close())
  const troubles: string[] = []
  report.on('console', (message) => troubles.push(message.text()))
  report.on('pageerror', (error) => troubles.push(error.message))
  report.on('request', (request) => request.isNavigationRequest() || troubles.push(request.url()))
  await report.goto(pathToFileURL(path).href)
  return { report, troubles, source: readFileSync(path, 'utf8') }
}

const readAmounts = async (locator: Locator) => (await locator.innerText()).match(/\$[\d,.]+/g)

/** What the tooltip says of the only bar. */
const readBar = async (page: Page, category: string) => {
  await page.mouse.move(0, 0)
  await tile(page, 'Best').locator('canvas').first().hover()
  await tile(page, 'Best').getByText(category, { exact: true }).waitFor()
  return readAmounts(tile(page, 'Best'))
}

test('an exported dashboard shows the numbers of the window offline, also under a filter', async () => {
  const page = await openDashboard(VISUALS)
  await tile(page, 'Turnover').getByText('3,701.5').waitFor()
  const shown = { bar: await readBar(page, 'East'), table: await readAmounts(tile(page, 'Table')) }
  expect(shown.bar).toEqual(['$1,500.25'])

  const { report, troubles, source } = await exportAndOpen(page)
  expect(source).not.toContain(SOURCE.sql)
  await tile(report, 'Turnover').getByText('3,701.5').waitFor()
  expect({ bar: await readBar(report, 'East'), table: await readAmounts(tile(report, 'Table')) }).toEqual(
    shown,
  )
  await report.getByRole('cell', { name: HOSTILE }).waitFor()
  await tile(report, 'Goals').getByText('Not Scored').first().waitFor()

  await tile(report, 'Best').locator('canvas').first().click()
  await report.getByText('Area = East').waitFor()
  expect(await readBar(report, 'East')).toEqual(shown.bar)
  expect(await readAmounts(tile(report, 'Table'))).toEqual(shown.bar)
  await tile(report, 'Best').locator('canvas').first().click()
  await report.getByText('Area = East').waitFor({ state: 'detached' })

  const slicer = report.getByRole('combobox', { name: 'Filter by Area' })
  await slicer.focus()
  await slicer.selectOption('West')
  expect(await slicer.evaluate((element) => element === document.activeElement)).toBe(true)
  expect(await readBar(report, 'West')).toEqual(['$700.00'])
  await report.getByRole('row', { name: 'West' }).press('Enter')
  await report.getByRole('row', { name: 'Grand Total' }).waitFor()

  await report.getByRole('button', { name: 'Toggle Light and Dark theme' }).click()
  await report.getByText('Light Mode').waitFor()
  expect(troubles).toEqual([])
})

test('what a legend has switched off stays so in the report, under any theme and filter', async () => {
  const y = [
    { ...AVERAGE, alias: 'Mean' },
    { ...AVERAGE, aggregation: 'SUM' as const, alias: 'Sum' },
  ]
  const sortBy = { target: 'y', direction: 'desc', topN: 1, groupOther: false } as const
  const page = await openDashboard([{ title: 'Best', visualType: 'bar', encoding: { x: AREA, y, sortBy } }])
  await switchFirstName(tile(page, 'Best'))
  expect(await readBar(page, 'East')).toEqual(['$3,000.50'])

  const { report } = await exportAndOpen(page)
  expect(await readBar(report, 'East')).toEqual(['$3,000.50'])
  await switchFirstName(tile(report, 'Best'))
  await report.getByRole('button', { name: 'Toggle Light and Dark theme' }).click()
  expect(await readBar(report, 'East')).toEqual(['$1,500.25', '$3,000.50'])
  await switchFirstName(tile(report, 'Best'))
  await report.getByRole('combobox', { name: 'Filter by Area' }).selectOption('West')
  expect(await readBar(report, 'West')).toEqual(['$700.00'])
})

test('without filtering, a click does nothing and the file holds only what is drawn', async () => {
  const page = await openDashboard(VISUALS.slice(0, 2))
  const { report, source } = await exportAndOpen(page, ['Include interactive slicers & cross-filtering'])
  await tile(report, 'Best').locator('canvas').first().click()
  expect(await report.getByText('Filtered').count()).toBe(0)
  expect(source).not.toContain('West')
})

test('on paper, a table that scrolls on the screen has all its columns', async () => {
  const encoding = { pivotRows: [AREA], pivotColumns: [{ field: 'Amount' }], y: [AVERAGE] }
  const page = await openDashboard([
    ...VISUALS.slice(1, 2),
    { title: 'Wide', visualType: 'pivot_grid', encoding },
  ])
  const { report } = await exportAndOpen(page)
  const measureHidden = async () => {
    const end = async (locator: Locator) => {
      const { x = 0, width = 0 } = (await locator.boundingBox()) ?? {}
      return x + width
    }
    return (
      (await end(tile(report, 'Wide').getByRole('columnheader').last())) - (await end(tile(report, 'Wide')))
    )
  }
  expect(await measureHidden()).toBeGreaterThan(0)
  await report.evaluate(() => window.dispatchEvent(new Event('beforeprint')))
  await report.emulateMedia({ media: 'print' })
  expect(await measureHidden()).toBeLessThan(0)
})

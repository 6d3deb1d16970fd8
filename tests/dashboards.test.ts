import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { InsightRecordInput } from '@/shared/insights/insightRecord'
import { tileOf } from '@/shared/insights/testing/testTiles'
import { switchFirstName } from './support/legend'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

/** 100 sales in the East in 2024, and 50 in the West in 2025. */
const SALES = `
  CREATE TABLE Sales AS
  WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 150)
  SELECT iif(i <= 100, '2024-03-05', '2025-07-09') AS Sold, iif(i <= 100, 'East', 'West') AS Area, 10 AS Amount
  FROM n`

const SOURCE = { kind: 'sql', sql: 'SELECT * FROM Sales' } as const

const INSIGHTS: Pick<InsightRecordInput, 'name' | 'visualType' | 'encoding' | 'tiles'>[] = [
  { name: 'Turnover', visualType: 'kpi', encoding: { y: [{ field: 'Amount' }] } },
  {
    name: 'By month',
    visualType: 'bar',
    encoding: {
      xLevels: [
        { field: 'Sold', dateBucket: 'year' },
        { field: 'Sold', dateBucket: 'month' },
      ],
      y: [{ field: 'Amount' }],
    },
  },
]

const openWith = async (insights: typeof INSIGHTS) => {
  const page = await openDatabase(SALES)
  await page.evaluate(
    async ({ insights, source }) => {
      const [{ id: connectionId = '' } = {}] = await window.workbench.connections.list()
      for (const insight of insights)
        await window.workbench.insights.save({ ...insight, connectionId, source, filters: [] })
    },
    { insights, source: SOURCE },
  )
  await page.reload()
  await page
    .getByRole('navigation', { name: 'Workspace' })
    .getByRole('button', { name: 'Shop', exact: true })
    .click()
  const board = page.getByRole('region', { name: 'Dashboard', exact: true })
  const button = (name: string) => board.getByRole('button', { name, exact: true })
  const tile = (name: string) => board.getByRole('region', { name, exact: true })
  return { page, board, button, tile }
}

const openNewDashboard = async () => {
  const { page, board, button, tile } = await openWith(INSIGHTS)
  await page.getByRole('button', { name: 'New tab options' }).click()
  await page.getByRole('menuitem', { name: 'New Dashboard' }).click()
  await button('Add All (2)').click()
  await tile('Turnover').getByText('1,500').waitFor()
  return { page, board, button, tile }
}

/** The place of an element that has stopped moving. */
const boxOf = async (element: Locator) => {
  await element.hover({ trial: true })
  const box = await element.boundingBox()
  if (!box) throw new Error('It is not shown.')
  return box
}

const drag = async (page: Page, handle: Locator, deltaX: number, deltaY: number) => {
  const { x, y } = await boxOf(handle)
  await page.mouse.move(x + 8, y + 8)
  await page.mouse.down()
  await page.mouse.move(x + 8 + deltaX, y + 8 + deltaY, { steps: 4 })
}

const savedLayouts = (page: Page) =>
  page.evaluate(async () => {
    const [{ id = '' } = {}] = await window.workbench.connections.list()
    const [latest] = await window.workbench.insights.list(id)
    return latest?.tiles?.map(({ title, layout }) => ({ title, ...layout }))
  })

test('tiles are added, dragged, sized, renamed and saved', async () => {
  const { page, board, button, tile } = await openNewDashboard()
  await drag(page, button('Move Turnover'), -900, 0)
  await page.mouse.up()

  const { width } = await boxOf(tile('By month').getByRole('img'))
  await drag(page, button('Resize By month'), 900, 100)
  await tile('By month').getByText('Full · 416px').waitFor()
  expect((await tile('By month').locator('canvas').boundingBox())?.width).toBeCloseTo(width, -1)
  await page.mouse.up()

  await tile('Turnover').getByRole('button', { name: 'Size: ⅓' }).click()
  await page.getByRole('menuitemradio', { name: 'Sixth' }).click()
  await button('Move Turnover').press('ArrowRight')
  await button('Turnover').press('Enter')
  await page.keyboard.type('Takings\n')

  await button('Add Tile').click()
  await page.getByRole('radio', { name: 'Saved Queries & Tables' }).click()
  await page.getByRole('dialog').getByRole('searchbox').fill(' SAL ')
  await page.getByRole('dialog').getByRole('button', { name: /Sales/ }).click()
  await board.getByRole('img').nth(1).waitFor({ state: 'attached' })
  await board.getByRole('button', { name: 'Remove tile from dashboard' }).last().click()

  await board.getByLabel('Dashboard name').fill('Shop floor')
  await button('Save*').click()
  await board.getByRole('heading', { name: 'Shop floor' }).waitFor()
  expect(await savedLayouts(page)).toMatchObject([
    { title: 'By month', col: 0, row: 3, colSpan: 12, rowSpan: 2, heightPx: 416 },
    { title: 'Takings', col: 1, row: 0, colSpan: 2 },
  ])
})

test('a bar that is clicked, or pressed by key, filters the other tiles by every level of its axis, and changes nothing', async () => {
  const { page, board, button, tile } = await openNewDashboard()
  await button('Save*').click()
  await button('Replay').waitFor()
  const chart = tile('By month').getByRole('img')
  const { width, height } = await boxOf(chart)
  const chip = board.getByText('Filtered: Sold = 2025 · Sold = Jul')
  // The bar is still growing.
  await expect
    .poll(async () => {
      await chart.click({ position: { x: width * 0.74, y: height * 0.7 } })
      return chip.isVisible()
    })
    .toBe(true)
  await tile('Turnover').getByText('500', { exact: true }).waitFor()
  expect(await page.getByRole('button', { name: /^Save\*?$/ }).count()).toBe(0)

  await button('Remove filter Sold').click()
  await tile('Turnover').getByText('1,500').waitFor()

  await tile('By month').getByRole('listbox').press('End')
  await tile('By month').getByRole('option', { name: '500' }).waitFor()
  await page.keyboard.press('Enter')
  await chip.waitFor()

  // The reached bar stays reached when another one comes before it.
  await page.evaluate(async () => {
    const [{ id = '' } = {}] = await window.workbench.connections.list()
    const sql = "INSERT INTO Sales VALUES ('2023-01-02', 'East', 10)"
    await window.workbench.query.execute({ connectionId: id, sql })
  })
  await button('Remove filter Sold').click()
  await button('Refresh').click()
  await tile('Turnover').getByText('1,510').waitFor()
  await tile('By month').getByRole('listbox').focus()
  await tile('By month').getByRole('option', { name: '500' }).waitFor()
})

test('a slice that is switched off in the legend, and reached by key, shows no tip of another one', async () => {
  const encoding = { x: { field: 'Area' }, y: [{ field: 'Amount' }] }
  const tiles = [tileOf('Areas', { source: SOURCE, visualType: 'donut', encoding })]
  const { page, tile } = await openWith([{ name: 'Donuts', visualType: 'dashboard', encoding, tiles }])
  await page.getByRole('button', { name: 'Donuts' }).first().dblclick()
  const slices = tile('Areas').getByRole('listbox')
  const tip = tile('Areas').getByText(/^(East|West)$/)
  await slices.press('Home')
  await expect.poll(() => tip.innerText()).toBe('East')

  const canvas = tile('Areas').locator('canvas')
  const { width, height } = await boxOf(canvas)
  await canvas.click({ position: { x: width / 2 - 20, y: height - 17 } })
  await slices.press('End')
  await expect.poll(() => tip.innerText()).toBe('West')
  await slices.press('Home')
  await tip.waitFor({ state: 'hidden' })
})

test('a bar reached by key shows its tip, also beside a higher one that is switched off in the legend', async () => {
  const y = [{ field: 'Amount' }, { field: 'Amount', aggregation: 'COUNT' as const }]
  const encoding = { x: { field: 'Area' }, y }
  const tiles = [tileOf('Areas', { source: SOURCE, visualType: 'bar', encoding })]
  const { page, tile } = await openWith([{ name: 'Columns', visualType: 'dashboard', encoding, tiles }])
  await page.getByRole('button', { name: 'Columns' }).first().dblclick()
  await switchFirstName(tile('Areas'))
  await tile('Areas').getByRole('listbox').press('End')
  await tile('Areas').getByText('COUNT(Amount)', { exact: true }).waitFor()
})

test('a bar reached by key comes into view with its tip', async () => {
  const numbers = 'WITH RECURSIVE n(i) AS (SELECT 101 UNION ALL SELECT i + 1 FROM n WHERE i < 160)'
  const source = { kind: 'sql', sql: `${numbers} SELECT 'Shop ' || i AS Shop, 7 AS Amount FROM n` } as const
  const encoding = { x: { field: 'Shop' }, y: [{ field: 'Amount' }] }
  const tiles = [tileOf('Shops', { source, visualType: 'bar', encoding })]
  const { page, tile } = await openWith([{ name: 'Columns', visualType: 'dashboard', encoding, tiles }])
  await page.getByRole('button', { name: 'Columns' }).first().dblclick()
  const reach = async (key: string, name: string) => {
    await tile('Shops').getByRole('listbox').press(key)
    return tile('Shops').getByText(name, { exact: true }).isVisible()
  }
  // The first keys may come before the chart is drawn.
  await expect.poll(() => reach('End', 'Shop 160')).toBe(true)
  await expect.poll(() => reach('Home', 'Shop 101')).toBe(true)
})

test('an enlarged tile filters the board unless that is switched off, and a broken one fails alone', async () => {
  const encoding = { x: { field: 'Sold' }, y: [{ field: 'Amount' }] }
  const calendar = { source: SOURCE, visualType: 'calendar', encoding } as const
  const tiles = [
    tileOf('Days', calendar),
    tileOf('Mute', { ...calendar, crossFilterSource: false }),
    tileOf('Deaf', { ...calendar, crossFilterTarget: false }),
    tileOf('Broken', { source: SOURCE, encoding: JSON.parse('{"y":[null]}') }),
  ]
  const { page, board, tile } = await openWith([{ name: 'Mixed', visualType: 'dashboard', encoding, tiles }])
  await page.getByRole('button', { name: 'Mixed' }).first().dblclick()
  await tile('Broken').getByText('This tile could not be drawn.').waitFor()

  for (const name of ['Mute', 'Days']) {
    await tile(name)
      .getByRole('button', { name: /^Expand/ })
      .click()
    const enlarged = page.getByRole('dialog', { name: `Explore ${name}` })
    await enlarged.getByText('2025', { exact: true }).click()
    await enlarged.getByText('Jul', { exact: true }).click()
    await enlarged.getByRole('button', { name: 'Close expanded activity calendar' }).click()
  }
  expect(await board.getByText('Filtered:').allTextContents()).toEqual(['Filtered: Sold = 2025-07'])
  expect(await board.getByRole('img', { name: 'Not filtered by Sold' }).count()).toBe(1)
  await tile('Deaf').getByRole('img', { name: 'Not filtered by Sold' }).waitFor()
  expect(await board.getByRole('button', { name: 'Save*' }).count()).toBe(0)
})

test('the wheel scrolls the board, also over a chart that could zoom; presenting begins at the top', async () => {
  const source = { kind: 'sql', sql: 'SELECT rowid AS Sale, Amount FROM Sales' } as const
  const encoding = { x: { field: 'Sale' }, y: [{ field: 'Amount' }] }
  const tiles = [0, 1, 2].map((order) => {
    const layout = { colSpan: 12, rowSpan: 2, order } as const
    return tileOf(`Sales ${order}`, { source, visualType: 'bar', encoding, layout })
  })
  const { page, tile } = await openWith([{ name: 'Long', visualType: 'dashboard', encoding, tiles }])
  await page.getByRole('button', { name: 'Long' }).first().dblclick()
  const readTop = async () => Math.round((await tile('Sales 0').boundingBox())?.y ?? 0)
  await tile('Sales 0').getByRole('img').hover()
  const top = await readTop()
  await page.mouse.wheel(0, 300)
  await expect.poll(readTop).toBe(top - 300)

  await page.getByRole('tab', { name: 'Overview' }).click()
  await page.getByRole('tab', { name: 'Long' }).click()
  await expect.poll(readTop).toBe(top - 300)
  await page.keyboard.press('Control+Shift+P')
  await expect.poll(readTop).toBeGreaterThan(0)
  await page.keyboard.press('Control+Shift+P')
  await expect.poll(readTop).toBe(top - 300)
})

test('in a narrow tile, a figure keeps its label, several their filter, and a pivot its total', async () => {
  const y = [{ field: 'Amount' }]
  const area: InsightFilter = {
    id: 'f',
    field: 'Area',
    operator: 'in',
    values: ['East', 'West'],
    enabled: true,
  }
  const tiles = [
    tileOf('Figure', {
      source: SOURCE,
      visualType: 'kpi',
      encoding: {
        y,
        kpiComparison: { field: 'Amount' },
        kpiTrendDate: { field: 'Sold', dateBucket: 'month' },
      },
      filters: [area],
      layout: { colSpan: 2 },
    }),
    tileOf('Pivot', {
      source: SOURCE,
      visualType: 'pivot_grid',
      encoding: { y, pivotRows: [{ field: 'Area' }], pivotColumns: [{ field: 'Sold' }] },
      layout: { colSpan: 3, order: 1 },
    }),
    tileOf('Figures', {
      source: SOURCE,
      visualType: 'kpi',
      encoding: { y: [...y, ...y] },
      filters: [area],
      layout: { colSpan: 2, order: 2 },
    }),
  ]
  const { page, tile } = await openWith([{ name: 'Narrow', visualType: 'dashboard', encoding: { y }, tiles }])
  await page.getByRole('button', { name: 'Narrow' }).first().dblclick()
  for (const [name, text] of [
    ['Figure', 'SUM(Amount)'],
    ['Pivot', 'Row Total'],
  ] as const) {
    const shown = await tile(name).getByText(text, { exact: true }).first().boundingBox()
    const frame = await tile(name).boundingBox()
    if (!shown || !frame) throw new Error(`${text} isn’t drawn`)
    expect(shown.y).toBeGreaterThan(frame.y)
    expect(shown.x + shown.width).toBeLessThanOrEqual(frame.x + frame.width)
  }
  const scope = tile('Figures').getByText('Area: East, West')
  expect(await scope.evaluate((text) => text.scrollWidth <= text.clientWidth)).toBe(true)
})

test('the wallboard plays a playlist without the frame, and keeps its charts through a failure', async () => {
  const { page, button, tile } = await openNewDashboard()
  await button('Save*').click()
  await button('Replay').waitFor()
  await page.keyboard.press('Control+Shift+K')
  const setup = page.getByRole('dialog', { name: 'Wallboard Kiosk' })
  // The focus follows an item into the other list, and off a button that has become disabled.
  const focusedTurnover = setup
    .getByRole('checkbox', { name: 'Turnover' })
    .and(page.locator(':focus:checked'))
  await setup.getByRole('checkbox', { name: 'Turnover' }).press('Space')
  await focusedTurnover.waitFor()
  await setup.getByRole('button', { name: 'Move Turnover up' }).press('Space')
  await focusedTurnover.waitFor()
  await setup.getByRole('radiogroup', { name: 'Slide cycle interval' }).getByLabel('Off').click()
  await setup.getByRole('switch', { name: 'Enter OS fullscreen' }).click()
  await setup.getByRole('button', { name: 'Start Wallboard' }).click()

  const hud = page.getByRole('region', { name: 'Wallboard kiosk controls' })
  await hud.getByText('1 of 2').waitFor()
  expect(await page.getByRole('tab').count()).toBe(0)
  await page.keyboard.press('ArrowRight')
  await tile('Turnover').getByText('1,500').waitFor()

  const run = (sql: string) =>
    page.evaluate(async (sql) => {
      const [{ id: connectionId = '' } = {}] = await window.workbench.connections.list()
      await window.workbench.query.execute({ connectionId, sql })
    }, sql)
  await run('ALTER TABLE Sales RENAME TO Away')
  await page.keyboard.press('r')
  await hud.getByText('Retrying…').waitFor()
  await tile('Turnover')
    .getByRole('img', { name: /Not refreshed: .*Sales/ })
    .waitFor()
  expect(await tile('Turnover').getByText('1,500').isVisible()).toBe(true)

  await run("CREATE TABLE Sales AS SELECT * FROM Away WHERE Area = 'West'")
  await page.keyboard.press('r')
  await tile('Turnover').getByText('500', { exact: true }).waitFor()
  await hud.getByText('Last updated').waitFor()

  await run('INSERT INTO Sales SELECT a.* FROM Away a, Away b')
  await page.keyboard.press('r')
  await tile('Turnover')
    .getByRole('img', { name: /^First 5,000 rows only/ })
    .waitFor()

  await page.keyboard.press('Escape')
  await page.getByRole('tab', { name: 'Overview' }).waitFor()
  await button('Wallboard').click()
  await setup.getByText('2 items · Auto-cycling playlist').waitFor()
})

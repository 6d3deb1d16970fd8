/*
 * Drives the chart and pivot builder in a real page, by mouse and by keys, and checks what its
 * shelves, drawings and stored insights then hold. `openStudio` brings a test to empty shelves
 * over the Sales table and hands back locators; tests that need another way in call `openDatabase`
 * themselves. The page is shared, so a test opens its database first, which reloads the page
 * without the former connections. Expected figures over Sales follow from its formulas, so a
 * change to that script moves them.
 */
import { expect, test } from 'vitest'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

/** 600 days from 1 January 2024, with an amount that grows by one each day. */
const SALES = `
  CREATE TABLE Sales AS
  WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 600)
  SELECT date('2023-12-31', '+' || i || ' days') AS Sold, iif(i % 2, 'East', 'West') AS Area,
    iif(i % 3, 'Web', 'constructor') AS Channel, 'Ticket ' || i AS Ticket, i AS Amount, 200 AS Plan
  FROM n`

const openStudio = async (kind = 'New Chart / Map') => {
  const page = await openDatabase(SALES)
  await page.getByRole('button', { name: 'New tab options' }).click()
  await page.getByRole('menuitem', { name: kind }).click()
  const studio = page.getByRole('region', { name: 'Vuzuveru' })
  await studio.getByRole('button', { name: 'Select Data Source' }).click()
  await page.keyboard.type('sal')
  await page.keyboard.press('Enter')
  // Without `exact` a name matches as a part and in any case, so 'Amount' would also find the pill
  // 'SUM(Amount)'.
  const button = (name: string) => studio.getByRole('button', { name, exact: true })
  const field = (name: string) =>
    studio.getByRole('complementary', { name: 'Data Fields' }).getByRole('button', { name, exact: true })
  const shelf = (name: string) => studio.getByRole('group', { name, exact: true })
  await field('Amount').waitFor()
  // Tests compare whole lists of pills, so nothing may be on the shelves beforehand. The fields
  // have to be there first, hence the wait above.
  await button('Clear').click()
  return {
    page,
    studio,
    button,
    field,
    shelf,
    // Reads at once and doesn't wait, in the order of the page; an empty shelf gives [].
    pillsOn: (name: string) => shelf(name).locator('[draggable]').allTextContents(),
    chart: () => studio.getByRole('img').getAttribute('aria-label'),
  }
}

test('fields are dragged onto shelves, drilled into, moved and filtered', async () => {
  const { page, studio, button, field, shelf, pillsOn, chart } = await openStudio()
  await field('Sold · Quarter').dragTo(shelf('X-Axis'))
  // Dropped near the left edge of the pill that is there, so Year goes before Quarter instead of
  // after it.
  await field('Sold · Year').dragTo(shelf('X-Axis').locator('[draggable]'), {
    targetPosition: { x: 4, y: 8 },
  })
  await field('Amount').dblclick()
  await field('Area').dblclick()
  expect(await pillsOn('X-Axis')).toEqual(['Sold · Year', 'Sold · Quarter'])
  // 600 days are the 366 of 2024 and 234 of 2025, which end in August: four quarters and three
  // make 7.
  await expect.poll(chart).toMatch(/7 categories, 2024 › QTR1 to 2025 › QTR3/)

  await shelf('X-Axis').getByText('Sold · Quarter').dragTo(shelf('Color'))
  expect([await pillsOn('X-Axis'), await pillsOn('Color')]).toEqual([['Sold · Year'], ['Sold · Quarter']])

  await field('Amount').dragTo(studio.getByRole('region', { name: 'Filters' }))
  await button('Amount: … – …').waitFor()
  // Amounts up to 100 are the first 100 days, 1 January to 9 April 2024, so two quarters of one
  // year are left.
  await page.getByRole('spinbutton', { name: 'Max' }).fill('100')
  await expect.poll(chart).toBe('Line chart of QTR1, QTR2: 2024')
  await page.getByRole('checkbox', { name: 'Active' }).uncheck()
  await expect.poll(chart).toMatch(/2 categories/)
})

test('all that a drag does, the keyboard does', async () => {
  const { page, button, field, shelf, pillsOn } = await openStudio()
  await field('Amount').press('Enter')
  await button('+ Split color: Choose field for Color').press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: 'Channel' }).press('Enter')
  await shelf('Color').getByRole('button', { name: 'Channel', exact: true }).press('Enter')
  // No Enter follows, so this text is unfinished when the pill is moved. The pill must still read
  // 'Channel' on X-Axis.
  await page.keyboard.type('Way')
  await button('Move to').press('Enter')
  await page.getByRole('menuitem', { name: 'X-Axis' }).press('Enter')
  expect([await pillsOn('X-Axis'), await pillsOn('Color')]).toEqual([['Channel'], []])

  await button('SUM(Amount)').press('Enter')
  await button('AVG').press('Enter')
  // Goes to whatever has the focus, so choosing AVG must leave it where Delete removes the pill.
  await page.keyboard.press('Delete')
  expect(await pillsOn('Y-Axis')).toEqual([])
})

test('beside the assistant in a narrow window the canvas is whole, and its panes come back', async () => {
  const { page, studio, field } = await openStudio()
  await page.setViewportSize({ width: 1024, height: 680 })
  // The pane is still there at this width; it goes once the assistant takes its share of the room.
  await field('Amount').waitFor()
  await page.keyboard.press('Control+k')
  await page.keyboard.type('assistant')
  await page.keyboard.press('Enter')
  await field('Amount').waitFor({ state: 'hidden' })
  const room = await studio.boundingBox()
  const shelves = await studio.getByRole('region', { name: 'Shelves' }).boundingBox()
  expect(shelves?.width).toBe(room?.width)
  await page.getByRole('button', { name: 'Close Query Assistant' }).click()
  await field('Amount').waitFor()
})

test('a category takes a colour of its own, whatever it is called, and gives it back', async () => {
  const { page, studio, button, field } = await openStudio()
  await field('Channel').dblclick()
  await studio.getByRole('radio', { name: 'Donut' }).click()
  // Every plain JavaScript object inherits a property of this name, so a lookup of colours by
  // category must not take the inherited one for a chosen colour.
  await button('Choose color for constructor').click()
  await page.getByRole('textbox', { name: 'Hex color code' }).fill('e11d48')
  expect(await button('Vivid Rose (#E11D48)').getAttribute('aria-pressed')).toBe('true')
  await page.keyboard.press('Escape')
  await button('Reset constructor to default').click()
  await button('Reset all').waitFor({ state: 'hidden' })
})

test('a figure is set against its plan and renamed on its card', async () => {
  const { page, studio, field, shelf, pillsOn } = await openStudio()
  await studio.getByRole('radio', { name: 'KPI' }).click()
  await field('Amount').dblclick()
  await field('Plan').dragTo(shelf('Comparison'))
  const card = studio.getByRole('article')
  // The amounts add up to 600 × 601 / 2 = 180,300 and the plan to 600 × 200 = 120,000, so the
  // figure lies 50.25% above it.
  await card.getByText('+50.2%').waitFor()
  await card.getByRole('button').click()
  await page.keyboard.type('Takings\n')
  expect(await pillsOn('Primary Value')).toEqual(['Takings'])
  // The focus is back on the name, so Enter opens it again. A blank name then gives way to the
  // computed one.
  await page.keyboard.press('Enter')
  await page.keyboard.type(' \n')
  expect(await pillsOn('Primary Value')).toEqual(['SUM(Amount)'])
})

test('a pivot folds its groups, exports what is open, and draws only the columns in sight', async () => {
  const { page, studio, button, field, shelf } = await openStudio('New Pivot View')
  for (const name of ['Area', 'Channel', 'Amount']) await field(name).dblclick()
  await button('East').click()
  // Two areas, and the two channels of the one that is open, make 4. The export below counts 5,
  // which fits these and the Grand Total.
  await studio.getByText('4 summary rows from 600 records').waitFor()
  expect(await studio.getByRole('row').last().textContent()).toBe('Grand Total180,300')
  await button('Export XLSX / CSV').click()
  await page
    .getByRole('dialog')
    .getByText(/5 rows/)
    .first()
    .waitFor()
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()

  await field('Ticket').dragTo(shelf('Columns'))
  await studio.getByRole('columnheader', { name: 'Ticket 1', exact: true }).waitFor()
  // Ticket has 600 different values, so 600 columns exist while fewer than 20 headers are in the
  // page.
  expect(await studio.getByRole('columnheader').count()).toBeLessThan(20)
  // The totals stay in sight while the other columns scroll.
  await studio.getByRole('columnheader', { name: 'Row Total' }).hover()
  // The wheel turns what is under the mouse, hence the hover. The distance is far more than needed
  // and stops at the end. Sorted as text, Ticket 99 would be last and Ticket 600 not drawn there.
  await page.mouse.wheel(1_000_000, 0)
  await studio.getByRole('columnheader', { name: 'Ticket 600' }).waitFor()
})

test('a result is stored with the statement that gave it, not with what was typed since', async () => {
  const page = await openDatabase(SALES)
  await page.getByRole('button', { name: 'New SQL Query' }).first().click()
  const editor = page.getByRole('region', { name: 'SQL Editor' }).getByRole('textbox')
  await editor.fill('SELECT Area, Amount FROM Sales')
  await page.keyboard.press('Control+Enter')
  // The button shows that the result is in. What is typed next is never run, so the result still
  // belongs to the first statement.
  await page.getByRole('button', { name: 'Visualize' }).waitFor()
  await editor.fill('SELECT nonsense')
  await page.getByRole('button', { name: 'New tab options' }).click()
  await page.getByRole('menuitem', { name: 'New Chart / Map' }).click()
  await page.getByRole('button', { name: 'Select Data Source' }).click()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'Save*' }).click()
  await page.getByText(/^Saved insight/).waitFor()
  const sources = await page.evaluate(async () => {
    const [connection] = await window.workbench.connections.list()
    return (await window.workbench.insights.list(connection?.id ?? '')).map(({ source }) => source)
  })
  expect(sources).toMatchObject([{ sql: 'SELECT Area, Amount FROM Sales' }])
})

test('a threshold that is being typed drags no other along', async () => {
  const page = await openDatabase(SALES)
  await page.evaluate(async () => {
    const [connection] = await window.workbench.connections.list()
    await window.workbench.insights.save({
      connectionId: connection?.id ?? '',
      name: 'Goals',
      visualType: 'scorecard',
      source: { kind: 'sql', sql: 'SELECT * FROM Sales' },
      encoding: { y: [{ field: 'Amount' }] },
      filters: [],
    })
  })
  await page.reload()
  await page
    .getByRole('navigation', { name: 'Workspace' })
    .getByRole('button', { name: 'Shop', exact: true })
    .click()
  await page.getByRole('button', { name: 'Goals' }).first().dblclick()
  await page.getByRole('combobox', { name: 'Threshold Preset' }).click()
  await page.getByRole('option', { name: 'Custom Thresholds…' }).click()
  const box = (name: string) => page.getByRole('spinbutton', { name })
  await box('On Track %').clear()
  // On the way to 90 the box holds 9, less than the 80 of At Risk. Taking that over at once would
  // pull At Risk down to 9.
  await page.keyboard.type('90\n')
  expect([await box('On Track %').inputValue(), await box('At Risk %').inputValue()]).toEqual(['90', '80'])
  await box('At Risk %').fill('120')
  // Leaving the box settles the value: 120 is above On Track, so it's cut to 90.
  await box('At Risk %').blur()
  expect(await box('At Risk %').inputValue()).toBe('90')
})

test('of a thousand fields only those in sight are drawn, and the keys reach the last', async () => {
  const columns = Array.from({ length: 1000 }, (_, at) => `${at}.5 AS Figure${at}`)
  // An array in a template is joined with commas, which gives '0.5 AS Figure0,1.5 AS Figure1' and
  // so on.
  const page = await openDatabase(`CREATE TABLE Wide AS SELECT ${columns}`)
  await page.getByRole('main').getByRole('button', { name: 'New Insight' }).first().click()
  const studio = page.getByRole('region', { name: 'Vuzuveru' })
  await studio.getByRole('button', { name: /^Wide/ }).click()
  const pane = studio.getByRole('complementary', { name: 'Data Fields' })
  // The last field isn't in the page yet, so End has to draw it before it can take the focus.
  await pane.getByRole('button', { name: 'Figure1', exact: true }).press('End')
  await pane.locator('[aria-label=Figure999]:focus').waitFor()
  expect(await pane.getByRole('listitem').count()).toBeLessThan(50)

  await studio.getByRole('button', { name: 'Choose field for Tooltip' }).click()
  await page.getByRole('dialog').locator(':focus').press('End')
  await page.keyboard.press('Enter')
  await studio.getByRole('group', { name: 'Tooltip' }).getByText('Figure999').waitFor()
})

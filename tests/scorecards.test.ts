/*
 * Checks how a saved scorecard is scored, filtered, annotated and drawn, alone and as a dashboard
 * tile. openScorecard stores an insight through the page's workbench interface, reloads and opens
 * it from the workspace list, so the tests start from stored data and not from a dialog. Most
 * tests share the NAMED bindings over the Goals table, whose figures are chosen so that each
 * metric ends up with a different status. The Ones table serves the tests about size. Calling
 * reopen again shows what was really saved, because the reload discards everything held only in
 * the page.
 */
import { expect, test } from 'vitest'
import type { InsightRecordInput } from '@/shared/insights/insightRecord'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { metricOf, tableOf } from '@/shared/insights/testing/testMetrics'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

/**
 * Revenue has two rows that add up to 120 of 100, constructor reaches 85% and Uptime 50%. The
 * perspective is written in two cases and once left NULL, to test the grouping. The name
 * constructor is also a property that every plain JavaScript object inherits, so a careless lookup
 * by metric name would find a function. Ones has 12,000 rows of 1, so its sum equals its row
 * count.
 */
const GOALS = `
  CREATE TABLE Goals (Metric TEXT, Perspective TEXT, Team TEXT, Actual REAL, Target REAL);
  INSERT INTO Goals VALUES ('Revenue', 'financial', 'North', 70.5, 50), ('Revenue', 'financial', 'South', 49.5, 50),
    ('constructor', 'Financial', 'North', 85, 100), ('Uptime', NULL, 'North', 50, 100);
  CREATE TABLE Ones AS
  WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 12000) SELECT 'KPI ' || i AS Name, 1 AS amount FROM n`

const NAMED = normalizeScorecardConfig({
  singleQueryBindings: {
    metricField: 'Metric',
    actualField: 'Actual',
    targetField: 'Target',
    groupField: 'Perspective',
  },
})

const openScorecard = async (insight: Partial<InsightRecordInput>) => {
  const page = await openDatabase(GOALS)
  // The given insight is spread last, so a test can replace the source or even the visual type.
  // The connection id is left out because it is known only inside the page.
  const input: Omit<InsightRecordInput, 'connectionId'> = {
    name: 'Company goals',
    visualType: 'scorecard',
    source: { kind: 'sql', sql: 'SELECT * FROM Goals' },
    encoding: { y: [] },
    filters: [],
    ...insight,
  }
  // The function runs in the page, where variables of the test don't exist, so input is handed
  // over as an argument. An empty connection list gives an empty id instead of an exception.
  await page.evaluate(async (input) => {
    const [{ id: connectionId = '' } = {}] = await window.workbench.connections.list()
    await window.workbench.insights.save({ ...input, connectionId })
  }, input)
  const hub = page.getByRole('navigation', { name: 'Workspace' })
  const reopen = async () => {
    await page.reload()
    await hub.getByRole('button', { name: 'Shop', exact: true }).click()
    await page.getByRole('button', { name: 'Company goals' }).first().dblclick()
    // Either name means that the scorecard has been drawn, with or without a score, so the tests
    // can read it from here on.
    await page.getByRole('img', { name: /Health Score|No scored metrics/ }).waitFor()
  }
  await reopen()
  return {
    page,
    reopen,
    button: (name: string) => page.getByRole('button', { name, exact: true }),
    metric: (name: string) => page.getByRole('article', { name, exact: true }),
    // Lists the innermost articles only: a dashboard tile that is itself an article around the
    // metrics is left out. It reads what is there at that moment, so callers poll when a change
    // may take time.
    shown: () =>
      page
        .getByRole('article')
        .filter({ hasNot: page.getByRole('article') })
        .evaluateAll((rows) => rows.map((row) => row.ariaLabel)),
  }
}

test('metrics are filtered and folded, and a note written from the keyboard is saved', async () => {
  const { page, reopen, button, metric, shown } = await openScorecard({ scorecardConfig: NAMED })
  // The 71 fits a mean of the perspectives with each metric capped at 100%: financial gives (100 +
  // 85) / 2 = 92.5, General gives 50, and their mean is 71.25.
  await page.getByRole('img', { name: 'Composite Scorecard Health Score 71 out of 100, Off Track' }).waitFor()
  await button('1 At Risk').click()
  expect(await shown()).toEqual(['constructor'])
  // A second click takes the status filter back. Then General is folded, which hides Uptime, and
  // the fold must outlast the change to cards.
  await button('1 At Risk').click()
  await button('General').click()
  await page
    .getByRole('radiogroup', { name: 'Scorecard layout' })
    .getByRole('radio', { name: 'Cards' })
    .click()
  expect(await shown()).toEqual(['Revenue', 'constructor'])

  await button('constructor').press('Enter')
  await button('Add Owner & Note').press('Enter')
  // Nothing is clicked first, so opening the form has to put the focus in the owner field. The
  // spaces around the name must be trimmed: the check below expects the initials AB directly
  // before it.
  await page.keyboard.type(' Ada Byron ')
  await page.keyboard.press('Tab')
  await page.keyboard.type('Late shipment')
  await button('Save Note').press('Enter')
  await page.keyboard.press('ControlOrMeta+S')
  // The page is reloaded next, so saving has to be finished by then or the note would be lost.
  await button('Save').waitFor()
  await reopen()
  await metric('constructor').getByText('85.0%').click()
  expect(await metric('constructor').textContent()).toMatch(/ABAda Byron.*Late shipment/)
  await page.keyboard.press('Escape')
  await button('Edit Owner & Note').waitFor({ state: 'detached' })
})

// Turning the direction round swaps the outcome: Revenue with 120 of 100 falls from Exceeded to At
// Risk, and Uptime with 50 of 100 becomes Exceeded. One choice covers both rows.
test('the user says which direction is good for all rows', async () => {
  const { page, metric } = await openScorecard({ scorecardConfig: NAMED })
  await metric('Revenue').getByText('Exceeded').waitFor()
  await page.getByRole('combobox', { name: 'Goal Direction (Polarity)' }).click()
  await page.getByRole('option', { name: 'Lower is better' }).click()
  await metric('Revenue').getByText('At Risk').waitFor()
  await metric('Uptime').getByText('Exceeded').waitFor()
})

test('a note is kept when its writer turns to something else, and dropped by Cancel', async () => {
  const { page, button, metric } = await openScorecard({ scorecardConfig: NAMED })
  await button('Uptime').click()
  await button('Add Owner & Note').click()
  await page.keyboard.type('Ada')
  await page.getByText('Check-In Note').click()
  await page.keyboard.type('Late')
  // Leaves the tab without pressing Save Note. The owner and the note typed so far must both be
  // there on return.
  await page.getByRole('tab', { name: 'Overview' }).click()
  await page.getByRole('tab', { name: 'Company goals' }).click()
  await metric('Uptime').getByText('Ada').waitFor()

  await button('Uptime').click()
  await metric('Uptime').getByText('Late').waitFor()
  await button('Edit Owner & Note').click()
  await page.keyboard.type('!')
  await button('Cancel').click()
  await button('Edit Owner & Note').click()
  // If Cancel had kept the exclamation mark, the owner would end up as Ada!? and not Ada?. The
  // form is still open when the save shortcut is pressed, so that must take in the draft too.
  await page.keyboard.type('?')
  await page.keyboard.press('ControlOrMeta+S')
  await button('Save').waitFor()
  expect(await metric('Uptime').textContent()).toContain('Ada?')
})

test('"Explain" opens a tree of the metric\'s own figure', async () => {
  const { page, button, metric } = await openScorecard({ scorecardConfig: NAMED })
  await metric('Revenue').getByRole('button', { name: 'Explain' }).click()
  await page.getByRole('tab', { name: 'Explain: Revenue' }).waitFor()
  await button('Metric: Revenue').waitFor()
  // 70.5 + 49.5 over both teams. The exact match keeps a longer text such as 120% from passing.
  await page.getByText('120', { exact: true }).first().waitFor()
})

test('a table of any size is summed up, rows that were cut get no status, and what failed is tried again', async () => {
  const cut = { kind: 'primary_dataset', valueField: 'amount' } as const
  // Large reads its table itself and sums all 12,000 rows, untouched by the limit of 5,000 on the
  // source. Cut uses the limited rows, so its sum would be wrong to score. Late names a table that
  // doesn't exist until the test creates it before Retry.
  const metrics = [
    metricOf('Large', tableOf('Ones')),
    metricOf('Cut', cut),
    metricOf('Late', tableOf('Later')),
  ]
  const { page, button, metric } = await openScorecard({
    source: { kind: 'sql', sql: 'SELECT * FROM Ones', maxRows: 5000 },
    scorecardConfig: normalizeScorecardConfig({ mode: 'multi_metric', metrics }),
  })
  await expect.poll(() => metric('Large').textContent()).toMatch(/12K.*Exc/)
  expect(await metric('Cut').textContent()).toMatch(/First 5,000 rows.*Not Scored/)
  expect(await metric('Late').textContent()).toContain('no such table')
  await page.evaluate(async () => {
    const [{ id: connectionId = '' } = {}] = await window.workbench.connections.list()
    await window.workbench.query.execute({ connectionId, sql: 'CREATE TABLE Later AS SELECT 97 AS amount' })
  })
  await button('Retry').click()
  await metric('Late').getByText('97').waitFor()

  await button('Late').click()
  await button('Source SQL').click()
  await expect.poll(() => page.locator('.cm-content').innerText()).toBe('SELECT *\nFROM Later\nLIMIT 500;')
})

test('thousands of metrics are drawn as far as they are scrolled', async () => {
  const { page, metric } = await openScorecard({
    source: { kind: 'sql', sql: 'SELECT * FROM Ones' },
    scorecardConfig: normalizeScorecardConfig({
      singleQueryBindings: { metricField: 'Name', actualField: 'amount' },
    }),
  })
  expect(await page.getByRole('article').count()).toBeLessThan(100)
  // Playwright can scroll only to an element that exists, so KPI 60 must be among the fewer than
  // 100 drawn at first. Its successor has to be there after the scroll.
  await metric('KPI 60').scrollIntoViewIfNeeded()
  await metric('KPI 61').waitFor()
})

test("a perspective's filter narrows its tile, also for blank cells, and is taken back", async () => {
  const source = { kind: 'sql', sql: 'SELECT * FROM Goals' } as const
  const layout = { colSpan: 12, rowSpan: 2, order: 0 } as const
  const { page, shown } = await openScorecard({
    visualType: 'dashboard',
    tiles: [
      {
        id: 't',
        title: 'Goals',
        visualType: 'scorecard',
        source,
        encoding: { y: [] },
        filters: [],
        layout,
        crossFilterSource: true,
        crossFilterTarget: true,
        scorecardConfig: NAMED,
      },
    ],
  })
  const filter = (name: string) => page.getByTitle(`Filter dashboard by ${name}`).click()
  // General stands for the NULL perspective of Uptime, so the filter has to match blank cells and
  // not the word. The second click removes it. The financial filter then finds both spellings,
  // Revenue's and constructor's.
  await filter('General')
  await expect.poll(shown).toEqual(['Uptime'])
  await filter('General')
  await filter('financial')
  await expect.poll(shown).toEqual(['Revenue', 'constructor'])
})

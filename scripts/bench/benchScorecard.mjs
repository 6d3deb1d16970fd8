import { openConnection, saveInsight } from './connections.mjs'
import { findShortest } from './findShortest.mjs'
import { importSource } from './importSource.mjs'

const ROWS = 100_000
const MS_PER_DAY = 86_400_000

/**
 * Each with a period, the period before it, a target that follows from that, and a trend.
 * @param {number} count
 */
const makeMetrics = (count) =>
  Array.from({ length: count }, (_, index) => ({
    id: `metric-${index}`,
    name: `Metric ${index}`,
    actualSource: {
      kind: 'primary_dataset',
      valueField: index % 2 ? 'amount' : 'items',
      dateField: 'day',
      dateWindow: { dateField: 'day', preset: 'ytd' },
    },
    priorBinding: { kind: 'previous_period', dateField: 'day', preset: 'ytd' },
    targetBinding: { kind: 'prior_percent', deltaPercent: 5 },
  }))

/**
 * Milliseconds that the engine alone takes to evaluate a scorecard over rows that it hasn't seen.
 * @param {string} folder
 */
export const benchScorecard = async (folder) => {
  const { buildScorecardResult } = await importSource(
    'src/shared/insights/engine/scorecard/buildScorecardResult.ts',
    folder,
  )
  const rows = Array.from({ length: ROWS }, (_, index) => ({
    day: new Date(Date.UTC(2022, 0, 1) + (index % 1000) * MS_PER_DAY).toISOString(),
    amount: index / 7,
    items: index % 9,
  }))
  return findShortest(() => {
    const began = performance.now()
    buildScorecardResult({ rows: [...rows], config: { mode: 'multi_metric', metrics: makeMetrics(20) } })
    return performance.now() - began
  })
}

const watchFrames = () => {
  const page = /** @type {any} */ (globalThis)
  page.longestFrame = 0
  let last = performance.now()
  const look = () => {
    const now = performance.now()
    page.longestFrame = Math.max(page.longestFrame, now - last)
    last = now
    page.requestAnimationFrame(look)
  }
  look()
}

/**
 * The longest frame while a scorecard of 100 metrics over 100,000 rows is opened, in milliseconds. Uses the connection
 * "Bench".
 * @param {import('playwright-core').Page} page
 */
export const benchOpenedScorecard = async (page) => {
  const connectionId = await page.evaluate(async () => {
    const profiles = await /** @type {any} */ (globalThis).workbench.connections.list()
    return profiles.find((/** @type {{ name: string }} */ { name }) => name === 'Bench').id
  })
  await saveInsight(page, {
    connectionId,
    name: 'Hundred goals',
    visualType: 'scorecard',
    source: { kind: 'sql', sql: 'SELECT * FROM orders', maxRows: 0 },
    encoding: { y: [] },
    filters: [],
    scorecardConfig: { mode: 'multi_metric', metrics: makeMetrics(100) },
  })
  return findShortest(async () => {
    await openConnection(page, 'Bench')
    const insight = page.getByRole('button', { name: 'Hundred goals' }).first()
    await insight.waitFor()
    await page.evaluate(watchFrames)
    await insight.dblclick()
    await page.getByText('Metric 0', { exact: true }).first().waitFor()
    return page.evaluate(() => /** @type {any} */ (globalThis).longestFrame)
  })
}

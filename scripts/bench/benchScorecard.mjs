import { findShortest } from './findShortest.mjs'
import { importSource } from './importSource.mjs'

const ROWS = 100_000
const MS_PER_DAY = 86_400_000

/** Each with a period, the period before it, a target that follows from that, and a trend. */
const metrics = Array.from({ length: 20 }, (_, index) => ({
  id: `metric-${index}`,
  actualSource: {
    kind: 'primary_dataset',
    valueField: index % 2 ? 'amount' : 'units',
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
    units: index % 9,
  }))
  return findShortest(() => {
    const began = performance.now()
    buildScorecardResult({ rows: [...rows], config: { mode: 'multi_metric', metrics } })
    return performance.now() - began
  })
}

/*
 * Checks both metric actions by what they leave behind: open tabs, toasts and the draft in the
 * store. Each test starts a fresh workbench, puts a draft in the insights store and gets its
 * metrics from `buildScorecardResult`, as the handlers expect results and not definitions.
 */
import { expect, test } from 'vitest'
import { newDraft } from '@/frontend/insights/drafts/newDraft'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { startWorkbench, tabTitles, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { buildScorecardResult } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardMetricSource } from '@/shared/insights/scorecard/scorecardMetricSource'
import { metricOf, tableOf } from '@/shared/insights/testing/testMetrics'
import { handleDrillScorecardMetric, handleViewScorecardSourceSql } from './metricActions'

/**
 * Must match the app's message word for word, as toasts are compared by their whole text.
 */
const NO_SQL = 'No data source is selected, so there is no SQL to open.'

// Each case pairs a source with the tabs and toasts that it must lead to. Both lists are compared
// in full, so a stray toast beside the right tab fails too.
test.each<[ScorecardMetricSource, { tabs: string[]; toasts: string[] }]>([
  [tableOf('sales'), { tabs: ['Takings'], toasts: [] }],
  [
    { kind: 'primary_dataset', valueField: 'amount' },
    { tabs: [], toasts: [NO_SQL] },
  ],
  [
    { kind: 'worksheet_cell', worksheetId: 'w', worksheetNameSnapshot: 'Plan', cellA1: 'B2' },
    { tabs: [], toasts: ['Linked worksheet "Plan" was not found.'] },
  ],
])('the source of a metric is opened, or said to be missing: %j', (source, { tabs, toasts }) => {
  startWorkbench()
  const scorecardConfig = normalizeScorecardConfig({
    mode: 'multi_metric',
    metrics: [metricOf('Takings', source)],
  })
  useInsightsStore.setState({
    draft: newDraft({
      connectionId: 'a',
      name: 'Goals',
      visualType: 'scorecard',
      source: { kind: 'sql', sql: '' },
      encoding: { y: [] },
      scorecardConfig,
    }),
  })
  // Empty rows are enough here, because opening a source depends on the metric's definition and
  // not on its figure.
  for (const metric of buildScorecardResult({ rows: [], config: scorecardConfig }).flatMetrics)
    handleViewScorecardSourceSql(metric)
  expect(tabTitles()).toEqual(tabs)
  expect(toastTexts()).toEqual(toasts)
})

test("a metric in a dashboard's tile is explained from the rows of the tile", async () => {
  startWorkbench()
  const scorecardConfig = normalizeScorecardConfig({
    mode: 'multi_metric',
    metrics: [metricOf('Takings', { kind: 'primary_dataset', valueField: 'amount' })],
  })
  const source = { kind: 'sql', sql: 'SELECT * FROM sales' } as const
  const insight = newDraft({
    connectionId: 'a',
    name: 'Tile',
    visualType: 'scorecard',
    source,
    scorecardConfig,
  })
  // The store holds the dashboard while the tile is passed as an argument, so the handler must not
  // fall back on the studio's draft.
  useInsightsStore.setState({ draft: newDraft({ ...insight, name: 'Board', visualType: 'dashboard' }) })
  const rows = [{ amount: 5 }]
  const [metric] = buildScorecardResult({ rows, config: scorecardConfig }).flatMetrics
  // The guard is for the type checker. If there were no metric, the draft would still be called
  // Board and the check below would fail.
  if (metric) await handleDrillScorecardMetric(metric, { insight, rows, fields: [] })
  // Opening the view replaces the store's draft, which is why the tree is found there. It needs no
  // classified fields to be built.
  expect(useInsightsStore.getState().draft).toMatchObject({
    name: 'Explain: Takings',
    visualType: 'decomp',
    source,
  })
})

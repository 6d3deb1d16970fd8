/*
 * Supplies a scorecard in the studio with its sources, loading state and handlers, and keeps those
 * sources up to date. On each render it plans which sources still have to be fetched, and an
 * effect asks the store for them when that demand changes. The results return through the store
 * and feed the next plan.
 */
import { useLayoutEffect } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { ScorecardHost } from '@/frontend/insights/visuals/visual'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { buildScorecardExecutionPlan } from '@/shared/insights/engine/scorecard/sourcePlan'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { buildStarterScorecardConfig } from '@/shared/insights/starters/buildStarterScorecardConfig'
import { openScorecardDialog, SCORECARD_TOOLS } from './scorecardDialog'
import { withMetricActions } from './withMetricActions'

/**
 * Reads the store on the click, so it needs no subscription. `mode` comes last to override the one
 * in the starter config.
 */
const handleBindSingleQueryScorecard = () => {
  const { draft, classifiedFields, updateScorecardConfig } = useInsightsStore.getState()
  updateScorecardConfig({
    ...buildStarterScorecardConfig(classifiedFields, draft?.scorecardConfig),
    mode: 'single_query',
  })
}

/** What the studio gives a scorecard. It fetches the sources that the metrics come to need. */
export const useScorecardHost = ({ visualType, scorecardConfig }: InsightRecord): ScorecardHost => {
  const sources = useInsightsStore((state) => state.scorecardSources)
  const isLoading = useInsightsStore((state) => state.scorecardSourcesLoading)
  const rowsTruncated = useInsightsStore((state) => state.dataset?.truncated)
  const homeId = useInsightsStore((state) => state.homeId)
  const refresh = useInsightsStore((state) => state.refreshScorecardSources)
  const dialect = useWorkbenchStore((state) => state.catalog?.dialect)

  const jobs = visualType === 'scorecard' ? buildScorecardExecutionPlan(scorecardConfig, sources) : []
  // A string compares by content, while a new array on each render would start the effect every
  // time. The home is part of it, so the same jobs under another home are requested again.
  const demand = jobs.length > 0 && JSON.stringify([homeId, jobs.map(({ jobKey }) => jobKey)])
  useLayoutEffect(() => {
    if (demand) void refresh(dialect)
  }, [demand, dialect, refresh])

  return {
    ...SCORECARD_TOOLS,
    sources,
    isLoading,
    rowsTruncated,
    onEditMetric: (metric) => openScorecardDialog({ kind: 'metric', metric }),
    onBindSingleQuery: handleBindSingleQueryScorecard,
    // Forced, because the demand may be unchanged after a failure and the effect wouldn't run
    // again.
    onRetrySource: () => refresh(dialect, { force: true }),
    onDrillMetric: (metric) =>
      withMetricActions(({ handleDrillScorecardMetric }) => handleDrillScorecardMetric(metric)),
    onViewSourceSql: (metric) =>
      withMetricActions(({ handleViewScorecardSourceSql }) => handleViewScorecardSourceSql(metric)),
  }
}

import type { InsightsState } from '@/frontend/insights/insightsStore'
import { buildScorecardExecutionPlan } from '@/shared/insights/engine/scorecard/sourcePlan'

interface RefreshState {
  isRefreshing: boolean
  /** Of its oldest rows; null while it has none. */
  lastRefreshedAt: string | null
  lastError: string | null
}

const findScorecardError = ({ draft, scorecardSources }: InsightsState): string | undefined =>
  (draft?.tiles ?? [draft])
    .flatMap((shown) =>
      shown?.visualType === 'scorecard' ? buildScorecardExecutionPlan(shown.scorecardConfig) : [],
    )
    .map(({ jobKey }) => scorecardSources[jobKey])
    .find((result) => result?.ok === false)?.error

/** How fresh the item on screen is. Read from its own rows, so that no other item's refresh can speak for it. */
export const readRefreshState = (insights: InsightsState): RefreshState => {
  const { draft, tileDatasets, dataset, datasetLoading, datasetError } = insights
  const loads = draft?.tiles
    ? draft.tiles.flatMap(({ id }) => tileDatasets[id] ?? [])
    : [{ dataset, loading: datasetLoading, error: datasetError }]
  return {
    isRefreshing: insights.scorecardSourcesLoading || loads.some(({ loading }) => loading),
    lastRefreshedAt: loads.flatMap((load) => load.dataset?.loadedAt ?? []).sort()[0] ?? null,
    lastError: loads.find(({ error }) => error)?.error ?? findScorecardError(insights) ?? null,
  }
}

/** The local hour and minute; empty for what is no time. */
export const formatWallboardClock = (time: string | null): string => {
  const date = new Date(time ?? '')
  if (Number.isNaN(date.getTime())) return ''
  return [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':')
}

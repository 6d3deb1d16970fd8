import { findScorecardError } from '@/frontend/insights/findScorecardError'
import type { InsightsState } from '@/frontend/insights/insightsStore'

interface RefreshState {
  isRefreshing: boolean
  /** Of its oldest rows; null while it has none. */
  lastRefreshedAt: string | null
  lastError: string | null
}

const findMetricError = ({ draft, scorecardSources }: InsightsState): string | undefined =>
  draft
    ? (draft.tiles ?? [draft]).map((shown) => findScorecardError(shown, scorecardSources)).find(Boolean)
    : undefined

/** How fresh the item on screen is. Read from its own rows, so that no other item's refresh can speak for it. */
export const readRefreshState = (insights: InsightsState): RefreshState => {
  const { draft, tileDatasets, dataset, datasetLoading, datasetError } = insights
  const loads = draft?.tiles
    ? draft.tiles.flatMap(({ id }) => tileDatasets[id] ?? [])
    : [{ dataset, loading: datasetLoading, error: datasetError }]
  return {
    isRefreshing: insights.scorecardSourcesLoading || loads.some(({ loading }) => loading),
    lastRefreshedAt: loads.flatMap((load) => load.dataset?.loadedAt ?? []).sort()[0] ?? null,
    lastError: loads.find(({ error }) => error)?.error ?? findMetricError(insights) ?? null,
  }
}

/** The local hour and minute; empty for what is no time. */
export const formatWallboardClock = (time: string | null): string => {
  const date = new Date(time ?? '')
  if (Number.isNaN(date.getTime())) return ''
  return [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':')
}

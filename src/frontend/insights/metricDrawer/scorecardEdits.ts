/*
 * Applies edits to the scorecard config in the insights store's draft. Each edit reads the current
 * config through `readConfig`, builds a new list and hands `updateScorecardConfig` only the keys
 * it sets, so nothing is kept here between calls. Saving a metric also refreshes the sources.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import { makeId } from './metricForm'

const readConfig = () => normalizeScorecardConfig(useInsightsStore.getState().draft?.scorecardConfig)

/** Replaces the metric with the same id, or adds the metric at the end. */
export const saveMetric = (metric: ScorecardMetric): void => {
  const { updateScorecardConfig, refreshScorecardSources } = useInsightsStore.getState()
  const { metrics = [] } = readConfig()
  // An unknown id gives -1 and the metric is appended; otherwise `with` copies the list, and the
  // metric keeps its position.
  const index = metrics.findIndex(({ id }) => id === metric.id)
  updateScorecardConfig({
    mode: 'multi_metric',
    metrics: index < 0 ? [...metrics, metric] : metrics.with(index, metric),
  })
  // Comes after the update and isn't awaited, so the caller goes on without its outcome.
  void refreshScorecardSources(useWorkbenchStore.getState().catalog?.dialect, { force: true })
}

export const deleteMetric = (metricId: string): void => {
  const metrics = readConfig().metrics?.filter(({ id }) => id !== metricId)
  useInsightsStore.getState().updateScorecardConfig({ metrics })
}

/** Adds the perspective at once, even if the metric is never saved. Returns its id. */
export const addPerspective = (name: string, weight: number | null): string => {
  // With two perspectives present, the new one gets `accentSlot` 2.
  const { perspectives = [] } = readConfig()
  const perspective = {
    id: makeId('persp'),
    name,
    weight: weight !== null && weight >= 0 ? weight : 1,
    accentSlot: perspectives.length,
  }
  useInsightsStore.getState().updateScorecardConfig({ perspectives: [...perspectives, perspective] })
  return perspective.id
}

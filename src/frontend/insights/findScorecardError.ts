import {
  buildScorecardExecutionPlan,
  type ScorecardSources,
} from '@/shared/insights/engine/scorecard/sourcePlan'
import type { VisualSettings } from './visuals/visualPatch'

/** Why a scorecard's figures are missing or old, as far as the sources of its metrics tell. */
export const findScorecardError = (settings: VisualSettings, sources: ScorecardSources): string | undefined =>
  (settings.visualType === 'scorecard' ? buildScorecardExecutionPlan(settings.scorecardConfig) : [])
    .flatMap(({ jobKey }) => sources[jobKey] ?? [])
    .map((result) => (result.ok ? result.refreshError : result.error))
    .find(Boolean)

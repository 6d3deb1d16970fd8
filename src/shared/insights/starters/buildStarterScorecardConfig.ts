/*
 * Decides which of two modes a scorecard starts in. Complete settings are only normalized; failing
 * that, detected column bindings give a single-query card, and without them a multi-metric card is
 * set up. Each path ends in normalizeScorecardConfig.
 */
import { autoDetectScorecardBindings } from '@/shared/insights/engine/scorecard/autoDetectScorecardBindings'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardConfig, ScorecardPerspective } from '@/shared/insights/scorecard/scorecardConfig'

export const STARTER_PERSPECTIVES: ScorecardPerspective[] = [
  { id: 'persp-financial', name: 'Financial', weight: 1, accentSlot: 0 },
  { id: 'persp-operations', name: 'Operations', weight: 1, accentSlot: 2 },
]

/** Keeps settings that work. Otherwise takes columns that look like metrics, or starts without metrics. */
export const buildStarterScorecardConfig = (
  classifiedFields: ClassifiedField[],
  existing: Partial<ScorecardConfig> = {},
): ScorecardConfig => {
  const { mode, metrics = [], perspectives = [], singleQueryBindings: bound } = existing
  // A single query needs both a metric and an actual field. Only their presence counts, not
  // whether the columns exist.
  const works =
    mode === 'multi_metric' ? metrics.length > 0 : Boolean(bound?.metricField && bound.actualField)
  if (mode && works) return normalizeScorecardConfig(existing)

  const singleQueryBindings = autoDetectScorecardBindings(classifiedFields)
  if (singleQueryBindings) {
    // This also turns a multi-metric card without metrics into a single-query one, keeping its
    // other settings.
    return normalizeScorecardConfig({ ...existing, mode: 'single_query', singleQueryBindings })
  }
  return normalizeScorecardConfig({
    ...existing,
    mode: 'multi_metric',
    perspectives: perspectives.length > 0 ? perspectives : STARTER_PERSPECTIVES,
    metrics,
  })
}

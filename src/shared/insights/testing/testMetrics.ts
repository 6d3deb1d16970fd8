/*
 * Builds scorecard metrics and the table and saved-query sources to feed them, with fixed defaults
 * so that a test spells out only what matters to it.
 */
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type { ScorecardMetricSource } from '@/shared/insights/scorecard/scorecardMetricSource'

/** A metric whose id is its name, with the target 100. */
export const metricOf = (
  name: string,
  actualSource: ScorecardMetricSource,
  more: Partial<ScorecardMetric> = {},
): ScorecardMetric => ({
  id: name,
  name,
  weight: 1,
  enabled: true,
  polarity: 'higher_better',
  actualSource,
  targetBinding: { kind: 'static', value: 100 },
  ...more,
})

export const tableOf = (tableName: string) =>
  ({ kind: 'table', schema: 'main', tableName, valueField: 'amount' }) as const

/**
 * The id doubles as the name snapshot; the literal types keep kind usable as a discriminant.
 */
export const queryOf = (savedQueryId: string, sqlSnapshot: string) =>
  ({
    kind: 'saved_query',
    savedQueryId,
    nameSnapshot: savedQueryId,
    sqlSnapshot,
    valueField: 'amount',
  }) as const

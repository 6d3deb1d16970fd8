/*
 * Describes one metric of a scorecard as plain data: where its actual value comes from, what it is
 * compared with and how it is shown. Apart from one runtime list the code is types, so nothing
 * here checks a stored metric.
 */
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type {
  ScorecardPriorBinding,
  ScorecardTargetBinding,
  ScorecardTrendBinding,
} from './scorecardBindings'
import type { ScorecardDrillTarget } from './scorecardDrillTarget'
import type { ScorecardMetricSource } from './scorecardMetricSource'
import type { ScorecardThresholds } from './scorecardThresholds'

/**
 * The type below is derived from this list, so a new polarity is added here alone.
 */
export const VALID_POLARITIES = ['higher_better', 'lower_better', 'target_band'] as const

/** Which direction is good. */
export type ScorecardPolarity = (typeof VALID_POLARITIES)[number]

/** One metric of a multi-metric scorecard. */
export interface ScorecardMetric {
  id: string
  name: string
  description?: string
  /** Absent or unknown: the "General" perspective. */
  perspectiveId?: string
  owner?: string
  note?: string
  weight: number
  enabled: boolean
  polarity: ScorecardPolarity
  actualSource: ScorecardMetricSource
  targetBinding: ScorecardTargetBinding
  priorBinding?: ScorecardPriorBinding
  trendBinding?: ScorecardTrendBinding
  format?: ValueFormat
  unitSuffix?: string
  thresholds?: ScorecardThresholds
  drillTarget?: ScorecardDrillTarget
}

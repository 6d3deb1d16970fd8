import type { Aggregation } from '@/shared/insights/aggregation'
import type { DateBucket } from '@/shared/insights/dateBucket'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type { ScorecardDrillTarget } from './scorecardDrillTarget'
import type { ScorecardPolarity } from './scorecardMetric'
import type { ScorecardThresholds } from './scorecardThresholds'

export const VALID_ROLLUPS = ['latest_period', 'sum_all', 'avg_all'] as const

type ScorecardPeriodRollup = (typeof VALID_ROLLUPS)[number]

/** Which columns of one dataset play which part: every row belongs to the metric it names. */
export interface ScorecardSingleQueryBindings {
  /** Empty while the binding is under construction, as `actualField`. */
  metricField: string
  actualField: string
  /** For actual, target and prior values. Absent: `SUM`. */
  actualAggregation?: Aggregation
  targetField?: string
  priorField?: string
  /** The column that names the perspective. */
  groupField?: string
  dateField?: string
  /** Absent: `latest_period` with a `dateField`, else `sum_all`. */
  periodRollup?: ScorecardPeriodRollup
  /** Absent: `month`. */
  sparklineGranularity?: DateBucket
  ownerField?: string
  noteField?: string
  unitField?: string
  polarityField?: string
  weightField?: string
  bandMinField?: string
  bandMaxField?: string
}

/** The user's adjustments of one metric that the data names. */
export interface ScorecardRowOverride {
  hidden?: boolean
  staticTarget?: number
  bandMin?: number
  bandMax?: number
  polarity?: ScorecardPolarity
  weight?: number
  format?: ValueFormat
  unitSuffix?: string
  owner?: string
  note?: string
  thresholds?: ScorecardThresholds
  drillTarget?: ScorecardDrillTarget
}

import type { Aggregation } from '@/shared/insights/aggregation'
import type { DateBucket } from '@/shared/insights/dateBucket'
import type { ScorecardCellRef, ScorecardMetricSource } from './scorecardMetricSource'
import type { ScorecardAnchorMode, ScorecardPeriodPreset } from './scorecardPeriod'

export type ScorecardTargetBinding =
  | { kind: 'none' }
  | { kind: 'static'; value: number; bandMin?: number; bandMax?: number }
  | PriorPercentTarget
  | (FieldBinding & { bandMinField?: string; bandMaxField?: string })
  | (CellBinding & { bandMinCellA1?: string; bandMaxCellA1?: string })

/** How the value that a metric is compared with over time is found. */
export type ScorecardPriorBinding =
  { kind: 'none' } | { kind: 'static'; value: number } | PreviousPeriodPrior | FieldBinding | CellBinding

/** How a metric's sparkline is built. */
export type ScorecardTrendBinding = DateTrend | ColumnsTrend

interface PriorPercentTarget {
  kind: 'prior_percent'
  /** The target is the prior value changed by this percentage. */
  deltaPercent: number
  /** A band of this percentage of the target on each side. */
  bandTolerancePercent?: number
}

/** The same measure over the window before. */
interface PreviousPeriodPrior {
  kind: 'previous_period'
  dateField: string
  preset: Exclude<ScorecardPeriodPreset, 'all_time'>
  /** Absent: `latest_data`. */
  anchorMode?: ScorecardAnchorMode
}

interface FieldBinding {
  kind: 'query_field'
  field: string
  /** Absent: `SUM`. */
  aggregation?: Aggregation
  /** Absent: the rows of the metric's actual value. */
  sourceOverride?: ScorecardMetricSource
}

interface CellBinding extends ScorecardCellRef {
  kind: 'worksheet_cell'
}

interface DateTrend {
  kind: 'date_field'
  dateField: string
  /** Absent: `month`. */
  granularity?: DateBucket
  /** Absent: 12. */
  maxPoints?: number
}

/** One point for each column. */
interface ColumnsTrend {
  kind: 'period_columns'
  columns: string[]
  labels?: string[]
}

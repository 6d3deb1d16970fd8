import type { FilterValue } from '@/shared/insights/insightFilter'
import type { ScorecardMode, ScorecardPerspective } from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type { ScorecardStatus } from '@/shared/insights/scorecard/scorecardStatus'
import type { ScorecardSparklinePoint } from './buildSparklineFromDateRows'
import type { MetricFigures } from './bulletGeometry'
import type { ScorecardMetricEvaluation } from './metricMath'
import type { ScorecardStatusCounts } from './statusTexts'

type Described = Pick<
  ScorecardMetric,
  | 'id'
  | 'name'
  | 'description'
  | 'weight'
  | 'owner'
  | 'note'
  | 'format'
  | 'unitSuffix'
  | 'drillTarget'
  | 'thresholds'
>

/** A metric as it was read from its sources, not judged yet. */
export interface MetricReading extends Described, MetricFigures {
  perspectiveId: string
  perspectiveName: string
  prior: number | null
  /** The same measure over the period that `prior` precedes. Absent: the actual value. */
  comparedWithPrior?: number | null
  sparkline: ScorecardSparklinePoint[]
  /** Only where metrics have sources of their own, as `error`. */
  sourceLabel?: string
  error?: string
  /** A row limit let only so many rows of a source through: the figures may be too small. */
  cutAtRows?: number
  /** Which values of its measure are no numbers. */
  leftOut?: string
  /** The selected fields that one of its sources lacks. */
  unfollowed?: string[]
}

export interface ScorecardMetricResult extends MetricReading, ScorecardMetricEvaluation {}

export type HealthStatus = Exclude<ScorecardStatus, 'exceeded' | 'error'>

export interface ScorecardPerspectiveResult extends ScorecardPerspective {
  score0to100: number | null
  scoreText: string
  status: HealthStatus
  statusCounts: ScorecardStatusCounts
  metrics: ScorecardMetricResult[]
  /** The cells of the group column that stand for it, as a filter names them. */
  groupValues?: FilterValue[]
}

export interface ScorecardResult {
  mode: ScorecardMode
  healthScore0to100: number | null
  healthScoreText: string
  healthStatus: HealthStatus
  totalMetrics: number
  scoredMetricCount: number
  statusCounts: ScorecardStatusCounts
  perspectives: ScorecardPerspectiveResult[]
  /** Perspective by perspective. */
  flatMetrics: ScorecardMetricResult[]
  periodLabel?: string
  /** Of the insight's own rows, after its filters and before. */
  filteredRowCount: number
  totalRowCount: number
}

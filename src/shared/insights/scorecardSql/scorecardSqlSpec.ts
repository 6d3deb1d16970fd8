import type { Aggregation } from '@/shared/insights/aggregation'
import type { ScorecardAnchorMode, ScorecardPeriodPreset } from '@/shared/insights/scorecard/scorecardPeriod'

/** What a scorecard's statement is written from. An optional name may also be blank. */
export type ScorecardSqlSpec =
  | { templateKind: 'period_over_period'; params: PeriodOverPeriodParams }
  | { templateKind: 'multi_metric_union'; params: MultiMetricUnionParams }
  | { templateKind: 'category_target_join'; params: CategoryTargetJoinParams }

/** Metrics of one table, each against the period before. */
export interface PeriodOverPeriodParams {
  schema?: string
  tableName: string
  dateColumn: string
  /** As the catalog has it. Absent: its values are days, or times without a zone. */
  dateType?: string
  preset: ScorecardPeriodPreset
  anchorMode?: ScorecardAnchorMode
  metrics: PeriodOverPeriodMetricSpec[]
  /** A row for each of twelve months takes the place of the comparison. */
  includeTrendRows?: boolean
  /** For every metric, and for the day on which the periods end. */
  filters?: ScorecardSqlFilter[]
}

export interface PeriodOverPeriodMetricSpec {
  metricName: string
  perspective?: string
  valueColumn: string
  /** The value column has a value in every row. */
  isAlwaysFilled?: boolean
  aggregation: Aggregation
  targetValue?: number
  filters?: ScorecardSqlFilter[]
}

/** Each metric from a table of its own. */
export interface MultiMetricUnionParams {
  metrics: UnionMetricSpec[]
}

export interface UnionMetricSpec extends PeriodOverPeriodMetricSpec {
  schema?: string
  tableName: string
  /** Wins over the period before. */
  priorValue?: number
  dateColumn?: string
  dateType?: string
  periodPreset?: ScorecardPeriodPreset
  anchorMode?: ScorecardAnchorMode
}

/** A metric for each key: facts against the rows of a table of targets. */
export interface CategoryTargetJoinParams {
  factSchema?: string
  factTable: string
  factKeyColumn: string
  factValueColumn: string
  isFactAlwaysFilled?: boolean
  factAggregation: Aggregation
  factDateColumn?: string
  factDateType?: string
  factPerspectiveColumn?: string
  factFilters?: ScorecardSqlFilter[]
  targetSchema?: string
  targetTable: string
  targetKeyColumn: string
  targetValueColumn: string
  targetMetricNameColumn?: string
  targetPerspectiveColumn?: string
  targetPriorColumn?: string
  /** With one, targets count for the days that the facts are taken from. */
  targetDateColumn?: string
  targetDateType?: string
  /** False lists the keys of the facts instead of those of the targets. */
  driveFromTargets?: boolean
  periodPreset?: ScorecardPeriodPreset
  anchorMode?: ScorecardAnchorMode
}

type ScorecardFilterOperator = 'eq' | 'neq' | 'gt' | 'gte' | 'lt' | 'lte' | 'in' | 'is_null' | 'is_not_null'

export type SqlLiteral = number | boolean | string

export interface ScorecardSqlFilter {
  column: string
  operator: ScorecardFilterOperator
  /** Without one, a comparison asks for NULL. */
  value?: SqlLiteral | null
  /** For `in`. */
  values?: SqlLiteral[]
}

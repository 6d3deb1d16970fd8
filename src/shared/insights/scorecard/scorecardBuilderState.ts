/*
 * Describes the entries of the scorecard SQL builder, one shape for each of its three templates.
 * Testing templateKind tells TypeScript which params go with it.
 */
import type { Aggregation } from '@/shared/insights/aggregation'
import type { ScorecardAnchorMode, ScorecardPeriodPreset } from './scorecardPeriod'

/** The choices made in the scorecard SQL builder, as typed: an empty text is a choice not made. */
export type ScorecardBuilderState =
  | { templateKind: 'period_over_period'; params: PopBuilderParams }
  | { templateKind: 'multi_metric_union'; params: UnionBuilderParams }
  | { templateKind: 'category_target_join'; params: JoinBuilderParams }

/**
 * Derived from the union, so a new template is included without a change here.
 */
export type ScorecardTemplateKind = ScorecardBuilderState['templateKind']

/**
 * One table, date column and period hold for all the metric rows.
 */
export interface PopBuilderParams {
  title: string
  tableFullName: string
  dateColumn: string
  preset: ScorecardPeriodPreset
  anchorMode: ScorecardAnchorMode
  includeTrendRows: boolean
  metrics: PopMetricRow[]
}

export interface PopMetricRow {
  id: string
  metricName: string
  perspective: string
  valueColumn: string
  aggregation: Aggregation
  /**
   * Stays text, so it has to be parsed before it can serve as a number.
   */
  targetValueStr: string
}

export interface UnionBuilderParams {
  title: string
  metrics: UnionMetricRow[]
}

/**
 * Unlike the plain row, this one names its own table, date column and period.
 */
export interface UnionMetricRow extends PopMetricRow {
  tableFullName: string
  priorValueStr: string
  dateColumn: string
  periodPreset: ScorecardPeriodPreset
  anchorMode: ScorecardAnchorMode
}

/**
 * Facts and targets each name their own table and key column.
 */
export interface JoinBuilderParams {
  title: string
  factTableFullName: string
  factKeyColumn: string
  factValueColumn: string
  factAggregation: Aggregation
  factDateColumn: string
  factPerspectiveColumn: string
  periodPreset: ScorecardPeriodPreset
  anchorMode: ScorecardAnchorMode
  targetTableFullName: string
  targetKeyColumn: string
  targetValueColumn: string
  targetMetricNameColumn: string
  targetPerspectiveColumn: string
  targetPriorColumn: string
  targetDateColumn: string
  driveFromTargets: boolean
}

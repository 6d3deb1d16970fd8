import type { Density } from '@/shared/insights/density'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type { ScorecardBuilderState } from './scorecardBuilderState'
import type { ScorecardMetric, ScorecardPolarity } from './scorecardMetric'
import type { ScorecardRowOverride, ScorecardSingleQueryBindings } from './scorecardSingleQuery'
import type { ScorecardStatusFilter } from './scorecardStatus'
import type { ScorecardThresholdPreset, ScorecardThresholds } from './scorecardThresholds'

export const VALID_MODES = ['single_query', 'multi_metric'] as const
export const VALID_LAYOUTS = ['matrix', 'bento'] as const
export const VALID_WEIGHTING = ['balanced_perspectives', 'metric_weighted', 'equal'] as const
export const VALID_SORTS = ['order', 'status_severity', 'attainment_asc', 'attainment_desc', 'name'] as const

export type ScorecardMode = (typeof VALID_MODES)[number]
type ScorecardLayout = (typeof VALID_LAYOUTS)[number]
export type ScorecardWeighting = (typeof VALID_WEIGHTING)[number]
export type ScorecardSort = (typeof VALID_SORTS)[number]

/** Settings of the scorecard. Each mode keeps its own members, so that switching back finds them again. */
export interface ScorecardConfig {
  mode: ScorecardMode
  singleQueryBindings?: ScorecardSingleQueryBindings
  /** The user's choice for the rows that name no direction themselves. */
  polarity?: ScorecardPolarity
  /** By the metric's name as the data spells it. */
  rowOverrides?: Record<string, ScorecardRowOverride>
  perspectives?: ScorecardPerspective[]
  metrics?: ScorecardMetric[]
  layoutMode: ScorecardLayout
  density: Density
  thresholdPreset: ScorecardThresholdPreset
  customThresholds?: ScorecardThresholds
  /** How the metrics' scores make up the health score. */
  weightingMode: ScorecardWeighting
  /** For metrics without a format of their own. */
  defaultFormat?: ValueFormat
  periodLabel?: string
  sortBy: ScorecardSort
  statusFilter: ScorecardStatusFilter
  showHealthHeader: boolean
  showPerspectives: boolean
  showBulletGauges: boolean
  showSparklines: boolean
  showOwners: boolean
  showNotes: boolean
  showPerspectiveScores: boolean
  /** The SQL builder's entries from which it wrote the insight's SQL. */
  queryBuilderState?: ScorecardBuilderState
}

/** A group of metrics. */
export interface ScorecardPerspective {
  id: string
  name: string
  description?: string
  weight: number
  /** One of eight accent colours, 0 to 7. */
  accentSlot: number
  collapsed?: boolean
}

import type { Aggregation } from '@/shared/insights/aggregation'
import type { FilterOperator, FilterValue } from '@/shared/insights/insightFilter'
import type { CellAnchor } from '@/shared/worksheets/cellAnchor'
import type { ScorecardDateWindow } from './scorecardPeriod'

export type ScorecardMetricSource =
  ScorecardPrimarySource | ScorecardTableSource | ScorecardSavedQuerySource | ScorecardCellSource

interface ColumnValue {
  valueField: string
  /** Absent: `SUM`. */
  aggregation?: Aggregation
  dateField?: string
  filters?: ScorecardSourceFilter[]
}

/** A column of the insight's own dataset. */
export interface ScorecardPrimarySource extends ColumnValue {
  kind: 'primary_dataset'
  dateWindow?: ScorecardDateWindow
}

export interface ScorecardTableSource extends ColumnValue {
  kind: 'table'
  schema: string
  tableName: string
  fullName?: string
  dateWindow?: ScorecardDateWindow
  /** Absent or 0: 5,000. */
  maxRows?: number
}

export interface ScorecardSavedQuerySource extends ColumnValue {
  kind: 'saved_query'
  savedQueryId: string
  nameSnapshot: string
  sqlSnapshot: string
  /** Absent or 0: 5,000. */
  maxRows?: number
}

export interface ScorecardCellSource extends ScorecardCellRef {
  kind: 'worksheet_cell'
}

/** The anchor lets the reference follow its cell. */
export interface ScorecardCellRef extends CellAnchor {
  worksheetId: string
  worksheetNameSnapshot?: string
  sheetId?: string
  sheetName?: string
  /** Such as `B14`, optionally with a sheet's name before it. */
  cellA1: string
}

export interface ScorecardSourceFilter {
  column: string
  operator: FilterOperator
  value?: FilterValue
  /** Wins over `value`. */
  values?: FilterValue[]
}

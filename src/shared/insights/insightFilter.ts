import type { DateBucket } from './dateBucket'

/** A row filter, applied before aggregation. Its operator decides which operands are read. */
export interface InsightFilter {
  id: string
  field: string
  operator: FilterOperator
  values?: FilterValue[]
  /** The lower bound, a number or an ISO date; for some operators the single operand. */
  min?: number | string
  max?: number | string
  /** Cells are put into their bucket before they are compared. */
  dateBucket?: DateBucket
  enabled: boolean
}

export const FILTER_OPERATORS = [
  'in',
  'not_in',
  'eq',
  'neq',
  'gt',
  'gte',
  'lt',
  'lte',
  'between',
  'contains',
  'is_null',
  'is_not_null',
] as const

export type FilterOperator = (typeof FILTER_OPERATORS)[number]

export type FilterValue = string | number | boolean

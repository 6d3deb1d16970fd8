import type { Aggregation } from '@/shared/insights/aggregation'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ValueFormat } from '@/shared/insights/valueFormat'

/** What the categorical charts draw. */
export interface ChartDataResult {
  /** In display order; the levels of a hierarchy are joined with " › ". */
  categories: string[]
  /** The labels of each category, outermost first. Present only for a hierarchy. */
  categoryTuples?: string[][]
  /** The same labels as the rows have them, not shortened for display. */
  categoryPaths?: string[][]
  series: ChartSeries[]
  /** The sum over all series for each category, before it is turned into shares. */
  categoryTotals: number[]
  grandTotal: number
  rowCount: number
  filteredRowCount: number
  truncatedToTopN: boolean
  /** How many categories `topN` has cut off. */
  removedCategoryCount: number
  /** The last category gathers those that were cut off. */
  otherCategoryIncluded: boolean
  stackMode: StackMode
}

export interface ChartSeries {
  name: string
  /** `__rows__` when rows are counted without a category. */
  field: string
  aggregation: Aggregation
  /** Present only when a colour splits the series. */
  colorGroup?: string
  format?: ValueFormat
  /** One for each category; null where there is nothing to show. Shares of 100 when stacked to percent. */
  values: (number | null)[]
  /** The measure over the rows of all categories, also of those that are cut off. */
  overall: number | null
  /** The values before they became shares. */
  rawValues?: (number | null)[]
}

type StackMode = NonNullable<InsightEncoding['stackMode']>

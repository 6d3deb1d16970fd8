import type { ValueFormat } from '@/shared/insights/valueFormat'

/** Joins labels into keys. */
export const PIVOT_KEY_SEP = '\0'

/** What a pivot grid draws. Null stands where there is nothing to show. */
export interface PivotMatrixResult {
  /** "Total" without row fields. */
  rowFieldLabels: string[]
  columnFieldLabels: string[]
  measureLabel: string
  measureFormat?: ValueFormat
  columnKeys: string[]
  /** In display order: a subtotal stands before its leaves. */
  rows: PivotRow[]
  columnTotals: (number | null)[]
  grandTotal: number | null
  /** The greatest magnitude among the cells of leaves. */
  maxCellValue: number
  filteredRowCount: number
}

export interface PivotRow {
  id: string
  /** A label for each level. */
  rowValues: string[]
  depth: number
  isSubtotal: boolean
  groupKey: string
  /** The `groupKey` of the subtotal that a leaf stands under. */
  parentGroupKey?: string
  /** One for each column key. */
  readonly cells: (number | null)[]
  rowTotal: number | null
  recordCount: number
}

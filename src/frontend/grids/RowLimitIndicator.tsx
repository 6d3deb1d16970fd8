export interface RowLimitIndicatorProps {
  /** None when the run gave no result set. */
  rowCount?: number
  totalRowCount?: number
  truncated?: boolean
  executionTimeMs: number
  /** 0: all rows. */
  activeLimit?: number
  /** What a choice does. */
  helperNote?: string
  disabled?: boolean
  onSelectLimit: (limit: number) => void
}

export const RowLimitIndicator = ({ rowCount, executionTimeMs }: RowLimitIndicatorProps) => (
  <span>
    {rowCount ?? 'OK'} · {executionTimeMs} ms
  </span>
)

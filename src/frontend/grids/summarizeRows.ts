export interface RowSummary {
  /** None when the run gave no result set. */
  rowCount?: number
  /** Of these, a filter shows `rowCount`. It has searched no others. */
  loadedCount?: number
  totalRowCount?: number
  /** The result was cut at the row limit. */
  truncated?: boolean
}

export const summarizeRows = ({ rowCount, loadedCount, totalRowCount, truncated }: RowSummary): string => {
  if (rowCount === undefined) return 'OK'
  if (loadedCount !== undefined && rowCount < loadedCount) {
    return `${rowCount.toLocaleString()} of ${loadedCount.toLocaleString()} loaded rows`
  }
  // Counting was given up.
  if (truncated && totalRowCount === undefined) return `${rowCount.toLocaleString()}+ rows`
  const isPart = truncated && totalRowCount !== undefined && totalRowCount > rowCount
  return isPart
    ? `${rowCount.toLocaleString()} of ${totalRowCount.toLocaleString()} rows`
    : `${rowCount.toLocaleString()} rows`
}

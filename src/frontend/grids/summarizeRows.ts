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
  const count = rowCount.toLocaleString()
  if (loadedCount && rowCount < loadedCount) return `${count} of ${loadedCount.toLocaleString()} loaded rows`
  if (!truncated) return `${count} rows`
  // Counting was given up.
  if (totalRowCount === undefined) return `${count}+ rows`
  return totalRowCount > rowCount ? `${count} of ${totalRowCount.toLocaleString()} rows` : `${count} rows`
}

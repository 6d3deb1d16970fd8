import type { CatalogTable } from '@/shared/data/schemaCatalog'

export interface LargestTableEntry {
  table: CatalogTable
  /** Null where the source has no estimate. */
  rows: number | null
  /** The length of its bar, never quite nothing. */
  ratio: number
}

const MOST_ENTRIES = 6
const SHORTEST_BAR = 0.04

/** By rows; where no table's rows are known, by columns. */
export const rankLargestTables = (tables: CatalogTable[]): LargestTableEntry[] => {
  const hasRowEstimates = tables.some(({ rowCountEstimate }) => rowCountEstimate !== undefined)
  const rank = ({ rowCountEstimate = -1, columns }: CatalogTable) =>
    hasRowEstimates ? rowCountEstimate : columns.length
  const largest = tables
    .toSorted((a, b) => rank(b) - rank(a) || b.columns.length - a.columns.length)
    .slice(0, MOST_ENTRIES)
  const most = Math.max(1, ...largest.map(rank))
  return largest.map((table) => ({
    table,
    rows: table.rowCountEstimate ?? null,
    ratio: Math.max(SHORTEST_BAR, rank(table) / most),
  }))
}

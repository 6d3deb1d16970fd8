/*
 * Turns a pivot matrix into a flat table with one text column for the labels and number columns
 * for the rest.
 */
import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import { computedTable } from '@/shared/exports/computedTable'
import type { FlatExportDataset } from '@/shared/exports/insightExport'
import type { PivotMatrixResult, PivotRow } from '@/shared/insights/engine/pivot/pivotMatrix'

export const namePivotExport = (title: string): string => (title || 'pivot_summary').replace(/\s+/g, '_')

/** The rows that are unfolded, as a plain table. */
export const buildPivotExport = (
  { rowFieldLabels, columnKeys, columnTotals, grandTotal }: PivotMatrixResult,
  visibleRows: PivotRow[],
  showGrandTotal: boolean,
): FlatExportDataset => {
  // Column keys come from the data: one that equals another column's name is changed.
  const ours = [rowFieldLabels.join(' / '), ...(columnKeys.length > 1 ? ['Row Total'] : [])]
  // Our own names come first and so keep their wording; a data key that equals one gets a suffix,
  // as "region" becomes "region_2".
  const unique = disambiguateColumnNames([...ours, ...columnKeys])
  // Moves the row total behind the data columns, in the order of the values in each line. A single
  // column leaves the row total without a name, and its value stays out of the table.
  const names = [...unique.slice(0, 1), ...unique.slice(ours.length), ...unique.slice(1, ours.length)]
  const lines = visibleRows.map(({ isSubtotal, groupKey, rowValues, cells, rowTotal }) => [
    isSubtotal ? `${groupKey} (Subtotal)` : rowValues.join(' / '),
    ...cells,
    rowTotal,
  ])
  if (showGrandTotal) lines.push(['Grand Total', ...columnTotals, grandTotal])
  return computedTable(
    names.map((name, index) => ({ name, dataType: index === 0 ? 'text' : 'number' })),
    lines,
  )
}

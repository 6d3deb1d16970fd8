/*
 * Shortens a summary table to the room at hand and words what was dropped. Each cut adds to an
 * earlier `leftOut`, so a table cut twice is still described against its full size.
 */
import { formatExportCount } from '@/shared/counts'
import type { ExportSummaryTable } from './insightExport'

/** The first rows and columns of a table, as many as there is room for. */
export const cutTable = (
  table: ExportSummaryTable,
  rows: number,
  columns = table.headers.length,
): ExportSummaryTable => ({
  ...table,
  headers: table.headers.slice(0, columns),
  rows: table.rows.slice(0, rows).map((cells) => cells.slice(0, columns)),
  totalsRow: table.totalsRow?.slice(0, columns),
  leftOut: {
    rows: (table.leftOut?.rows ?? 0) + Math.max(0, table.rows.length - rows),
    columns: (table.leftOut?.columns ?? 0) + Math.max(0, table.headers.length - columns),
  },
})

/** "25 of 90 rows, 8 of 36 columns"; nothing for a whole table. */
export const describeCut = (table: ExportSummaryTable): string | undefined => {
  const { headers, rows, totalsRow, leftOut = { rows: 0, columns: 0 }, ownColumns = 0 } = table
  // False when nothing is missing, which the filter below drops.
  const write = (shown: number, missing: number, noun: string) =>
    missing > 0 && `${formatExportCount(shown)} of ${formatExportCount(shown + missing)} ${noun}`
  // Own columns count as neither shown nor missing: 10 headers, 2 of them own, with 28 left out
  // give "8 of 36 columns".
  const cut = [
    write(rows.length, leftOut.rows, 'rows'),
    write(headers.length - ownColumns, leftOut.columns, 'columns'),
  ]
    .filter(Boolean)
    .join(', ')
  // An empty text becomes undefined, even with a totals row.
  return cut && totalsRow?.length ? `${cut} · totals of all` : cut || undefined
}

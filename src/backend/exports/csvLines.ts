import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'

export const formatCsvField = (value: CellValue | undefined): string => {
  if (value === null || value === undefined) return ''
  const text = plainCellText(value)
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}

/** The names, then one line for each row; without line ends. */
export function* buildCsvLines(columns: readonly string[], rows: Iterable<RowValues>): Generator<string> {
  const readers = columns.map(cellReader)
  yield columns.map(formatCsvField).join(',')
  for (const row of rows) yield readers.map((read) => formatCsvField(read(row))).join(',')
}

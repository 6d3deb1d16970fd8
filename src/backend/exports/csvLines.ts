import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { guardAgainstFormula } from '@/shared/worksheets/clipboard'

export const formatCsvField = (value: CellValue | undefined): string => {
  if (value === null || value === undefined) return ''
  const text = plainCellText(value)
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}

/** Like `formatCsvField`, but no spreadsheet runs the text as a formula. A decimal's text is safe already. */
export const guardedCsvField = (value: CellValue | undefined): string =>
  formatCsvField(
    typeof value === 'string' && Number.isNaN(Number(value)) ? guardAgainstFormula(value) : value,
  )

/** The names, then one line for each row; without line ends. */
export function* buildCsvLines(
  columns: readonly string[],
  rows: Iterable<RowValues>,
  formatField = formatCsvField,
): Generator<string> {
  const readers = columns.map(cellReader)
  yield columns.map((name) => formatField(name)).join(',')
  for (const row of rows) yield readers.map((read) => formatField(read(row))).join(',')
}

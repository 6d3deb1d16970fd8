import type { RowValues } from '@/shared/data/cellValue'
import { cellReader, formatCellRawText } from '@/shared/grid/rows/cellText'

/** Text that would fall apart in a spreadsheet stands in quotes, as spreadsheets write it themselves. */
const tsvCell = (text: string): string =>
  /[\t\r\n]|^"/.test(text) ? `"${text.replaceAll('"', '""')}"` : text

export const rowAsTsv = (row: RowValues, columnNames: string[]): string =>
  columnNames.map((name) => tsvCell(formatCellRawText(cellReader(name)(row)))).join('\t')

/** Written by hand, since an object would put a column called 2023 before all others. */
export const rowAsJson = (row: RowValues, columnNames: string[]): string => {
  const members = columnNames.map((name) => {
    const value = JSON.stringify(cellReader(name)(row) ?? null, null, 2)
    return `  ${JSON.stringify(name)}: ${value.replaceAll('\n', '\n  ')}`
  })
  return `{\n${members.join(',\n')}\n}`
}

import type { NamedColumn } from '@/frontend/grids/body/gridColumn'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { cellReader, formatCellRawText } from '@/shared/grid/rows/cellText'
import { isDecimalText } from '@/shared/isDecimalText'
import { writeNumber } from '@/shared/typedValues'

/** With the window's decimal sign, a number is still the same where it is pasted. */
export const copiedText = (value: CellValue | undefined, dataType: string): string => {
  const text = formatCellRawText(value)
  const isNumber = (typeof value === 'number' || isNumericSqlType(dataType)) && isDecimalText(text)
  return isNumber ? writeNumber(text) : text
}

/** Text that would fall apart in a spreadsheet stands in quotes, as spreadsheets write it themselves. */
const tsvCell = (text: string): string =>
  /[\t\r\n]|^"/.test(text) ? `"${text.replaceAll('"', '""')}"` : text

export const rowAsTsv = (row: RowValues, columns: readonly NamedColumn[]): string =>
  columns.map(({ name, dataType }) => tsvCell(copiedText(cellReader(name)(row), dataType))).join('\t')

/** Written by hand, since an object would put a column called 2023 before all others. */
export const rowAsJson = (row: RowValues, columns: readonly NamedColumn[]): string => {
  const members = columns.map(({ name }) => {
    const value = JSON.stringify(cellReader(name)(row) ?? null, null, 2)
    return `  ${JSON.stringify(name)}: ${value.replaceAll('\n', '\n  ')}`
  })
  return `{\n${members.join(',\n')}\n}`
}

import type { CellValue, RowValues } from '@/shared/data/cellValue'

export type CellReader = (row: RowValues) => CellValue | undefined

/** Reads a column's cells; nothing where a row lacks the column, even one called `constructor`. */
export const cellReader = (columnName: string): CellReader =>
  columnName in Object.prototype
    ? (row) => (Object.hasOwn(row, columnName) ? row[columnName] : undefined)
    : (row) => row[columnName]

export const plainCellText = (value: NonNullable<unknown>): string =>
  typeof value === 'object' ? JSON.stringify(value) : String(value)

/** The text of a cell as it is copied and filtered by. */
export const formatCellRawText = (value: CellValue | undefined): string =>
  value === null || value === undefined ? 'NULL' : plainCellText(value)

/** A cell has one line, on which all other blanks keep their width. */
export const onOneLine = (text: string): string => text.replace(/\r\n|[\t-\r]/g, ' ')

import { type ColumnFormat, readText } from '@/shared/columns/columnFormat'
import { type ColumnFacts, describeColumn, isDateType, takeValues } from '@/shared/columns/describeColumn'
import { judgeColumns } from '@/shared/columns/judgeColumns'
import type { RowValues } from '@/shared/data/cellValue'
import { isIntegerSqlType, isMonetarySqlType, isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { cellReader } from '@/shared/grid/rows/cellText'
import type { NumberFormat } from './cellFormat'
import type { SourceColumnMeta } from './sourceRangeBinding'

type FetchedColumn = Pick<ColumnFacts, 'name' | 'dataType' | 'isText'>

/** The texts of a column that holds nothing else; else none. */
const textsOf = ({ name, dataType = '', isText }: FetchedColumn, rows: readonly RowValues[]): string[] => {
  if (isText || isNumericSqlType(dataType) || isDateType(dataType)) return []
  const values = rows.map(cellReader(name)).filter((value) => value !== null && value !== undefined)
  return values.every((value) => typeof value === 'string') ? values : []
}

/** Days and amounts are read. Names made of digits stay texts, and so do moments that every formula understands. */
const isRead = (name: string, texts: string[], format: ColumnFormat): boolean => {
  if (format.type === 'date') return format.layout !== undefined || format.clock === undefined
  if (format.type !== 'number') return false
  const values = texts.slice(0, 200).map((text) => readText(text, format))
  return describeColumn({ name }, values).role === 'measure'
}

/** Where nothing tells the currency, these names are taken for dollars. "Betrag" and "montant" surely aren't. */
const DOLLAR_NAME = /revenue|amount|price|cost|sales|profit|salary|budget|balance|fee/i

const findNumberFormat = (
  column: FetchedColumn,
  values: readonly unknown[],
  textFormat: ColumnFormat | undefined,
): NumberFormat => {
  const { name, dataType = '' } = column
  if (isDateType(dataType) || textFormat?.type === 'date') return 'date_short'
  // Nobody writes dollars with a decimal comma, and the sheet has no other currency's format.
  if (textFormat?.type === 'number' && textFormat.decimal === ',') return 'number'
  const { role, writing } = describeColumn(column, values)
  if (role !== 'measure' || !(textFormat || isNumericSqlType(dataType))) return 'general'
  if (isIntegerSqlType(dataType)) return 'integer'
  if (writing.as === 'money') {
    const isDollars = writing.currency
      ? writing.currency === 'USD'
      : isMonetarySqlType(dataType) || DOLLAR_NAME.test(name)
    return isDollars ? 'currency' : 'number'
  }
  return writing.as === 'percent' && writing.isFraction ? 'percent' : 'number'
}

/** What a sheet keeps about a source's columns. How they are read and shown is decided when their rows arrive. */
export const describeSourceColumns = (
  columns: readonly FetchedColumn[],
  rows: RowValues[],
): Omit<SourceColumnMeta, 'colOffset'>[] => {
  const texts = columns.map((column) => textsOf(column, rows))
  const formats = judgeColumns(texts)
  return columns.map((column, at) => {
    const { name, dataType = '' } = column
    const format = formats[at]
    const textFormat = format && isRead(name, texts[at] ?? [], format) ? format : undefined
    const values = takeValues(rows, name)
    return {
      name,
      sqlType: dataType,
      inferredFormat: findNumberFormat(column, values, textFormat),
      ...(textFormat && { textFormat }),
    }
  })
}

import { copiedText } from '@/frontend/grids/results/rowText'
import type { TableColumn } from '@/frontend/grids/table/tableColumns'
import type { CellValue } from '@/shared/data/cellValue'
import { isBinaryDescription } from '@/shared/data/placeholders'
import {
  isBooleanType,
  isDateSqlType,
  isIntegerSqlType,
  isNumericSqlType,
} from '@/shared/grid/numbers/sqlTypes'
import { isDecimalText } from '@/shared/isDecimalText'
import { isMistyped, readTypedMoment, readTypedNumber } from '@/shared/typedValues'

/** A decimal of up to this many digits is unchanged after a conversion to a float and back. */
const EXACT_DIGITS = 15

const countDigits = (decimal: string) =>
  decimal
    .replace(/e.*/i, '')
    .replace(/\D/g, '')
    .replace(/^0+|0+$/g, '').length

/** What a float would round stays text: the database reads that to the last digit. */
const readExactNumber = (text: string): number | string | undefined => {
  const decimal = /^0(x[\da-f]+|o[0-7]+|b[01]+)$/i.test(text) ? String(BigInt(text)) : text
  if (!isDecimalText(decimal)) return undefined
  const number = Number(decimal)
  const digits = countDigits(decimal)
  const isHeld = (digits <= EXACT_DIGITS && (number !== 0 || digits === 0)) || String(number) === decimal
  return isHeld && Math.abs(number) <= Number.MAX_SAFE_INTEGER ? number : decimal
}

export const readBoolean = (text: string): boolean | undefined => {
  if (/^\s*(true|1)\s*$/i.test(text)) return true
  return /^\s*(false|0)\s*$/i.test(text) ? false : undefined
}

/** The loaded values of a column, first that of the edited cell. They have a say in what the next one is. */
export type ColumnValues = readonly (CellValue | undefined)[]

/** An empty cell goes by the others of its column. */
const exampleIn = (values: ColumnValues) => values.find((value) => value !== null && value !== undefined)

/** PostgreSQL's `bit(5)` comes as `bit`, and SQLite's booleans may be any text. */
export const holdsBooleans = (dataType: string, values: ColumnValues): boolean => {
  const example = exampleIn(values)
  const isOtherText = typeof example === 'string' && readBoolean(example) === undefined
  return typeof example === 'boolean' || (isBooleanType(dataType) && !isOtherText)
}

const readNumber = (text: string): number | string | undefined =>
  readExactNumber(readTypedNumber(text) ?? text)

/** SQLite's days may be texts such as "31.12.2024", and then stay so. */
const holdsDays = (dataType: string, values: ColumnValues): boolean =>
  isDateSqlType(dataType) && !/^\d\d?\D/.test(String(exampleIn(values)))

/** A column of SQLite that declares no numbers may hold texts beside them, such as "007", "+49 301 234" or "5%". */
const isMeantAsNumber = (text: string, dataType: string, values: ColumnValues): boolean =>
  isNumericSqlType(dataType) || (typeof exampleIn(values) === 'number' && !/^\s*[+0]\d|%\s*$/.test(text))

/** The value that typed text stands for. */
export const coerceEditedValue = (text: string, dataType: string, values: ColumnValues): CellValue =>
  (holdsBooleans(dataType, values) ? readBoolean(text) : undefined) ??
  (isMeantAsNumber(text, dataType, values) ? readNumber(text.trim()) : undefined) ??
  (holdsDays(dataType, values) ? readTypedMoment(text) : undefined) ??
  text

/** What the column holds, if the text is none in the window's form. */
export const kindOfMistyped = (
  text: string,
  dataType: string,
  values: ColumnValues,
): 'number' | 'day' | undefined => {
  const kind = isMeantAsNumber(text, dataType, values)
    ? 'number'
    : holdsDays(dataType, values)
      ? 'day'
      : undefined
  return kind && isMistyped(text, kind, values) ? kind : undefined
}

/** Whether both one thousand and one can be meant, as by "1.000" in German, and the column can hold thousandths. */
export const isAmbiguousNumber = (
  text: string,
  { dataType, decimals = 3 }: Pick<TableColumn, 'dataType' | 'decimals'>,
  values: ColumnValues,
): boolean => {
  const plain = readExactNumber(text.trim())
  return (
    plain !== undefined &&
    decimals >= 3 &&
    isMeantAsNumber(text, dataType, values) &&
    !isIntegerSqlType(dataType) &&
    readNumber(text.trim()) !== plain
  )
}

/**
 * The text that an editor opens with. A text box knows only one kind of line break. Of a binary value the page has
 * only a description, which must not be written in its place.
 */
export const editorText = (value: CellValue, dataType: string): string => {
  if (value === null || isBinaryDescription(value)) return ''
  return copiedText(value, dataType).replace(/\r\n?/g, '\n')
}

interface EditedCell {
  dataType: string
  values: ColumnValues
  /** The staged value, else the loaded one. */
  shown: CellValue
}

/** Text that was left alone is still the value it came from: NULL doesn't become empty, nor "12.50" 12.5. */
export const valueAfterEdit = (text: string, { dataType, values, shown }: EditedCell): CellValue => {
  if (text === editorText(shown, dataType)) return shown
  const hadReturns = typeof shown === 'string' && shown.includes('\r\n')
  return coerceEditedValue(hadReturns ? text.replaceAll('\n', '\r\n') : text, dataType, values)
}

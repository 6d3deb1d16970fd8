import { readText } from '@/shared/columns/columnFormat'
import type { CellValue } from '@/shared/data/cellValue'
import { readDollars } from '@/shared/data/readDollars'
import { booleanScalar, type CellScalar, EMPTY, numberScalar, textScalar } from './cellScalar'
import { parseDateString } from './dates'
import type { SourceColumnMeta } from './sourceRangeBinding'

const TYPE_OF_DATE_TEXTS = /\b(date|datetime2?|timestamp)\b/i
const TYPE_OF_NUMBER_TEXTS = /\b(decimal|numeric|money|smallmoney|float|real|double|int|bigint|number)\b/i

const MONEY_TYPE = /\b(money|smallmoney|currency)\b/i

const hydrateText = (text: string, sqlType: string): CellScalar => {
  const dollars = MONEY_TYPE.test(sqlType) ? readDollars(text) : null
  if (dollars !== null) return numberScalar(dollars)
  const date = TYPE_OF_DATE_TEXTS.test(sqlType) && parseDateString(text)
  if (date) return date
  if (TYPE_OF_NUMBER_TEXTS.test(sqlType) && /^\s*-?\d+(\.\d+)?\s*$/.test(text)) {
    const value = Number(text)
    // A large id would lose its last digits as a number.
    const isHeld = text.includes('.') ? Number.isFinite(value) : Number.isSafeInteger(value)
    if (isHeld) return numberScalar(value)
  }
  return textScalar(text)
}

/** Dates and exact numbers arrive as text; the column's type tells them apart. */
export const hydrateDbValueToScalar = (value: CellValue | undefined, sqlType = ''): CellScalar => {
  if (value === null || value === undefined) return EMPTY
  switch (typeof value) {
    case 'boolean':
      return booleanScalar(value)
    case 'number':
      return Number.isFinite(value) ? numberScalar(value) : textScalar(String(value))
    case 'string':
      return hydrateText(value, sqlType)
    default:
      return textScalar(JSON.stringify(value))
  }
}

/** A moment as it is written by sources that store their moments as texts. */
const writeMoment = (iso: string): string => iso.replace('T', ' ').replace(/\.000Z$/, '')

/** A value of this column. Its texts may be numbers and days, however they are written. */
export const readSourceValue = (
  value: CellValue | undefined,
  { sqlType, textFormat }: Pick<SourceColumnMeta, 'sqlType' | 'textFormat'>,
): CellScalar => {
  const read = typeof value === 'string' && textFormat ? readText(value, textFormat) : null
  if (typeof read === 'number') return numberScalar(read)
  if (typeof read !== 'string') return hydrateDbValueToScalar(value, sqlType)
  return (read.length === 10 && parseDateString(read)) || textScalar(writeMoment(read))
}

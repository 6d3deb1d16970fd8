import type { CellValue } from '@/shared/data/cellValue'
import { readDollars } from '@/shared/data/readDollars'
import type { NumberFormat } from './cellFormat'
import { booleanScalar, type CellScalar, EMPTY, numberScalar, textScalar } from './cellScalar'
import { parseDateString } from './dates'

const TYPE_OF_DATE_TEXTS = /\b(date|datetime2?|timestamp)\b/i
const TYPE_OF_NUMBER_TEXTS = /\b(decimal|numeric|money|smallmoney|float|real|double|int|bigint|number)\b/i

const DATE_TYPE = /\b(date|datetime2?|smalldatetime|timestamp)\b/i
const MONEY_TYPE = /\b(money|smallmoney|currency)\b/i
const INTEGER_TYPE = /\b(int[248]?|integer|bigint|smallint|tinyint)\b/i
const DECIMAL_TYPE = /\b(decimal|numeric|float|real|double|number)\b/i

const LABEL_NAME = /(id|code|zip|year|port)$/i
const SHARE_NAME = /pct|percent|margin|rate|ratio/i
const MONEY_NAME = /revenue|amount|price|cost|total|sales|profit|salary|budget|balance|fee|tax/i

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

export const inferFormatFromSqlType = (sqlType: string, columnName = ''): NumberFormat => {
  if (DATE_TYPE.test(sqlType)) return 'date_short'
  if (MONEY_TYPE.test(sqlType)) return 'currency'
  if (INTEGER_TYPE.test(sqlType)) return LABEL_NAME.test(columnName) ? 'general' : 'integer'
  if (!DECIMAL_TYPE.test(sqlType)) return 'general'
  if (SHARE_NAME.test(columnName)) return 'percent'
  return MONEY_NAME.test(columnName) ? 'currency' : 'number'
}

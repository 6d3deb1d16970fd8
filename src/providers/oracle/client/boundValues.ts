import oracledb, { type BindParameter, type DbType } from 'oracledb'
import type { CellValue } from '@/shared/data/cellValue'
import { ServerDate } from './exactDates'
import { toServerNumber } from './numbers'

/** A date as the results show it, or as someone types it. */
const DATE_TEXT = /^(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d)(?::(\d\d)(?:\.(\d{1,9}))?)?Z?)?$/

const findDateType = (dataType: string): DbType | undefined => {
  if (dataType === 'DATE') return oracledb.DB_TYPE_DATE
  if (!dataType.startsWith('TIMESTAMP')) return undefined
  return dataType.endsWith('TIME ZONE') ? oracledb.DB_TYPE_TIMESTAMP_TZ : oracledb.DB_TYPE_TIMESTAMP
}

const readDate = (text: string): ServerDate | undefined => {
  const match = DATE_TEXT.exec(text)
  if (!match) return undefined
  const [, day = '', minute = '00:00', second = '00', fraction = ''] = match
  const date = new ServerDate(`${day}T${minute}:${second}Z`, Number(fraction.padEnd(9, '0')))
  // There is no February 30, but a date object makes a day in March of it.
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(day) ? date : undefined
}

/**
 * The server expects values of more than 4,000 bytes behind all others. The client announces four times the size of such
 * a text, but orders them by the size itself: between the two, only a large object arrives in its place.
 */
const LONGEST_NATIONAL_TEXT = 1000

const findNationalType = (text: string): DbType =>
  Buffer.byteLength(text) > LONGEST_NATIONAL_TEXT ? oracledb.DB_TYPE_NCLOB : oracledb.DB_TYPE_NVARCHAR

/**
 * A value for a column of the given type. The server would read dates and numbers that come as text by the
 * session's language.
 */
export const bindValue = (value: CellValue, dataType = ''): BindParameter | CellValue | bigint => {
  if (typeof value !== 'string') return value
  if (dataType === 'NUMBER' || dataType === 'FLOAT') return toServerNumber(value)
  // As a common text it would pass through the database's own letters, which may lack some of its.
  if (/^N(?:VARCHAR2|CHAR|CLOB)$/.test(dataType)) return { type: findNationalType(value), val: value }
  const type = findDateType(dataType)
  const date = type && readDate(value)
  return date ? { type, val: date } : value
}

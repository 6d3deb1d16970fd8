import { Duplex } from 'node:stream'
import oracledb, { type DbType, type FetchTypeResponse } from 'oracledb'
import { toShortestReal } from '@/providers/common/toShortestReal'
import { describeBinary } from '@/shared/data/placeholders'
import { readNumber } from './numbers'

/** Intervals as the server writes them, and takes them in an edit. */

const toPair = (value: number): string => String(Math.abs(value)).padStart(2, '0')

const getSign = (...parts: number[]): string => (parts.some((part) => part < 0) ? '-' : '')

const readDayInterval = (value: unknown): unknown => {
  if (!(value instanceof oracledb.IntervalDS)) return value
  const { days = 0, hours = 0, minutes = 0, seconds = 0, fseconds: nanoseconds = 0 } = value
  const sign = getSign(days, hours, minutes, seconds, nanoseconds)
  const time = [hours, minutes, seconds].map(toPair).join(':')
  const fraction = String(Math.abs(nanoseconds)).padStart(9, '0').replace(/0+$/, '')
  return `${sign}${Math.abs(days)} ${time}${fraction && `.${fraction}`}`
}

const readYearInterval = (value: unknown): unknown => {
  if (!(value instanceof oracledb.IntervalYM)) return value
  const { years = 0, months = 0 } = value
  return `${getSign(years, months)}${Math.abs(years)}-${toPair(months)}`
}

/** JSON has no number for NaN and the infinities. */
const readFloat = (value: unknown): unknown =>
  typeof value === 'number' && !Number.isFinite(value) ? String(value) : value

const readSingleFloat = (value: unknown): unknown =>
  readFloat(typeof value === 'number' ? toShortestReal(value) : value)

/** Only its length is shown, so the bytes stay on the server. */
const readBinary = (value: unknown): unknown => {
  if (!(value instanceof Duplex && 'length' in value)) return value
  const description = describeBinary(Number(value.length))
  value.destroy()
  return description
}

const asText = { type: oracledb.DB_TYPE_VARCHAR }

/** For the types whose values the client would round or leave on the server, or make objects of. */
const READERS = new Map<DbType | undefined, FetchTypeResponse>([
  [oracledb.DB_TYPE_NUMBER, { ...asText, converter: readNumber }],
  [oracledb.DB_TYPE_BINARY_DOUBLE, { converter: readFloat }],
  [oracledb.DB_TYPE_BINARY_FLOAT, { converter: readSingleFloat }],
  [oracledb.DB_TYPE_INTERVAL_DS, { converter: readDayInterval }],
  [oracledb.DB_TYPE_INTERVAL_YM, { converter: readYearInterval }],
  [oracledb.DB_TYPE_BLOB, { converter: readBinary }],
  [oracledb.DB_TYPE_BFILE, { converter: (value: unknown) => value && '<BFILE>' }],
  [oracledb.DB_TYPE_CLOB, asText],
  [oracledb.DB_TYPE_NCLOB, asText],
  [oracledb.DB_TYPE_JSON, asText],
  [oracledb.DB_TYPE_VECTOR, asText],
  // The server compares and writes these as hexadecimal digits, too, so that they can be keys.
  [oracledb.DB_TYPE_RAW, asText],
])

export const findReader = ({ dbType }: { dbType?: DbType }): FetchTypeResponse | undefined =>
  READERS.get(dbType)

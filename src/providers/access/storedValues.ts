import { writeDecimal } from '@/providers/common/writeDecimal'

/** The codes by which a file names the types of its columns. */
export const TYPES = {
  yesNo: 1,
  byte: 2,
  integer: 3,
  long: 4,
  currency: 5,
  single: 6,
  double: 7,
  dateTime: 8,
  binary: 9,
  text: 10,
  longBinary: 11,
  memo: 12,
  guid: 15,
  decimal: 16,
  multiValue: 18,
  bigInteger: 19,
  extendedDateTime: 20,
} as const

const MS_PER_DAY = 86_400_000
const FIRST_DAY = Date.UTC(1899, 11, 30)

/** Before the first day, the file counts the time of day forwards. The reader counts it backwards. */
export const mendEarlyDate = (date: Date): Date => {
  const sinceFirstDay = date.getTime() - FIRST_DAY
  return sinceFirstDay < 0 ? new Date(date.getTime() - 2 * (sinceFirstDay % MS_PER_DAY)) : date
}

const readDecimal = (data: Buffer): string => {
  const units = (BigInt(data.readUInt32LE(4)) << 64n) + data.readBigUInt64LE(8)
  return writeDecimal(data[3] ? -units : units, data.readUInt8(2))
}

/** Behind a mark, letters take one byte; each zero switches between that and the usual two. */
const readText = (data: Buffer): string => {
  if (data[0] !== 0xff || data[1] !== 0xfe) return data.toString('utf16le')
  let text = ''
  let isNarrow = true
  for (let at = 2; at < data.length; at += 1) {
    if (data[at] === 0) isNarrow = !isNarrow
    else if (isNarrow) text += data.toString('latin1', at, at + 1)
    else text += data.toString('utf16le', at, ++at + 1)
  }
  return text
}

/** Days since the year 1, then tenths of microseconds, both in digits. */
const readExtendedDate = (data: Buffer): string => {
  const [days, ticks = ''] = data.toString('latin1').split(':')
  const time = Date.parse('0001-01-01') + Number(days) * MS_PER_DAY + Number(ticks.slice(0, -7)) * 1000
  return new Date(time).toISOString().replace('000Z', `${ticks.slice(-7).replace(/0{1,4}$/, '')}Z`)
}

/** Money and decimals come as exact texts. */
export type StoredValue = null | boolean | number | bigint | string | Date | Buffer

const READERS = new Map<number, (data: Buffer) => StoredValue>([
  [TYPES.yesNo, (data) => data[0] !== 0],
  [TYPES.byte, (data) => data.readUInt8()],
  [TYPES.integer, (data) => data.readInt16LE()],
  [TYPES.long, (data) => data.readInt32LE()],
  [TYPES.currency, (data) => writeDecimal(data.readBigInt64LE(), 4)],
  [TYPES.single, (data) => data.readFloatLE()],
  [TYPES.double, (data) => data.readDoubleLE()],
  [TYPES.dateTime, (data) => new Date(FIRST_DAY + Math.round(data.readDoubleLE() * MS_PER_DAY))],
  [TYPES.text, readText],
  [TYPES.memo, readText],
  [TYPES.decimal, readDecimal],
  [TYPES.bigInteger, (data) => data.readBigInt64LE()],
  [TYPES.extendedDateTime, readExtendedDate],
])

/** A value that can't be read as its type stays bytes, and is shown as such. */
export const readStoredValue = (data: Buffer, type: number): StoredValue => {
  try {
    return READERS.get(type)?.(data) ?? data
  } catch {
    return data
  }
}

const RESULT_LENGTH_AT = 16
const RESULT_AT = 20

/** A calculated field keeps its last result inside a record of its own. A calculation that failed has none. */
export const readCalculatedValue = (record: Buffer, type: number): StoredValue => {
  if (record.length <= RESULT_AT) return null
  const data = record.subarray(RESULT_AT, RESULT_AT + record.readUInt32LE(RESULT_LENGTH_AT))
  return data.length > 0 ? readStoredValue(data, type) : null
}

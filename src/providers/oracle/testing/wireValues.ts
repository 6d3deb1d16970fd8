import { createRequire } from 'node:module'
import oracledb, { type DbType } from 'oracledb'

/** Where the client puts together what it sends; only what is used here. */
export interface WireBuffer {
  buf: Buffer
  pos: number
  writeUInt8(value: number): void
  writeUB4(value: number): void
  writeUB8(value: number): void
  writeBytesWithLength(bytes: Buffer): void
  writeOracleNumber(text: string): void
  writeBinaryDouble(value: number): void
  writeBinaryFloat(value: number): void
  writeOracleIntervalDS(value: unknown): void
  writeOracleIntervalYM(value: unknown): void
}

const { GrowableBuffer, BaseBuffer } = createRequire(import.meta.url)(
  'oracledb/lib/impl/datahandlers/buffer.js',
)

/** What `write` writes, to be read as if it came from the network. */
export const captureBytes = (write: (buffer: WireBuffer) => void, capabilities: object): WireBuffer => {
  const buffer: WireBuffer = Object.assign(new GrowableBuffer(), { caps: capabilities })
  write(buffer)
  // Long values end with an indicator and a code.
  buffer.writeUInt8(0)
  buffer.writeUInt8(0)
  return new BaseBuffer(buffer.buf.subarray(0, buffer.pos), capabilities)
}

/** Most parts are sent with an offset of their own; the nanoseconds only where there are some. */
const writeDate = (value: unknown, hasZone: boolean): Buffer => {
  const text = String(value)
  const [year = 0, month = 0, day = 0, ...time] = text.split(/\D/, 6).map(Number)
  const parts = [
    Math.trunc(year / 100) + 100,
    (year % 100) + 100,
    month,
    day,
    ...time.map((part) => part + 1),
  ]
  const nanoseconds = Number(/\.(\d+)/.exec(text)?.[1]?.padEnd(9, '0') ?? 0)
  if (!nanoseconds && !hasZone) return Buffer.from(parts)
  const fraction = Buffer.alloc(4)
  fraction.writeUInt32BE(nanoseconds)
  return Buffer.from([...parts, ...fraction, ...(hasZone ? [20, 60] : [])])
}

const LOCATOR = Buffer.alloc(40)

const WRITERS = new Map<DbType, (buffer: WireBuffer, value: unknown) => void>([
  [oracledb.DB_TYPE_NUMBER, (buffer, value) => buffer.writeOracleNumber(String(value))],
  [oracledb.DB_TYPE_DATE, (buffer, value) => buffer.writeBytesWithLength(writeDate(value, false))],
  [oracledb.DB_TYPE_TIMESTAMP, (buffer, value) => buffer.writeBytesWithLength(writeDate(value, false))],
  [oracledb.DB_TYPE_TIMESTAMP_TZ, (buffer, value) => buffer.writeBytesWithLength(writeDate(value, true))],
  [oracledb.DB_TYPE_INTERVAL_DS, (buffer, value) => buffer.writeOracleIntervalDS(value)],
  [oracledb.DB_TYPE_INTERVAL_YM, (buffer, value) => buffer.writeOracleIntervalYM(value)],
  [
    oracledb.DB_TYPE_BINARY_DOUBLE,
    (buffer, value) => {
      buffer.writeUInt8(8)
      buffer.writeBinaryDouble(Number(value))
    },
  ],
  [
    oracledb.DB_TYPE_BINARY_FLOAT,
    (buffer, value) => {
      buffer.writeUInt8(4)
      buffer.writeBinaryFloat(Number(value))
    },
  ],
  [
    oracledb.DB_TYPE_BLOB,
    (buffer, value) => {
      buffer.writeUB4(LOCATOR.length)
      buffer.writeUB8(String(value).length)
      buffer.writeUB4(8000)
      buffer.writeBytesWithLength(LOCATOR)
    },
  ],
])

/** In the form in which the server sends the type. */
export const writeValue = (buffer: WireBuffer, type: DbType, value: unknown): void => {
  const write = WRITERS.get(type)
  if (value === null) buffer.writeUInt8(0)
  else if (write) write(buffer, value)
  else buffer.writeBytesWithLength(Buffer.from(String(value)))
}

/** The client's dates end with the milliseconds; beside them it keeps the rest, in seconds. */
const readRest = (date: Date): string => {
  const rest = 'nanosecondsDelta' in date ? Number(date.nanosecondsDelta) : 0
  return String(Math.round(rest * 1e7)).padStart(4, '0')
}

const readDay = (value: unknown): unknown =>
  value instanceof Date ? value.toISOString().slice(0, 10) : value

/** All digits of the fraction stay: a key without the last ones would find no row. */
const readDate = (value: unknown): unknown => {
  if (!(value instanceof Date)) return value
  const rest = readRest(value).replace(/0+$/, '')
  return value.toISOString().replace('Z', `${rest}Z`)
}

const readTime = (value: unknown): unknown =>
  value instanceof Date
    ? `${value.toISOString().slice(11, -1)}${readRest(value)}`.replace(/\.?0+$/, '')
    : value

const readBigint = (value: unknown): unknown => (typeof value === 'string' ? BigInt(value) : value)

/** By type name, for the values whose form in the client isn't the one to show. */
export const COLUMN_READERS = new Map([
  ['bigint', readBigint],
  ['date', readDay],
  ['datetime2', readDate],
  ['datetimeoffset', readDate],
  ['time', readTime],
])

/** A day that exists, and perhaps a time. The server also keeps days like 2024-00-00, which stay its own text. */
const DATE_TIME = /^(\d{4}-(?!00)\d\d-(?!00)\d\d)(?: (\d\d:\d\d:\d\d)(?:\.(\d+?)0*)?)?$/

/**
 * Times have no zone here and are taken as UTC, so that they show the same everywhere. The fraction keeps
 * all its digits: a date object would drop the last three, and a key with them would find no row.
 */
const readDateTime = (value: unknown): unknown => {
  const match = typeof value === 'string' && DATE_TIME.exec(value)
  if (!match) return value
  const [, day, time = '00:00:00', fraction = ''] = match
  return `${day}T${time}.${fraction.padEnd(3, '0')}Z`
}

const readBits = (value: unknown): unknown =>
  Buffer.isBuffer(value) ? BigInt(`0x${value.toString('hex')}`) : value

/** By type name, for the values that the client leaves as the server sent them. */
export const COLUMN_READERS = new Map([
  ['date', readDateTime],
  ['datetime', readDateTime],
  ['timestamp', readDateTime],
  ['bit', readBits],
])

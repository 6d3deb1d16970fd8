import { types } from 'pg'

/** The day, the time of day, its fraction and the distance from UTC. Other forms are left as they come. */
const DATE_TIME =
  /^(\d{4}-\d\d-\d\d)(?: (\d\d:\d\d:\d\d)(?:\.(\d+))?)?(?:([+-])(\d\d)(?::(\d\d))?(?::(\d\d))?)?$/

/**
 * Times without a zone are taken as UTC, so that they show the same everywhere. The fraction keeps all
 * its digits: a date object would drop the last three, and a key with them would find no row.
 */
const toIsoText = (text: string): string => {
  const match = DATE_TIME.exec(text)
  if (!match) return text
  const [, day, time = '00:00:00', fraction = '', sign, hours = 0, minutes = 0, seconds = 0] = match
  const digits = fraction.padEnd(3, '0')
  if (!sign) return `${day}T${time}.${digits}Z`
  const offset =
    (Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)) * (sign === '-' ? -1000 : 1000)
  return new Date(Date.parse(`${day}T${time}Z`) - offset).toISOString().replace('000Z', `${digits}Z`)
}

/** NaN and the infinities are no numbers in JSON. */
const toNumber = (text: string): number | string => {
  const number = Number(text)
  return Number.isFinite(number) ? number : text
}

const { BOOL, BYTEA, INT8, INT2, INT4, OID, FLOAT4, FLOAT8, DATE, TIMESTAMP, TIMESTAMPTZ } = types.builtins

const parsers = new Map<number, (text: string) => unknown>([
  [BOOL, (text) => text === 't'],
  [BYTEA, types.getTypeParser(BYTEA)],
  [INT2, Number],
  [INT4, Number],
  [INT8, BigInt],
  [OID, Number],
  [FLOAT4, toNumber],
  [FLOAT8, toNumber],
  [DATE, toIsoText],
  [TIMESTAMP, toIsoText],
  [TIMESTAMPTZ, toIsoText],
])

const keepText = (text: string): string => text

/** What has no exact twin here stays the server's own text, which the server also takes back. */
export const getTypeParser: typeof types.getTypeParser = (typeId) => parsers.get(typeId) ?? keepText

import type { PoolConnection, ResultSetHeader, RowDataPacket } from 'mysql2'

/*
 * A TIMESTAMP is an instant, but the server sends what the session's clock showed then. The session keeps that clock,
 * so that NOW() stores the same here as in other programs. How far it is from UTC is found out here.
 */

/** Returns the distance from UTC at a local time, such as "+02:00"; empty if no calendar has that time. */
type Clock = (localTime: string) => string

/** Samples from twenty years: the changes to and from summer time tell one zone from another. */
const SAMPLES = Array.from({ length: 365 }, (_, index) => Date.UTC(2007, 0, 1 + index * 20))

const ASK_CLOCK = `SELECT CONCAT_WS(',', ${SAMPLES.map((time) => `FROM_UNIXTIME(${time / 1000})`).join(', ')})`

const formatDistance = (localTime: string, utc: number): string => {
  const minutes = Math.round((Date.parse(`${localTime}Z`) - utc) / 60_000)
  const clock = new Date(Math.abs(minutes) * 60_000).toISOString().slice(11, 16)
  return `${minutes < 0 ? '-' : '+'}${clock}`
}

/** Writes an instant as the server does. */
const createFormat = (timeZone: string): ((utc: number) => string) => {
  const format = new Intl.DateTimeFormat('sv', { timeZone, dateStyle: 'short', timeStyle: 'medium' })
  return (utc) => format.format(utc)
}

const createZoneClock = (timeZone: string): Clock => {
  const format = createFormat(timeZone)
  const distances = new Map<string, string>()
  return (localTime) => {
    const hour = localTime.slice(0, 13)
    let distance = distances.get(hour)
    if (distance === undefined) {
      const asUtc = Date.parse(`${hour}:00:00Z`)
      if (Number.isNaN(asUtc)) return ''
      // The first result may lie on the wrong side of a clock change.
      const near = asUtc - (Date.parse(`${format(asUtc)}Z`) - asUtc)
      distance = formatDistance(format(near), near)
      distances.set(hour, distance)
    }
    return distance
  }
}

/** The clocks found so far, by the times that they showed for the samples. */
const knownClocks = new Map<string, Clock | undefined>()

const findClock = (shown: string): Clock | undefined => {
  const times = shown.split(',')
  // Other servers speak the same protocol, and may answer anything.
  if (times.length < SAMPLES.length || times.some((time) => Number.isNaN(Date.parse(`${time}Z`))))
    return undefined
  const distances = new Set(times.map((time, index) => formatDistance(time, SAMPLES[index] ?? 0)))
  const [distance = ''] = distances
  if (distances.size === 1) return () => distance
  const own = Intl.DateTimeFormat().resolvedOptions().timeZone
  const zone = [own, ...Intl.supportedValuesOf('timeZone')].find((name) => {
    const format = createFormat(name)
    return times.every((time, index) => format(SAMPLES[index] ?? 0) === time)
  })
  return zone === undefined ? undefined : createZoneClock(zone)
}

const sessionClocks = new WeakMap<object, { atStart?: Clock; now?: Clock }>()

/** To be called as soon as the session is open. */
export const learnClock = (client: PoolConnection): void => {
  client.query<RowDataPacket[][]>({ sql: ASK_CLOCK, rowsAsArray: true }, (error, rows) => {
    if (error) return
    const shown = String(rows[0]?.[0])
    if (!knownClocks.has(shown)) knownClocks.set(shown, findClock(shown))
    const clock = knownClocks.get(shown)
    sessionClocks.set(client, { atStart: clock, now: clock })
  })
}

const namedClock = (zone: string): Clock | undefined => {
  if (/^[+-]\d\d:\d\d$/.test(zone)) return () => zone
  try {
    return createZoneClock(zone)
  } catch {
    return undefined
  }
}

/** The server tells with its answer that the user has set the session's zone. */
export const followZone = (client: PoolConnection, { stateChanges }: ResultSetHeader): void => {
  const zone = stateChanges?.systemVariables.time_zone
  if (!zone) return
  const atStart = sessionClocks.get(client)?.atStart
  sessionClocks.set(client, { atStart, now: zone === 'SYSTEM' ? atStart : namedClock(zone) })
}

/** Undefined if the session's clock isn't known. */
export const distanceFromUtc = (client: PoolConnection, localTime: string): string | undefined =>
  sessionClocks.get(client)?.now?.(localTime)

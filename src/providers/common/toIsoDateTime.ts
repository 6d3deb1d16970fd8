/** A day that exists, a time, and how far it is from UTC. */
const DATE_TIME =
  /^(\d{4}-(?!00)\d\d-(?!00)\d\d)(?: (\d\d:\d\d:\d\d)(?:\.(\d{1,9}?)0{0,8})?)?(?:([+-])(\d\d)(?::(\d\d))?(?::(\d\d))?)?$/

/**
 * A moment as a server writes it, in UTC. The distance from UTC stands at its end or is given; without one the moment
 * is taken as it is, so that it shows the same everywhere. The fraction keeps all its digits: a date object would drop
 * the last three, and a key with them would find no row. Other texts are left as they come.
 */
export const toIsoDateTime = (text: string, distanceFromUtc = ''): string => {
  const match = DATE_TIME.exec(text + distanceFromUtc)
  if (!match) return text
  const [, day, time = '00:00:00', fraction = '', sign, hours = 0, minutes = 0, seconds = 0] = match
  const digits = fraction.padEnd(3, '0')
  if (!sign) return `${day}T${time}.${digits}Z`
  const distance =
    (Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)) * (sign === '-' ? -1000 : 1000)
  return new Date(Date.parse(`${day}T${time}Z`) - distance).toISOString().replace('000Z', `${digits}Z`)
}

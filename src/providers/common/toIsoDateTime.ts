/** A day that exists, and perhaps a time. */
const DATE_TIME = /^(\d{4}-(?!00)\d\d-(?!00)\d\d)(?: (\d\d:\d\d:\d\d)(?:\.(\d{1,9}?)0{0,8})?)?$/

/**
 * A day or time without a zone is taken as UTC, so that it shows the same everywhere. The fraction keeps all
 * its digits: a date object would drop the last three. Other texts are left as they come.
 */
export const toIsoDateTime = (text: string): string => {
  const match = DATE_TIME.exec(text)
  if (!match) return text
  const [, day, time = '00:00:00', fraction = ''] = match
  return `${day}T${time}.${fraction.padEnd(3, '0')}Z`
}

const MIDNIGHT = 'T00:00:00.000Z'

/** A day without a time. Earlier versions stored days as midnight in UTC, and such texts still exist. */
export const toDayText = (text: string): string =>
  text.endsWith(MIDNIGHT) ? text.slice(0, -MIDNIGHT.length) : text

const DATE_TEXT = /^(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d)(:\d\d(?:\.\d+)?)?Z?)?$/

/** The day and the time of a date as the cells show it, or as someone types it. */
export const readDateText = (text: string): { day: string; time: string } | undefined => {
  const [, day, minute = '00:00', seconds = ':00'] = DATE_TEXT.exec(text.trim()) ?? []
  return day === undefined ? undefined : { day, time: minute + seconds }
}

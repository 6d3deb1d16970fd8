import { readDateText } from '@/shared/data/dateText'

/** The float as MySQL shows it: rounded to six digits, and so not equal to the stored one. */
export const writeShownFloat = (column: string): string => `CAST(${column} AS CHAR) + 0`

/**
 * Converts a moment in UTC for a TIMESTAMP column, because the server reads texts in the session's time zone.
 * Nothing for a text that is no date.
 */
export const writeMysqlInstant = (text: string): string | undefined => {
  const date = readDateText(text)
  return date && `CONVERT_TZ('${date.day} ${date.time}', '+00:00', @@time_zone)`
}

import { readDateText } from '@/shared/data/dateText'

/** MySQL shows a float rounded to six digits, which the stored one doesn't equal. */
export const writeShownFloat = (column: string): string => `CAST(${column} AS CHAR) + 0`

/**
 * A moment in UTC for a TIMESTAMP, whose texts the server reads by the session's clock. Nothing for a text that is no
 * date.
 */
export const writeMysqlInstant = (text: string): string | undefined => {
  const date = readDateText(text)
  return date && `CONVERT_TZ('${date.day} ${date.time}', '+00:00', @@time_zone)`
}

import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { formatIsoDay } from './bucketValue'
import { isBlank } from './cells'
import { parseUtcDate } from './parseUtcDate'

/** "05.03.2024", "3/5/2024 2:30 PM" */
const WRITTEN_DAY_RE =
  /^(\d\d?)([./-])(\d\d?)\2(\d{4})(?:,? (\d\d?):([0-5]\d)(?::([0-5]\d))?(?: ?([ap])m)?)?$/i

/** Texts that begin like this sort by day, in a database too. */
export const ISO_DAY_RE = /^\d{4}-\d\d-\d\d/

const readParts = (value: unknown): RegExpExecArray | null =>
  typeof value === 'string' ? WRITTEN_DAY_RE.exec(value.trim()) : null

export const isWrittenDay = (value: unknown): value is string => readParts(value) !== null

/** The search for dates in a column ends after this many other texts. */
const ENOUGH = 20

/**
 * Whether the day comes before the month, by any clear value. Undefined if none is clear or two disagree,
 * except where it makes no difference, as in "05/05/2024".
 */
const isDayFirst = (rows: RowValues[], columnName: string): boolean | undefined => {
  const read = cellReader(columnName)
  let written = 0
  let others = 0
  let dayFirst = false
  let monthFirst = false
  let differs = false
  for (const row of rows) {
    const value = read(row)
    if (isBlank(value) || ISO_DAY_RE.test(String(value))) continue
    const parts = readParts(value)
    if (parts) {
      written += 1
      dayFirst ||= parts[2] === '.' || Number(parts[1]) > 12
      monthFirst ||= Number(parts[3]) > 12
      differs ||= Number(parts[1]) !== Number(parts[3])
    } else {
      others += 1
      if (others > ENOUGH && others > written) return undefined
    }
  }
  if (written === 0 || others * 4 > written) return undefined
  if (!differs) return true
  return dayFirst === monthFirst ? undefined : dayFirst
}

const toIsoText = (parts: RegExpExecArray, dayFirst: boolean): string | null => {
  const [, first, , second, year, hour, minute, seconds = '0', half] = parts
  const day = parseUtcDate([year, ...(dayFirst ? [second, first] : [first, second])].join('-'))
  if (!day) return null
  if (hour === undefined) return formatIsoDay(day)
  const hours = half ? (Number(hour) % 12) + (half.toLowerCase() === 'p' ? 12 : 0) : Number(hour)
  if (hours > 23) return null
  day.setUTCHours(hours, Number(minute), Number(seconds))
  return day.toISOString()
}

/** For a column of days as people write them: reads one of its texts as ISO, or as null if it is no day. */
export const createWrittenDayReader = (
  rows: RowValues[],
  columnName: string,
): ((text: string) => string | null) | undefined => {
  const dayFirst = isDayFirst(rows, columnName)
  if (dayFirst === undefined) return undefined
  return (text) => {
    const parts = readParts(text)
    return parts && toIsoText(parts, dayFirst)
  }
}

import { BLANK_LABEL } from './labels'
import { MONTH_INDEX_BY_SHORT } from './months'

/** Where a label without a year, such as "Mar" or "Q2", comes among those of its kind. */
export interface CalendarSortToken {
  kind: 'month' | 'quarter' | 'week' | 'day'
  rank: number
}

const QUARTER_RE = /^(?:QTR|Q)([1-4])$/i
const WEEK_RE = /^(?:Wk\s*|W)(\d{1,2})$/i
const DAY_RE = /^([A-Za-z]{3})\s+(\d{1,2})$/

export const parseCalendarSortToken = (label: string): CalendarSortToken | null => {
  const text = label.trim()
  const month = MONTH_INDEX_BY_SHORT.get(text.toLowerCase())
  if (month) return { kind: 'month', rank: month }
  const quarter = QUARTER_RE.exec(text)
  if (quarter) return { kind: 'quarter', rank: Number(quarter[1]) }
  const week = WEEK_RE.exec(text)
  if (week) return { kind: 'week', rank: Number(week[1]) }
  const [, monthName = '', dayText] = DAY_RE.exec(text) ?? []
  const dayMonth = MONTH_INDEX_BY_SHORT.get(monthName.toLowerCase())
  const day = Number(dayText)
  return dayMonth && day >= 1 && day <= 31 ? { kind: 'day', rank: dayMonth * 100 + day } : null
}

/** The collator knows neither signs nor fractions: to it 0.15 comes after 0.2. */
export const PLAIN_NUMBER_RE = /^-?\d+(?:\.\d+)?$/

const collator = new Intl.Collator(undefined, { numeric: true })

/** Blank last, months and the like in calendar order, numbers in texts by value. */
export const compareBucketValues = (a: string, b: string): number => {
  if (a === b) return 0
  if (a === BLANK_LABEL) return 1
  if (b === BLANK_LABEL) return -1
  if (PLAIN_NUMBER_RE.test(a) && PLAIN_NUMBER_RE.test(b))
    return Number(a) - Number(b) || collator.compare(a, b)
  const tokenA = parseCalendarSortToken(a)
  const tokenB = tokenA && parseCalendarSortToken(b)
  return tokenB && tokenA.kind === tokenB.kind ? tokenA.rank - tokenB.rank : collator.compare(a, b)
}

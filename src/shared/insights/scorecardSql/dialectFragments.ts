/*
 * Holds the date and number syntax of each SQL dialect and builds from it the two windows that a
 * period preset compares. The fragments are functions from SQL text to SQL text, so they can be
 * nested. An argument may be repeated several times in the result, so a short column reference
 * keeps the query small. `buildPeriodBoundsExpressions` contains no dialect syntax itself: it
 * picks a dialect's fragments and combines them.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { ComparisonPreset } from '@/shared/insights/scorecard/scorecardPeriod'

/**
 * The text goes in as it is, without quoting or added parentheses, so callers pass finished
 * expressions.
 */
type Wrap = (expression: string) => string

/** What the dialects spell differently. Every date is a day without a time. */
interface DialectFragments {
  castFloatExpr: Wrap
  castDateExpr: Wrap
  currentDateExpr: string
  /** For files, which have no clock of their own: a row may be dated by the one here or in UTC, as the page knows. */
  lastDayExpr?: string
  /** With the distance from UTC, if the dialect's types have it. */
  nowExpr: string
  monthStartExpr: Wrap
  quarterStartExpr: Wrap
  yearStartExpr: Wrap
  /** Counts the months of all years. */
  monthNumberExpr: Wrap
  /** Months are counted from the first of one. */
  back: (date: string, count: number, unit: 'day' | 'month') => string
  /** A month's last day becomes that of the earlier month, and so does a day that it lacks. */
  sameDayBack: (date: string, months: number) => string
  nextDay: Wrap
  /** The part of its month that is over at the end of a day. */
  monthShareExpr: Wrap
}

const castTo =
  (type: string): Wrap =>
  (value) =>
    `CAST(${value} AS ${type})`
const castDateExpr = castTo('DATE')
/**
 * December 2023 is 24288 and January 2024 is 24289, so differences hold across the turn of a year.
 * The outer parentheses matter, because callers subtract one such number from another.
 */
const monthNumberExpr: Wrap = (date) => `(EXTRACT(YEAR FROM ${date}) * 12 + EXTRACT(MONTH FROM ${date}))`

/**
 * Stands apart from the table because `duckdb` spreads it and adds to it.
 */
const postgres: DialectFragments = {
  castFloatExpr: castTo('DOUBLE PRECISION'),
  castDateExpr,
  currentDateExpr: 'CURRENT_DATE',
  nowExpr: 'CURRENT_TIMESTAMP',
  monthStartExpr: (date) => castDateExpr(`DATE_TRUNC('month', ${date})`),
  quarterStartExpr: (date) => castDateExpr(`DATE_TRUNC('quarter', ${date})`),
  yearStartExpr: (date) => castDateExpr(`DATE_TRUNC('year', ${date})`),
  monthNumberExpr,
  // Subtracting an interval from a date gives a timestamp, hence the cast back to a day.
  back: (date, count, unit) => castDateExpr(`${date} - INTERVAL '${count} ${unit}s'`),
  // For 30 April and one month, the first expression gives 30 March, and the detour over the next
  // day gives 31 March. For 30 March 2023 they give 28 and 27 February. The later one is right
  // both times.
  sameDayBack: (date, months) => {
    const back = `- INTERVAL '${months} months'`
    return castDateExpr(`GREATEST(${date} ${back}, ${date} + INTERVAL '1 days' ${back} - INTERVAL '1 days')`)
  },
  nextDay: (date) => castDateExpr(`${date} + INTERVAL '1 days'`),
  monthShareExpr: (date) =>
    `(1.0 * EXTRACT(DAY FROM ${date}) / EXTRACT(DAY FROM DATE_TRUNC('month', ${date}) + INTERVAL '1 months' - INTERVAL '1 days'))`,
}

export const FRAGMENTS: Record<SqlDialect, DialectFragments> = {
  tsql: {
    castFloatExpr: castTo('FLOAT'),
    castDateExpr,
    currentDateExpr: castDateExpr('GETDATE()'),
    nowExpr: 'SYSDATETIMEOFFSET()',
    monthStartExpr: (date) => `DATEFROMPARTS(YEAR(${date}), MONTH(${date}), 1)`,
    // Counts the quarters since day 0, which is 1 January 1900, and adds them to it again, which
    // lands on a quarter's first day. The result is a datetime, hence the cast.
    quarterStartExpr: (date) => castDateExpr(`DATEADD(quarter, DATEDIFF(quarter, 0, ${date}), 0)`),
    yearStartExpr: (date) => `DATEFROMPARTS(YEAR(${date}), 1, 1)`,
    monthNumberExpr: (date) => `(YEAR(${date}) * 12 + MONTH(${date}))`,
    back: (date, count, unit) => `DATEADD(${unit}, -${count}, ${date})`,
    // 30 April becomes 31 March through `EOMONTH`, while `DATEADD` alone would give 30 March.
    sameDayBack: (date, months) =>
      `CASE WHEN ${date} = EOMONTH(${date}) THEN EOMONTH(${date}, -${months}) ELSE DATEADD(month, -${months}, ${date}) END`,
    nextDay: (date) => `DATEADD(day, 1, ${date})`,
    // Without the float factor, two integers would be divided and 10 / 30 would be 0.
    monthShareExpr: (date) => `(1E0 * DAY(${date}) / DAY(EOMONTH(${date})))`,
  },
  postgres,
  mysql: {
    // Older servers can't cast to DOUBLE.
    castFloatExpr: (value) => `(${value} + 0E0)`,
    castDateExpr,
    currentDateExpr: 'CURDATE()',
    nowExpr: 'CURRENT_TIMESTAMP',
    monthStartExpr: (date) => castDateExpr(`DATE_FORMAT(${date}, '%Y-%m-01')`),
    // For 20 August, quarter 3 adds (3 - 1) * 3 = 6 months to 1 January: 1 July.
    quarterStartExpr: (date) =>
      castDateExpr(`MAKEDATE(YEAR(${date}), 1) + INTERVAL (QUARTER(${date}) - 1) * 3 MONTH`),
    yearStartExpr: (date) => `MAKEDATE(YEAR(${date}), 1)`,
    monthNumberExpr,
    back: (date, count, unit) => `DATE_SUB(${date}, INTERVAL ${count} ${unit.toUpperCase()})`,
    sameDayBack: (date, months) => {
      const back = `DATE_SUB(${date}, INTERVAL ${months} MONTH)`
      return `CASE WHEN ${date} = LAST_DAY(${date}) THEN LAST_DAY(${back}) ELSE ${back} END`
    },
    nextDay: (date) => `DATE_ADD(${date}, INTERVAL 1 DAY)`,
    monthShareExpr: (date) => `(1E0 * DAY(${date}) / DAY(LAST_DAY(${date})))`,
  },
  oracle: {
    castFloatExpr: castTo('NUMBER'),
    // An Oracle `DATE` carries a time, which a cast would keep. `TRUNC` removes it.
    castDateExpr: (value) => `TRUNC(${value})`,
    currentDateExpr: 'TRUNC(SYSDATE)',
    nowExpr: 'SYSTIMESTAMP',
    monthStartExpr: (date) => `TRUNC(${date}, 'MM')`,
    quarterStartExpr: (date) => `TRUNC(${date}, 'Q')`,
    yearStartExpr: (date) => `TRUNC(${date}, 'YYYY')`,
    monthNumberExpr,
    back: (date, count, unit) => (unit === 'day' ? `(${date} - ${count})` : `ADD_MONTHS(${date}, -${count})`),
    // `ADD_MONTHS` itself takes a month's last day to a month's last day, so no case is needed.
    sameDayBack: (date, months) => `ADD_MONTHS(${date}, -${months})`,
    nextDay: (date) => `(${date} + 1)`,
    monthShareExpr: (date) => `(EXTRACT(DAY FROM ${date}) / EXTRACT(DAY FROM LAST_DAY(${date})))`,
  },
  sqlite: {
    castFloatExpr: castTo('REAL'),
    // SQLite has no date type. `DATE` returns text as year, month and day, which sorts and
    // compares like the dates.
    castDateExpr: (value) => `DATE(${value})`,
    currentDateExpr: "DATE('now')",
    lastDayExpr: "MAX(DATE('now'), DATE('now', 'localtime'))",
    nowExpr: 'CURRENT_TIMESTAMP',
    monthStartExpr: (date) => `DATE(${date}, 'start of month')`,
    // For August, (8 - 1) / 3 is 2 in integers, and 2 * 3 + 1 gives month 07. The cast is what
    // makes the division drop its remainder.
    quarterStartExpr: (date) =>
      `DATE(STRFTIME('%Y', ${date}) || '-' || PRINTF('%02d', ((CAST(STRFTIME('%m', ${date}) AS INTEGER) - 1) / 3) * 3 + 1) || '-01')`,
    yearStartExpr: (date) => `DATE(${date}, 'start of year')`,
    monthNumberExpr: (date) => `(STRFTIME('%Y', ${date}) * 12 + STRFTIME('%m', ${date}))`,
    back: (date, count, unit) => `DATE(${date}, '-${count} ${unit}s')`,
    sameDayBack: (date, months) => {
      // Without 'floor' a month before 31 March is 3 March.
      const back = `'-${months} months', 'floor'`
      return `MAX(DATE(${date}, ${back}), DATE(${date}, '+1 days', ${back}, '-1 days'))`
    },
    nextDay: (date) => `DATE(${date}, '+1 days')`,
    // `STRFTIME` returns text that counts as integers here, so the factor 1.0 keeps the share from
    // becoming 0.
    monthShareExpr: (date) =>
      `(1.0 * STRFTIME('%d', ${date}) / STRFTIME('%d', ${date}, 'start of month', '+1 months', '-1 days'))`,
  },
  duckdb: {
    ...postgres,
    lastDayExpr: "GREATEST(CURRENT_DATE, CAST(CURRENT_TIMESTAMP AT TIME ZONE 'UTC' AS DATE))",
  },
}

/** Date expressions; each bound belongs to its window. */
export interface PeriodBounds {
  /**
   * Both ends belong to the window, so conditions on them use BETWEEN or its equivalent.
   */
  curStart: string
  curEnd: string
  prevStart: string
  prevEnd: string
}

/** The window that ends on the anchor, and the one that it is compared with. */
export const buildPeriodBoundsExpressions = (
  anchor: string,
  preset: ComparisonPreset,
  dialect: SqlDialect,
): PeriodBounds => {
  const { monthStartExpr, quarterStartExpr, yearStartExpr, back, sameDayBack, nextDay } = FRAGMENTS[dialect]
  // `curStart` must be the first of a month, as `back` requires. For `mtd` on 31 March 2024, 1 to
  // 31 March is compared with 1 to 29 February.
  const toDate = (curStart: string, months: number): PeriodBounds => ({
    curStart,
    curEnd: anchor,
    prevStart: back(curStart, months, 'month'),
    prevEnd: sameDayBack(anchor, months),
  })
  // The anchor counts as one of the days, hence the - 1. For 30 days up to 30 June, the window is
  // 1 to 30 June, and the one before is 2 to 31 May.
  const rolling = (days: number): PeriodBounds => ({
    curStart: back(anchor, days - 1, 'day'),
    curEnd: anchor,
    prevStart: back(anchor, 2 * days - 1, 'day'),
    prevEnd: back(anchor, days, 'day'),
  })
  switch (preset) {
    case 'mtd':
      return toDate(monthStartExpr(anchor), 1)
    case 'qtd':
      return toDate(quarterStartExpr(anchor), 3)
    case 'ytd':
      return toDate(yearStartExpr(anchor), 12)
    case 'rolling_30d':
      return rolling(30)
    case 'rolling_90d':
      return rolling(90)
    case 'yoy': {
      // The earlier window's end also fixes the start of the current one, so they neither overlap
      // nor leave a gap. For 29 February 2024 it is 28 February 2023, and the current window
      // starts on 1 March 2023.
      const prevEnd = sameDayBack(anchor, 12)
      return {
        curStart: nextDay(prevEnd),
        curEnd: anchor,
        prevStart: nextDay(sameDayBack(anchor, 24)),
        prevEnd,
      }
    }
  }
}

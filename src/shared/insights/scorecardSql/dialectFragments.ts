import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { ComparisonPreset } from '@/shared/insights/scorecard/scorecardPeriod'

type Wrap = (expression: string) => string

/** What the dialects spell differently. Every date is a day without a time. */
interface DialectFragments {
  castFloatExpr: Wrap
  castDateExpr: Wrap
  currentDateExpr: string
  monthStartExpr: Wrap
  quarterStartExpr: Wrap
  yearStartExpr: Wrap
  /** A day that the earlier month lacks becomes that month's last. */
  back: (date: string, count: number, unit: 'day' | 'month' | 'year') => string
  nextDay: Wrap
}

const castTo =
  (type: string): Wrap =>
  (value) =>
    `CAST(${value} AS ${type})`
const castDateExpr = castTo('DATE')

const postgres: DialectFragments = {
  castFloatExpr: castTo('DOUBLE PRECISION'),
  castDateExpr,
  currentDateExpr: 'CURRENT_DATE',
  monthStartExpr: (date) => castDateExpr(`DATE_TRUNC('month', ${date})`),
  quarterStartExpr: (date) => castDateExpr(`DATE_TRUNC('quarter', ${date})`),
  yearStartExpr: (date) => castDateExpr(`DATE_TRUNC('year', ${date})`),
  back: (date, count, unit) => castDateExpr(`${date} - INTERVAL '${count} ${unit}s'`),
  nextDay: (date) => castDateExpr(`${date} + INTERVAL '1 days'`),
}

export const FRAGMENTS: Record<SqlDialect, DialectFragments> = {
  tsql: {
    castFloatExpr: castTo('FLOAT'),
    castDateExpr,
    currentDateExpr: castDateExpr('GETDATE()'),
    monthStartExpr: (date) => `DATEFROMPARTS(YEAR(${date}), MONTH(${date}), 1)`,
    quarterStartExpr: (date) => castDateExpr(`DATEADD(quarter, DATEDIFF(quarter, 0, ${date}), 0)`),
    yearStartExpr: (date) => `DATEFROMPARTS(YEAR(${date}), 1, 1)`,
    back: (date, count, unit) => `DATEADD(${unit}, -${count}, ${date})`,
    nextDay: (date) => `DATEADD(day, 1, ${date})`,
  },
  postgres,
  mysql: {
    castFloatExpr: castTo('DECIMAL(18, 4)'),
    castDateExpr,
    currentDateExpr: 'CURDATE()',
    monthStartExpr: (date) => castDateExpr(`DATE_FORMAT(${date}, '%Y-%m-01')`),
    quarterStartExpr: (date) =>
      castDateExpr(`MAKEDATE(YEAR(${date}), 1) + INTERVAL (QUARTER(${date}) - 1) * 3 MONTH`),
    yearStartExpr: (date) => `MAKEDATE(YEAR(${date}), 1)`,
    back: (date, count, unit) => `DATE_SUB(${date}, INTERVAL ${count} ${unit.toUpperCase()})`,
    nextDay: (date) => `DATE_ADD(${date}, INTERVAL 1 DAY)`,
  },
  oracle: {
    castFloatExpr: castTo('NUMBER'),
    castDateExpr: (value) => `TRUNC(${value})`,
    currentDateExpr: 'TRUNC(SYSDATE)',
    monthStartExpr: (date) => `TRUNC(${date}, 'MM')`,
    quarterStartExpr: (date) => `TRUNC(${date}, 'Q')`,
    yearStartExpr: (date) => `TRUNC(${date}, 'YYYY')`,
    back: (date, count, unit) => {
      if (unit === 'day') return `(${date} - ${count})`
      const monthsBack = (day: string) => `ADD_MONTHS(${day}, -${unit === 'year' ? count * 12 : count})`
      // ADD_MONTHS alone would turn the last day of February into the last day of January.
      const month = `TRUNC(${date}, 'MM')`
      return `LEAST(${monthsBack(date)}, ${monthsBack(month)} + (${date} - ${month}))`
    },
    nextDay: (date) => `(${date} + 1)`,
  },
  sqlite: {
    castFloatExpr: castTo('REAL'),
    castDateExpr: (value) => `DATE(${value})`,
    currentDateExpr: "DATE('now')",
    monthStartExpr: (date) => `DATE(${date}, 'start of month')`,
    quarterStartExpr: (date) =>
      `DATE(STRFTIME('%Y', ${date}) || '-' || PRINTF('%02d', ((CAST(STRFTIME('%m', ${date}) AS INTEGER) - 1) / 3) * 3 + 1) || '-01')`,
    yearStartExpr: (date) => `DATE(${date}, 'start of year')`,
    // Without 'floor' a month before 31 March is 3 March.
    back: (date, count, unit) => `DATE(${date}, '-${count} ${unit}s'${unit === 'day' ? '' : ", 'floor'"})`,
    nextDay: (date) => `DATE(${date}, '+1 days')`,
  },
  duckdb: postgres,
}

/** Date expressions; each bound belongs to its window. */
export interface PeriodBounds {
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
  const { monthStartExpr, quarterStartExpr, yearStartExpr, back, nextDay } = FRAGMENTS[dialect]
  const toDate = (curStart: string, count: number, unit: 'month' | 'year'): PeriodBounds => ({
    curStart,
    curEnd: anchor,
    prevStart: back(curStart, count, unit),
    prevEnd: back(anchor, count, unit),
  })
  const rolling = (days: number): PeriodBounds => ({
    curStart: back(anchor, days - 1, 'day'),
    curEnd: anchor,
    prevStart: back(anchor, 2 * days - 1, 'day'),
    prevEnd: back(anchor, days, 'day'),
  })
  switch (preset) {
    case 'mtd':
      return toDate(monthStartExpr(anchor), 1, 'month')
    case 'qtd':
      return toDate(quarterStartExpr(anchor), 3, 'month')
    case 'ytd':
      return toDate(yearStartExpr(anchor), 1, 'year')
    case 'rolling_30d':
      return rolling(30)
    case 'rolling_90d':
      return rolling(90)
    case 'yoy': {
      // Counted from the day after, or the anchor's date would lie in the year twice.
      const curStart = back(nextDay(anchor), 1, 'year')
      const prevStart = back(nextDay(anchor), 2, 'year')
      return { curStart, curEnd: anchor, prevStart, prevEnd: back(curStart, 1, 'day') }
    }
  }
}

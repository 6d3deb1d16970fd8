import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'

const PERIOD_RE = /^\d{4}-\d\d(-\d\d)?$/
/** For each period with a value. Scattered days, or a date such as 9999-12-31, would leave a line nothing but gaps. */
const MOST_EMPTY = 4

const periodAfter = (period: string): string => {
  const [year = 0, month = 0, day] = period.split('-').map(Number)
  const next = day === undefined ? Date.UTC(year, month) : Date.UTC(year, month - 1, day + 1)
  return new Date(next).toISOString().slice(0, period.length)
}

/** Months and days without rows get their place, or a line would be steeper or flatter than what it shows. */
export const fillPeriods = (data: ChartDataResult): ChartDataResult => {
  const { categories } = data
  const periods = categories.filter((name) => PERIOD_RE.test(name))
  const isOrdered = periods.every((name, index) => name > (periods[index - 1] ?? ''))
  if (!isOrdered || new Set(periods.map(({ length }) => length)).size !== 1) return data

  /** Where each place had its values; none for a new one. */
  const places: { name: string; from?: number }[] = []
  for (const [from, name] of categories.entries()) {
    const before = places.at(-1)?.name ?? ''
    if (PERIOD_RE.test(before) && PERIOD_RE.test(name)) {
      for (let next = periodAfter(before); next < name; next = periodAfter(next)) {
        places.push({ name: next })
        if (places.length > categories.length * (1 + MOST_EMPTY)) return data
      }
    }
    places.push({ name, from })
  }
  const spread = <T>(values: T[], none: T): T[] =>
    places.map(({ from }) => (from === undefined ? none : (values[from] ?? none)))
  return {
    ...data,
    categories: places.map(({ name }) => name),
    categoryTotals: spread(data.categoryTotals, 0),
    series: data.series.map((series) => ({
      ...series,
      values: spread(series.values, null),
      ...(series.rawValues && { rawValues: spread(series.rawValues, null) }),
    })),
  }
}

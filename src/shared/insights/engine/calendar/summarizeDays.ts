import type { Aggregation } from '@/shared/insights/aggregation'
import { type CalendarCell, type CalendarStreak, type CalendarSummary, isActiveDay } from './calendarHeatmap'

interface Run extends CalendarStreak {
  endEpoch: number
}

/** The current streak ends on the anchor day, or on the day before: the anchor's may not be over yet. */
const computeStreaks = (activeDays: CalendarCell[], anchorEpoch: number) => {
  const runs: Run[] = []
  for (const { date, epochDay } of activeDays) {
    const run = runs.at(-1)?.endEpoch === epochDay - 1 ? runs.pop() : undefined
    runs.push({
      days: (run?.days ?? 0) + 1,
      startDate: run?.startDate ?? date,
      endDate: date,
      endEpoch: epochDay,
    })
  }
  const [longest] = runs.toSorted((a, b) => b.days - a.days)
  const current = runs.findLast(({ endEpoch }) => endEpoch >= anchorEpoch - 1)
  return { longestStreak: longest ?? null, currentStreak: current ?? null }
}

/** `days` are in their order; `total` is the measure over all their rows. */
export const summarizeDays = (
  days: CalendarCell[],
  total: number | null,
  aggregation: Aggregation,
  anchorEpoch: number,
): CalendarSummary => {
  const active = days.filter(isActiveDay)
  const sum = active.reduce((all, { value }) => all + value, 0)
  const peak = active.toSorted((a, b) => a.value - b.value).at(-1)
  const addsUp = aggregation === 'SUM' || aggregation === 'COUNT'
  return {
    total,
    activeDays: active.length,
    totalDays: days.length,
    dailyAverage: active.length > 0 ? sum / active.length : null,
    calendarDailyAverage: total === null ? null : (addsUp ? total : sum) / days.length,
    peakDay: peak ? { date: peak.date, value: peak.value } : null,
    ...computeStreaks(active, anchorEpoch),
  }
}

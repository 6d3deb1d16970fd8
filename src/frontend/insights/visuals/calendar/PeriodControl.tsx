/*
 * Shows a row of buttons for choosing the period of the calendar, with a list for the years that
 * get no button. The control keeps no state: the pressed button follows from the resolved mode and
 * year in the model, and a choice goes out through onChoose as a Period. The split by position
 * relies on availableYears running from newest to oldest.
 */
import { Button } from '@/frontend/ui/Button'
import { Select } from '@/frontend/ui/overlay/Select'
import type { CalendarHeatmapResult } from '@/shared/insights/engine/calendar/calendarHeatmap'

export type Period = { rangeMode: 'rolling_12m' | 'all_years' } | { rangeMode: 'year'; selectedYear: number }

export const describePeriodChoice = (period: Period): string => {
  if (period.rangeMode === 'year') return `Showing calendar year ${period.selectedYear}`
  return period.rangeMode === 'rolling_12m' ? 'Showing Last 12 Months' : 'Showing all available years'
}

/** Older years are in a list. */
const YEAR_BUTTONS = 3

interface PeriodControlProps {
  model: CalendarHeatmapResult
  onChoose: (period: Period) => void
}

export const PeriodControl = ({ model, onChoose }: PeriodControlProps) => {
  const { availableYears, resolvedRangeMode, resolvedYear } = model
  // With 2025 down to 2021 available, 2025, 2024 and 2023 get buttons and the list holds 2022 and
  // 2021. They are strings because the options are keyed by text; onChange turns the chosen one
  // back into a number.
  const olderYears = availableYears.slice(YEAR_BUTTONS).map(String)
  const choice = (label: string, period: Period) => {
    // A year button looks at resolvedYear alone, the other two at resolvedRangeMode.
    const isChosen =
      period.rangeMode === 'year'
        ? period.selectedYear === resolvedYear
        : period.rangeMode === resolvedRangeMode
    return (
      <Button
        key={label}
        size="small"
        variant={isChosen ? 'primary' : 'muted'}
        aria-pressed={isChosen}
        onClick={() => onChoose(period)}
      >
        {label}
      </Button>
    )
  }
  return (
    <fieldset aria-label="Period" className="flex shrink-0 gap-px rounded-lg bg-track p-0.5 tabular-nums">
      {choice('Last 12M', { rangeMode: 'rolling_12m' })}
      {availableYears
        .slice(0, YEAR_BUTTONS)
        .map((year) => choice(String(year), { rangeMode: 'year', selectedYear: year }))}
      {olderYears.length > 0 && (
        <Select
          label="Select earlier calendar year"
          size="small"
          variant={olderYears.includes(String(resolvedYear)) ? 'standard' : 'quiet'}
          placeholder="More…"
          options={olderYears.map((year) => ({ value: year, label: year }))}
          value={String(resolvedYear)}
          onChange={(year) => onChoose({ rangeMode: 'year', selectedYear: Number(year) })}
        />
      )}
      {availableYears.length > 1 && choice('All', { rangeMode: 'all_years' })}
    </fieldset>
  )
}

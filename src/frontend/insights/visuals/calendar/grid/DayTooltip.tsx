/*
 * Shows the card for one calendar day: its date and value, how far it lies from the daily average,
 * the number of records, up to three facts of context and a hint on clicking. It keeps no state
 * and derives everything from the cell and the model's summary. Apart from the date and the value,
 * each part has its own condition, so a day without a value still gets a card.
 */
import { Flame } from 'lucide-react'
import { formatUtcPrettyDate, formatValue } from '@/frontend/insights/visuals/calendar/calendarTexts'
import { cx } from '@/frontend/ui/cx'
import { HoverCard, HoverFact } from '@/frontend/ui/overlay/HoverCard'
import { isMac } from '@/frontend/ui/shortcut'
import { plural } from '@/shared/counts'
import type { CalendarCell, CalendarHeatmapResult } from '@/shared/insights/engine/calendar/calendarHeatmap'
import { formatCalendarNumber } from '@/shared/insights/engine/calendar/formatCalendarNumber'

const DIVIDED = 'border-line border-t pt-1.5'

interface DayTooltipProps {
  model: CalendarHeatmapResult
  cell: CalendarCell
  anchor: Element
  canFilter: boolean
}

export const DayTooltip = ({ model, cell, anchor, canFilter }: DayTooltipProps) => {
  const { measureLabel, measureField } = model
  const { longestStreak: streak, dailyAverage } = model.summary
  const { date, value, recordCount, tooltipContext } = cell
  // ISO dates sort as text in the order of time, so comparing strings is enough, with both ends
  // included. A streak of one day gets no badge.
  const isInStreak = streak && streak.days >= 2 && streak.startDate <= date && date <= streak.endDate
  // Dividing by the absolute average keeps the sign right when the average is negative: -50
  // against -100 gives 50 / 100, so +50%. An average of 0 gives null instead of a division by
  // zero. A day whose value is 0 is still compared and shows -100% against a positive average.
  const change =
    value !== null && dailyAverage ? ((value - dailyAverage) / Math.abs(dailyAverage)) * 100 : null
  return (
    <HoverCard anchor={anchor} className="w-59">
      <div className="flex h-4 items-center justify-between gap-2 whitespace-nowrap font-semibold">
        {formatUtcPrettyDate(cell)}
        {isInStreak && (
          <span className="flex items-center gap-0.5 rounded-full bg-amber px-1.5 text-2xs text-amber-fg">
            <Flame className="size-2.5 text-warm" />
            {streak.days}d streak
          </span>
        )}
      </div>
      {value === null ? (
        <p className="text-muted">No activity (0 {measureLabel})</p>
      ) : (
        <div className="flex items-baseline justify-between gap-3">
          <b className="text-lg tabular-nums">{formatValue(value, model)}</b>
          <span className="truncate text-muted text-xs">{measureLabel}</span>
        </div>
      )}
      {change !== null && (
        <p className={cx('font-medium text-xs', change >= 0 ? 'text-mint-fg' : 'text-rose-fg')}>
          {change >= 0 ? '▲ +' : '▼ '}
          {change.toFixed(0)}% vs Daily Avg ({formatCalendarNumber(dailyAverage, model, true)})
        </p>
      )}
      {recordCount > 0 && measureField !== null && (
        <p className="text-muted text-xs">
          {recordCount.toLocaleString()} {plural(recordCount, 'record')}
        </p>
      )}
      {tooltipContext.length > 0 && (
        <div className={cx(DIVIDED, 'flex flex-col gap-0.5 text-xs')}>
          {tooltipContext.slice(0, 3).map(([field, text]) => (
            <HoverFact key={field} label={field}>
              {text}
            </HoverFact>
          ))}
        </div>
      )}
      {canFilter && (
        <p className={cx(DIVIDED, 'text-balance text-2xs/3.5 text-muted')}>
          Click to filter · Shift+Click range · {isMac ? '⌘' : 'Ctrl+'}Click multi
        </p>
      )}
    </HoverCard>
  )
}

/*
 * Draws one number of the calendar's summary and animates it towards its final value. A table
 * gives each figure a way to read its number, a way to write it and its timing; the component
 * looks up the entry by name and passes the number through the animation. Writers therefore get
 * the values between as well as the last one.
 */
import { useAnimatedNumber } from '@/frontend/insights/motion/useAnimatedNumber'
import type { CalendarSummary } from '@/shared/insights/engine/calendar/calendarHeatmap'
import { formatCalendarNumber } from '@/shared/insights/engine/calendar/formatCalendarNumber'
import type { CalendarScene } from './calendarScene'
import { formatValue } from './calendarTexts'

interface FigureKind {
  read: (summary: CalendarSummary) => number | null
  write: (value: number | null, model: CalendarScene['model']) => string
  durationMs: number
  afterMs: number
}

/**
 * Values on the way are fractions, so 12.4 is written as 12. Null counts as 0.
 */
const writeCount: FigureKind['write'] = (value) => Math.round(value ?? 0).toLocaleString()
const writeShort: FigureKind['write'] = (value, model) => formatCalendarNumber(value, model, true)

/** The most digits that fit a small tile. */
const MOST_DIGITS = 11
/**
 * The length of the final total decides, not that of the current frame. Otherwise a total such as
 * 1,234,567.89, with its 12 characters, would start out in the long form and change to the short
 * one midway.
 */
const writeTotal: FigureKind['write'] = (value, model) => {
  const isLong = formatValue(model.summary.total, model).length > MOST_DIGITS
  return isLong ? writeShort(value, model) : formatValue(value, model)
}

/**
 * The delays rise in steps of 40 ms, so the figures start one after another.
 */
const FIGURES = {
  total: { read: ({ total }) => total, write: formatValue, durationMs: 600, afterMs: 0 },
  totalInTile: { read: ({ total }) => total, write: writeTotal, durationMs: 600, afterMs: 0 },
  activeDays: { read: ({ activeDays }) => activeDays, write: writeCount, durationMs: 560, afterMs: 40 },
  activeDaysPlain: {
    read: ({ activeDays }) => activeDays,
    // Written without thousands separators, unlike `writeCount`: 1234 stays "1234".
    write: (value) => String(Math.round(value ?? 0)),
    durationMs: 560,
    afterMs: 40,
  },
  peak: { read: ({ peakDay }) => peakDay?.value ?? null, write: writeShort, durationMs: 580, afterMs: 80 },
  streak: {
    read: ({ longestStreak }) => longestStreak?.days ?? 0,
    write: writeCount,
    durationMs: 540,
    afterMs: 120,
  },
  dailyAverage: {
    read: ({ dailyAverage }) => dailyAverage,
    write: writeShort,
    durationMs: 580,
    afterMs: 160,
  },
} satisfies Record<string, FigureKind>

/** A figure of the summary that counts up. It is a component so that its frames redraw nothing else. */
export const Figure = ({
  scene: { model, entrance },
  of,
}: {
  scene: CalendarScene
  of: keyof typeof FIGURES
}) => {
  // The annotation widens the looked up entry to the common type, so that `write` takes both
  // arguments for each figure.
  const { read, write, durationMs, afterMs }: FigureKind = FIGURES[of]
  const target = read(model.summary)
  const value = useAnimatedNumber(target, {
    enabled: entrance !== undefined,
    epoch: entrance?.epoch,
    durationMs,
    delayMs: (entrance?.delayMs ?? 0) + afterMs,
  })
  return (
    // The unseen copy has the final width, so that nothing around it moves while it counts.
    <span
      data-final={write(target, model)}
      className="inline-grid tabular-nums after:invisible after:h-0 after:content-[attr(data-final)]"
    >
      {write(value, model)}
    </span>
  )
}

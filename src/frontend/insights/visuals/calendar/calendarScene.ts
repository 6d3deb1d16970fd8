import type { CalendarRampColors } from '@/frontend/insights/charts/colors/calendarColors'
import type { Entrance } from '@/frontend/insights/motion/entrance'
import type { SizeTier } from '@/frontend/insights/visuals/useSizeTier'
import type { CalendarConfig } from '@/shared/insights/calendarConfig'
import type {
  CalendarCell,
  CalendarHeatmapResult,
  CalendarMonthLabel,
} from '@/shared/insights/engine/calendar/calendarHeatmap'
import type { CalendarSelection, Modifiers } from './calendarSelection'

/** What every part of a drawn calendar reads, and how it acts on the calendar. */
export interface CalendarScene {
  model: CalendarHeatmapResult
  config: CalendarConfig
  ramp: CalendarRampColors
  tileTier: SizeTier
  entrance: Entrance | undefined
  selection: CalendarSelection
  /** The days that stand out while all others fade: those of one level, or the peak day. */
  spotlight: number | 'peak' | undefined
  /** Absent if choosing a day would have no effect. */
  choose?: {
    day: (date: string, modifiers: Modifiers) => void
    month: (month: CalendarMonthLabel) => void
    peak: () => void
  }
  /** Ends the selection and a pinned spotlight. False when there was neither. */
  onEscape: () => boolean
  onRequestExpand?: () => void
}

export const colorOfDay = (
  { level, isNegative }: Pick<CalendarCell, 'level'> & { isNegative?: boolean },
  ramp: CalendarRampColors,
): string => (isNegative ? ramp.negativeLevels : ramp.levels)[level - 1] ?? ramp.empty

export const EXPAND_HINT = 'Expand full activity calendar'

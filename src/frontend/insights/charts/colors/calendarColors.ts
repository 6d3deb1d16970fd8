/*
 * Holds the colour ramps for calendar days and turns a stored ramp id into the colours for the
 * current theme. Fixed ramps bring four fills for each mode, while the theme's ramp is mixed from
 * the empty day's colour towards the accent. Levels below zero are mixed in that way for each
 * ramp, towards its `loss` colour or the theme's rose.
 */
import type { ResolvedMode } from '@/frontend/appearance/themeMode'
import { type ChartTheme, isDarkTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { CalendarColorRamp } from '@/shared/insights/calendarConfig'
import { mixColorsHex } from './mixColors'

/**
 * `stops` run from the weakest day to the strongest: the light emerald ramp gets darker, the dark
 * one brighter.
 */
interface CalendarRamp {
  id: CalendarColorRamp
  label: string
  description: string
  /** Absent where the colours follow the theme. */
  stops?: Record<ResolvedMode, string[]>
  /** For days below zero, where the usual rose is among the ramp's own colours. */
  loss?: Record<ResolvedMode, string>
}

/** In the order in which they are offered. */
export const CALENDAR_COLOR_RAMPS: [CalendarRamp, ...CalendarRamp[]] = [
  {
    id: 'emerald',
    label: 'Emerald',
    description: 'Classic contribution green ramp calibrated for Light and Dark modes',
    stops: {
      light: ['#BBF7D0', '#4ADE80', '#16A34A', '#166534'],
      dark: ['#064E3B', '#047857', '#10B981', '#34D399'],
    },
  },
  {
    id: 'theme',
    label: 'App Theme',
    description: '4-step intensity ramp blended from the active theme accent',
  },
  {
    id: 'amber',
    label: 'Warm Amber',
    description: 'Warm gold-to-amber activity intensity ramp',
    stops: {
      light: ['#FDE68A', '#FBBF24', '#D97706', '#92400E'],
      dark: ['#451A03', '#92400E', '#D97706', '#FBBF24'],
    },
  },
  {
    id: 'heat',
    label: 'Heat',
    description: 'High-contrast yellow-to-crimson hotspot intensity ramp',
    stops: {
      light: ['#FEF08A', '#FB923C', '#EF4444', '#991B1B'],
      dark: ['#431407', '#9A3412', '#EA580C', '#FB7185'],
    },
    loss: { light: '#1D4ED8', dark: '#60A5FA' },
  },
]

export interface CalendarRampColors {
  /** A day without activity. */
  empty: string
  emptyStroke: string
  /** Four fills of rising intensity, like `negativeLevels`. */
  levels: string[]
  /**
   * The first level is the one closest to zero.
   */
  negativeLevels: string[]
}

/** An unknown ramp gives the first one. */
export const resolveCalendarRamp = (rampId: string | undefined, theme: ChartTheme): CalendarRampColors => {
  const { stops, loss } = CALENDAR_COLOR_RAMPS.find(({ id }) => id === rampId) ?? CALENDAR_COLOR_RAMPS[0]
  const empty = theme.workspaceSubtle
  // The ratio is the share of `color`: 0.26 stays close to an empty day, and 1 is the colour
  // itself.
  const towards = (color: string, ratios: number[]) =>
    ratios.map((ratio) => mixColorsHex(empty, color, ratio))
  // Fixed stops are copied, so a caller that changes its levels leaves the shared table as it was.
  return {
    empty,
    emptyStroke: theme.borderSubtle,
    levels:
      stops?.[theme.resolvedMode].slice() ??
      towards(theme.primaryAccent, isDarkTheme(theme) ? [0.28, 0.52, 0.76, 1] : [0.24, 0.48, 0.74, 1]),
    negativeLevels: towards(loss?.[theme.resolvedMode] ?? theme.roseFg, [0.26, 0.5, 0.75, 1]),
  }
}

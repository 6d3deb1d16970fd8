import type { ChartSeriesColors } from '@/frontend/appearance/chartSeries'
import { type ChartTheme, isDarkTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { colorToHex, DEFAULT_CONTRAST_DARK_TEXT, mixHex, normalizeHexColor } from '@/shared/appearance/color'
import { DEFAULT_CONTRAST_LIGHT_TEXT, getRelativeLuminance } from '@/shared/appearance/contrast'
import type { ChartColorConfig } from '@/shared/insights/colorConfig'
import { canNameRest } from '@/shared/insights/engine/values/labels'
import { createWrittenDayReader, ISO_DAY_RE, isWrittenDay } from '@/shared/insights/engine/values/writtenDays'
import { CATEGORICAL_PALETTES } from './categoricalPalettes'
import { mixColors } from './mixColors'

/** Eight tones of one colour, neighbours far enough apart to be told from each other. */
export const buildMonochromePalette = (baseColor: string, isDark: boolean): ChartSeriesColors => {
  const base = colorToHex(baseColor)
  const luminance = getRelativeLuminance(base)
  const white = (ratio: number) => mixHex(base, DEFAULT_CONTRAST_LIGHT_TEXT, ratio)
  const ink = (ratio: number) => mixHex(base, DEFAULT_CONTRAST_DARK_TEXT, ratio)
  if (luminance > 0.72) {
    return [ink(0), ink(0.14), ink(0.28), ink(0.42), ink(0.56), ink(0.68), ink(0.78), ink(0.88)]
  }
  if (luminance < 0.06) {
    return isDark
      ? [white(0.22), white(0.34), white(0.46), white(0.58), white(0.7), white(0.8), white(0.88), white(0.12)]
      : [white(0), white(0.16), white(0.3), white(0.44), white(0.58), white(0.7), white(0.8), white(0.88)]
  }
  return isDark
    ? [base, white(0.2), ink(0.2), white(0.4), ink(0.38), white(0.58), ink(0.54), white(0.74)]
    : [base, white(0.18), white(0.36), white(0.52), ink(0.22), ink(0.42), white(0.66), white(0.78)]
}

/** The colours of the series, in order. An unknown palette gives the theme's. */
export const resolveChartPalette = (theme: ChartTheme, colorConfig?: ChartColorConfig): ChartSeriesColors => {
  if (colorConfig?.paletteId === 'monochrome') {
    const base = normalizeHexColor(colorConfig.primaryColor) ?? theme.primaryAccent
    return buildMonochromePalette(base, isDarkTheme(theme))
  }
  const palette = CATEGORICAL_PALETTES.find(({ id }) => id === colorConfig?.paletteId)
  return palette?.colors?.[theme.resolvedMode] ?? theme.series
}

/** The colour of a visual that has only one. */
export const resolvePrimaryColor = (theme: ChartTheme, colorConfig?: ChartColorConfig): string =>
  normalizeHexColor(colorConfig?.primaryColor) ?? resolveChartPalette(theme, colorConfig)[0]

/** Where a label's colour is stored: that of a day perhaps under the day as its source writes it, "13/03/2024". */
export const findPinnedLabel = (
  label: string,
  { seriesColors = {} }: ChartColorConfig,
): string | undefined => {
  if (Object.hasOwn(seriesColors, label)) return label
  if (!ISO_DAY_RE.test(label)) return undefined
  const days = Object.keys(seriesColors).filter(isWrittenDay)
  const read = createWrittenDayReader(
    days.map((day) => ({ day })),
    'day',
  )
  return read && days.find((day) => read(day) === label)
}

/** The colour that the user gave to a label. */
export const pinnedColor = (label: string, colorConfig: ChartColorConfig): string | undefined => {
  const pinned = findPinnedLabel(label, colorConfig)
  return pinned === undefined ? undefined : normalizeHexColor(colorConfig.seriesColors?.[pinned])
}

/** The colour of one series or category: the one pinned to its label, else the palette's at its place. */
export const resolveItemColor = (
  label: string,
  index: number,
  theme: ChartTheme,
  colorConfig: ChartColorConfig = {},
  { usePrimaryForFirst = false } = {},
): string => {
  const pinned = pinnedColor(label, colorConfig)
  if (pinned) return pinned
  if (usePrimaryForFirst && index === 0) return resolvePrimaryColor(theme, colorConfig)
  const palette = resolveChartPalette(theme, colorConfig)
  // With more slices than colours, "Other" would get the colour of the first slice, right beside it.
  if (canNameRest(label) && index >= palette.length) return mixColors(theme.textMuted, theme.workspaceBg, 0.5)
  return palette[Math.max(0, Math.floor(index)) % palette.length] ?? theme.primaryAccent
}

/**
 * Filters leave each name the colour that it has among all names. Only where two that are left would look alike, the
 * second takes a free one.
 */
export const keepColors = (
  shown: string[],
  /** Absent without filters. */
  all: string[] | undefined,
  theme: ChartTheme,
  colorConfig?: ChartColorConfig,
): ChartColorConfig | undefined => {
  if (!all) return colorConfig
  const palette = resolveChartPalette(theme, colorConfig)
  const wanted = new Set(shown)
  const taken = new Set<string>()
  const kept = [...new Set([...all, ...shown])].flatMap((name, place) => {
    if (!wanted.has(name)) return []
    const own = resolveItemColor(name, place, theme, colorConfig)
    const color = taken.has(own) ? (palette.find((free) => !taken.has(free)) ?? own) : own
    taken.add(color)
    return [[name, colorToHex(color)] as const]
  })
  return { ...colorConfig, seriesColors: { ...Object.fromEntries(kept), ...colorConfig?.seriesColors } }
}

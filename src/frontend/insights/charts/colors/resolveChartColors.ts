import type { ChartSeriesColors } from '@/frontend/appearance/chartSeries'
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { normalizeHexColor } from '@/shared/appearance/color'
import type { ChartColorConfig } from '@/shared/insights/colorConfig'
import { buildMonochromePalette } from './buildMonochromePalette'
import { CATEGORICAL_PALETTES } from './categoricalPalettes'

/** The colours of the series, in order. A palette that isn't known is the theme's. */
export const resolveChartPalette = (theme: ChartTheme, colorConfig?: ChartColorConfig): ChartSeriesColors => {
  if (colorConfig?.paletteId === 'monochrome') {
    const base = normalizeHexColor(colorConfig.primaryColor) ?? theme.primaryAccent
    return buildMonochromePalette(base, theme.resolvedMode === 'dark')
  }
  const palette = CATEGORICAL_PALETTES.find(({ id }) => id === colorConfig?.paletteId)
  return palette?.colors?.[theme.resolvedMode] ?? theme.series
}

/** The colour of a visual that has only one. */
export const resolvePrimaryColor = (theme: ChartTheme, colorConfig?: ChartColorConfig): string =>
  normalizeHexColor(colorConfig?.primaryColor) ?? resolveChartPalette(theme, colorConfig)[0]

const pinnedColor = (label: string, { seriesColors = {} }: ChartColorConfig): string | undefined =>
  Object.hasOwn(seriesColors, label) ? normalizeHexColor(seriesColors[label]) : undefined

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
  return palette[Math.max(0, Math.floor(index)) % palette.length] ?? theme.primaryAccent
}

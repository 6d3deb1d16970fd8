import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { colorToHex } from '@/shared/appearance/color'
import type { ChartColorConfig } from '@/shared/insights/colorConfig'
import { resolveChartPalette, resolveItemColor } from './resolveChartColors'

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

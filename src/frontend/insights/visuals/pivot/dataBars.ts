/*
 * Gives the bars of a pivot their tints and their widths. How strong a tint is depends on whether
 * the theme is dark, and a width is relative to the largest cell value.
 */
import { resolvePrimaryColor } from '@/frontend/insights/charts/colors/resolveChartColors'
import { type ChartTheme, isDarkTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { colorWithAlpha } from '@/frontend/insights/charts/theme/colorWithAlpha'
import { normalizeHexColor } from '@/shared/appearance/color'
import type { ChartColorConfig } from '@/shared/insights/colorConfig'

/** Two colours, which alternate between columns. */
export const resolveBarColors = (theme: ChartTheme, colorConfig: ChartColorConfig = {}): string[] => {
  const tint = (color: string, dark: number, light: number) =>
    colorWithAlpha(color, isDarkTheme(theme) ? dark : light)
  const { paletteId = 'theme', primaryColor, secondaryColor } = colorConfig
  const second = normalizeHexColor(secondaryColor)
  // A colour that can't be normalized counts as not chosen. The theme's two accents serve only
  // while neither colour nor another palette is set.
  if (!second && !normalizeHexColor(primaryColor) && paletteId === 'theme') {
    return [tint(theme.primaryAccent, 0.24, 0.14), tint(theme.warmAccent, 0.24, 0.16)]
  }
  const main = resolvePrimaryColor(theme, colorConfig)
  // Without a second colour the main one alternates with a weaker tint of itself, so that
  // neighbouring columns still differ.
  return [tint(main, 0.26, 0.16), second ? tint(second, 0.26, 0.16) : tint(main, 0.2, 0.11)]
}

/** In percent of the cell. */
export const barWidth = (value: number | null, maxCellValue: number): number =>
  value === null || maxCellValue <= 0 ? 0 : Math.min(100, Math.round((Math.abs(value) / maxCellValue) * 100))

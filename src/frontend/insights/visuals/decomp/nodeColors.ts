/*
 * Chooses the colours of a decomposition tree. `resolveDecompColors` settles the theme, primary
 * colour and palette once, and `resolveNodeBarColors` then derives a bar's background and accent
 * from them for each node. Sign and "other" bucket are checked before the colour mode, so those
 * nodes look the same in every mode.
 */
import { mixColors } from '@/frontend/insights/charts/colors/mixColors'
import {
  resolveChartPalette,
  resolvePrimaryColor,
} from '@/frontend/insights/charts/colors/resolveChartColors'
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { colorWithAlpha } from '@/frontend/insights/charts/theme/colorWithAlpha'
import type { ChartColorConfig } from '@/shared/insights/colorConfig'
import type { DecompColorMode } from '@/shared/insights/decompConfig'
import type { DecompNode } from '@/shared/insights/engine/decomp/decompTree'

export interface DecompColors {
  colorMode: DecompColorMode
  theme: ChartTheme
  /** The insight's own colour where it has one, else the theme's accent. */
  primaryCss: string
  /** The insight's own colour where it has one, else the first of its palette. */
  primaryResolved: string
  palette: readonly string[]
}

export const resolveDecompColors = (
  colorMode: DecompColorMode,
  theme: ChartTheme,
  colorConfig: ChartColorConfig = {},
): DecompColors => {
  const { primaryColor, paletteId = 'theme' } = colorConfig
  const primaryResolved = resolvePrimaryColor(theme, colorConfig)
  // A chosen colour or a palette other than "theme" counts as the insight's own; without a colour
  // config the theme's accent is used.
  const primaryCss = primaryColor || paletteId !== 'theme' ? primaryResolved : theme.primaryAccent
  return { colorMode, theme, primaryCss, primaryResolved, palette: resolveChartPalette(theme, colorConfig) }
}

/**
 * Starts at the second colour and wraps around: with six colours, level 0 takes index 1 and level
 * 5 takes index 0. An empty palette gives undefined, so callers need a fallback.
 */
export const colorOfLevel = ({ levelIndex }: DecompNode, palette: readonly string[]): string | undefined =>
  palette[(levelIndex + 1) % palette.length]

interface NodeBarColors {
  /** A CSS background, which may be a gradient. */
  barBackground: string
  accentCss: string
}

const plain = (color: string): NodeBarColors => ({ barBackground: color, accentCss: color })

/** From here on a bar turns warm. */
const HOT = 0.72

export const resolveNodeBarColors = (node: DecompNode, colors: DecompColors): NodeBarColors => {
  const { colorMode, theme, primaryCss, primaryResolved, palette } = colors
  const { isActive, barFraction } = node
  // Only the background is weakened, towards the hairline colour; the accent keeps its full
  // strength.
  const faded = (color: string, strength: number) => ({
    barBackground: mixColors(theme.borderHairline, color, strength),
    accentCss: color,
  })
  if (node.isNegative) return plain(theme.roseFg)
  if (node.isOtherBucket) return faded(theme.textMuted, 0.48)
  switch (colorMode) {
    case 'semantic':
      return isActive ? plain(theme.mintFg) : faded(theme.mintFg, 0.48)
    case 'by_level': {
      const color = colorOfLevel(node, palette) ?? primaryResolved
      return { barBackground: isActive ? color : colorWithAlpha(color, 0.48), accentCss: color }
    }
    case 'heat_intensity':
      // Ignores whether the node is active. Below `HOT` the weight of the primary colour rises
      // from 0.35 with the fraction, so 0.5 gives 0.675. Above it the warm accent comes in: 0.86
      // is halfway and gives 0.275, and a full bar gives 0.55.
      return plain(
        barFraction >= HOT
          ? mixColors(primaryResolved, theme.warmAccent, ((barFraction - HOT) / (1 - HOT)) * 0.55)
          : mixColors(theme.borderHairline, primaryResolved, 0.35 + 0.65 * barFraction),
      )
    case 'active_path':
      if (!isActive) return faded(primaryCss, 0.42)
      return node.smartDirection
        ? {
            barBackground: `linear-gradient(90deg, ${primaryCss}, ${theme.warmAccent})`,
            accentCss: primaryCss,
          }
        : plain(primaryCss)
  }
}

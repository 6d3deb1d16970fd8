import type { ChartSeriesColors } from '@/frontend/appearance/chartSeries'
import { hueDistance } from '@/frontend/appearance/colorArithmetic'
import type { ResolvedMode } from '@/frontend/appearance/themeMode'
import { hexToOklch, oklchToHex } from './oklch'
import { standOut } from './standOut'

interface SeriesHue {
  hue: number
  /** Neighbours on the circle differ in lightness too, for whoever can't tell their hues apart. */
  isPale: boolean
}

const RED: SeriesHue = { hue: 25, isPale: false }

/** Red, orange, gold, green, teal, cyan, blue, violet, rose. */
const HUES: readonly SeriesHue[] = [
  RED,
  { hue: 55, isPale: true },
  { hue: 88, isPale: true },
  { hue: 145, isPale: false },
  { hue: 185, isPale: true },
  { hue: 225, isPale: false },
  { hue: 260, isPale: true },
  { hue: 300, isPale: false },
  { hue: 350, isPale: true },
]

const LIGHTNESS = {
  light: { deep: 0.54, pale: 0.64, grey: 0.55 },
  dark: { deep: 0.69, pale: 0.79, grey: 0.71 },
}

const CHROMA = 0.15
const MIN_CONTRAST = 3

/** A theme's charts begin with its two accents. Five hues follow, each as far as can be from those before it. */
export const buildPaletteSeries = (
  primaryAccent: string,
  warmAccent: string,
  workspaceBg: string,
  mode: ResolvedMode,
): ChartSeriesColors => {
  const primary = hexToOklch(primaryAccent)
  const warm = hexToOklch(warmAccent)
  const usedHues = primary.chroma > 0.03 ? [primary.hue] : []

  const distanceToUsed = (hue: number): number =>
    Math.min(180, ...usedHues.map((used) => hueDistance(used, hue)))

  const next = (): string => {
    const { hue, isPale } = HUES.reduce(
      (best, other) => (distanceToUsed(other.hue) > distanceToUsed(best.hue) ? other : best),
      RED,
    )
    usedHues.push(hue)
    const lightness = isPale ? LIGHTNESS[mode].pale : LIGHTNESS[mode].deep
    return standOut({ lightness, chroma: CHROMA, hue }, workspaceBg, MIN_CONTRAST)
  }

  const second = (): string => {
    if (warm.chroma < 0.05 || distanceToUsed(warm.hue) < 30) return next()
    usedHues.push(warm.hue)
    return standOut(warm, workspaceBg, MIN_CONTRAST)
  }

  const grey = oklchToHex({ lightness: LIGHTNESS[mode].grey, chroma: 0.03, hue: primary.hue })
  return [primaryAccent, second(), next(), next(), next(), next(), next(), grey]
}

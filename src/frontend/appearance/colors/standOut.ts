import { getContrastRatio, getRelativeLuminance } from '@/shared/appearance/contrast'
import { type Oklch, oklchToHex } from './oklch'
import { findNearestPassing } from './readableColor'

/** The colour, made darker on light ground or lighter on dark ground just as far as the contrast asks. */
export const standOut = (color: Oklch, ground: string, minRatio: number): string => {
  const colorAt = (lightness: number): string => oklchToHex({ ...color, lightness })
  const passes = (hex: string): boolean => getContrastRatio(hex, ground) >= minRatio
  const own = colorAt(color.lightness)
  if (passes(own)) return own
  return findNearestPassing(color.lightness, getRelativeLuminance(ground) > 0.18 ? 0 : 1, colorAt, passes)
}

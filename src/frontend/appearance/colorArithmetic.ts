/*
 * Converts between hex colours and HSL, and measures hues on a circle. Hues are in degrees outside
 * and fractions of a turn inside `hslToHex`, while saturation and lightness run from 0 to 1.
 */
import { parseHexRgb, type Rgb, rgbToHex } from '@/shared/appearance/color'
import { clamp } from '@/shared/clamp'

interface HslColor {
  /** Degrees, from 0 up to 360. */
  h: number
  /** From 0 to 1, like `l`. */
  s: number
  l: number
}

/**
 * `%` keeps the sign in JavaScript, so -30 needs the added turn to become 330.
 */
export const wrapHue = (h: number): number => ((h % 360) + 360) % 360

/** The shorter way around the circle, in degrees. */
export const hueDistance = (a: number, b: number): number => {
  // 350 and 10 lie 340 apart one way and 20 the other; the result never exceeds 180.
  const distance = Math.abs(wrapHue(a) - wrapHue(b))
  return Math.min(distance, 360 - distance)
}

const rgbToHsl = (red: number, green: number, blue: number): HslColor => {
  const [r, g, b] = [red / 255, green / 255, blue / 255]
  const max = Math.max(r, g, b)
  const min = Math.min(r, g, b)
  const delta = max - min
  const l = (max + min) / 2
  // Greys have no hue, so 0 stands for it. Leaving here also avoids dividing by zero.
  if (delta === 0) return { h: 0, s: 0, l }
  const s = delta / (l > 0.5 ? 2 - max - min : max + min)
  // Negative when red leads and blue exceeds green: #FF00AA gives -40 degrees, which wraps to 320.
  const sector = max === r ? (g - b) / delta : max === g ? (b - r) / delta + 2 : (r - g) / delta + 4
  return { h: wrapHue(sector * 60), s, l }
}

export const hslToHex = (h: number, s: number, l: number): string => {
  const hue = wrapHue(h) / 360
  const saturation = clamp(s, 0, 1)
  const lightness = clamp(l, 0, 1)
  // `q` is the highest channel value and `p` the lowest, with the lightness halfway between them.
  const q = lightness < 0.5 ? lightness * (1 + saturation) : lightness + saturation - lightness * saturation
  const p = 2 * lightness - q
  // Red, green and blue read the same curve a third of a turn apart, so a position can leave 0 to
  // 1 by at most one third and one correction is enough.
  const channel = (position: number): number => {
    const t = position < 0 ? position + 1 : position > 1 ? position - 1 : position
    if (t < 1 / 6) return p + (q - p) * 6 * t
    if (t < 1 / 2) return q
    if (t < 2 / 3) return p + (q - p) * (2 / 3 - t) * 6
    return p
  }
  return rgbToHex(channel(hue + 1 / 3) * 255, channel(hue) * 255, channel(hue - 1 / 3) * 255)
}

const DEFAULT_BRAND_PRIMARY: Rgb = [23, 63, 112]

/** What is no hex colour reads as the default brand's primary. */
export const hexToHsl = (hex: string): HslColor => rgbToHsl(...(parseHexRgb(hex) ?? DEFAULT_BRAND_PRIMARY))

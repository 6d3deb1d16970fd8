import { wrapHue } from '@/frontend/appearance/colorArithmetic'
import { parseHexRgb, rgbToHex } from '@/shared/appearance/color'

/** A colour as the eye sees it: equal lightness looks equally light and equal chroma equally strong in any hue. */
export interface Oklch {
  /** From 0 to 1. */
  lightness: number
  /** 0 for grey; 0.3 is about as strong as a screen shows it. */
  chroma: number
  /** Degrees. */
  hue: number
}

const toLinear = (channel: number): number => {
  const share = channel / 255
  return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
}

const toByte = (linear: number): number =>
  255 * (linear <= 0.0031308 ? linear * 12.92 : 1.055 * linear ** (1 / 2.4) - 0.055)

export const hexToOklch = (hex: string): Oklch => {
  const [red, green, blue] = parseHexRgb(hex) ?? [0, 0, 0]
  const [r, g, b] = [toLinear(red), toLinear(green), toLinear(blue)]
  const l = Math.cbrt(0.4122214708 * r + 0.5363325363 * g + 0.0514459929 * b)
  const m = Math.cbrt(0.2119034982 * r + 0.6806995451 * g + 0.1073969566 * b)
  const s = Math.cbrt(0.0883024619 * r + 0.2817188376 * g + 0.6299787005 * b)
  const a = 1.9779984951 * l - 2.428592205 * m + 0.4505937099 * s
  const yellow = 0.0259040371 * l + 0.7827717662 * m - 0.808675766 * s
  return {
    lightness: 0.2104542553 * l + 0.793617785 * m - 0.0040720468 * s,
    chroma: Math.hypot(a, yellow),
    hue: wrapHue((Math.atan2(yellow, a) * 180) / Math.PI),
  }
}

/** Chroma that a screen can't show is lost. */
export const oklchToHex = ({ lightness, chroma, hue }: Oklch): string => {
  const angle = (hue * Math.PI) / 180
  const a = chroma * Math.cos(angle)
  const b = chroma * Math.sin(angle)
  const l = (lightness + 0.3963377774 * a + 0.2158037573 * b) ** 3
  const m = (lightness - 0.1055613458 * a - 0.0638541728 * b) ** 3
  const s = (lightness - 0.0894841775 * a - 1.291485548 * b) ** 3
  return rgbToHex(
    toByte(4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s),
    toByte(-1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s),
    toByte(-0.0041960863 * l - 0.7034186147 * m + 1.707614701 * s),
  )
}

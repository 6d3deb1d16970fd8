import { mixHex } from '@/frontend/appearance/colorArithmetic'
import { colorToHex, parseColorRgb } from '@/shared/appearance/color'

/** From `from` at a ratio of 0 to `to` at 1, as `rgb(…)`. Where one is no colour, the nearer one as it is. */
export const mixColors = (from: string, to: string, ratio: number): string => {
  if (!parseColorRgb(from) || !parseColorRgb(to)) return Number.isFinite(ratio) && ratio >= 0.5 ? to : from
  return `rgb(${parseColorRgb(mixHex(colorToHex(from), colorToHex(to), ratio))?.join(', ')})`
}

export const mixColorsHex = (from: string, to: string, ratio: number): string =>
  colorToHex(mixColors(from, to, ratio))

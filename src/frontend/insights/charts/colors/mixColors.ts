import { colorToHex, mixHex, parseColorRgb } from '@/shared/appearance/color'

/** Mixes `from` (ratio 0) and `to` (ratio 1) to `rgb(…)`. If one is no colour, returns the nearer one. */
export const mixColors = (from: string, to: string, ratio: number): string => {
  if (!parseColorRgb(from) || !parseColorRgb(to)) return Number.isFinite(ratio) && ratio >= 0.5 ? to : from
  return `rgb(${parseColorRgb(mixHex(colorToHex(from), colorToHex(to), ratio))?.join(', ')})`
}

export const mixColorsHex = (from: string, to: string, ratio: number): string =>
  colorToHex(mixColors(from, to, ratio))

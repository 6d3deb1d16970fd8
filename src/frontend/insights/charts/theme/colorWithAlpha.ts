import { parseColorRgb } from '@/shared/appearance/color'

/** A text that is no colour is returned as it is. */
export const colorWithAlpha = (color: string, alpha: number): string => {
  const rgb = parseColorRgb(color)
  return rgb ? `rgba(${rgb.join(', ')}, ${alpha})` : color
}

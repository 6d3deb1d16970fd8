import { parseColorRgb } from '@/shared/appearance/color'

/** What is no colour stays as it is. */
export const colorWithAlpha = (color: string, alpha: number): string => {
  const rgb = parseColorRgb(color)
  return rgb ? `rgba(${rgb.join(', ')}, ${alpha})` : color
}

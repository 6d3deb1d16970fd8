import { DEFAULT_CONTRAST_DARK_TEXT, parseColorRgb } from './color'

export const DEFAULT_CONTRAST_LIGHT_TEXT = '#FFFFFF'

const toLinear = (channel: number): number => {
  const share = channel / 255
  return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
}

/** From 0 for black to 1 for white, as WCAG 2.0 measures it. An invalid colour counts as black. */
export const getRelativeLuminance = (color: string): number => {
  const [red, green, blue] = parseColorRgb(color) ?? [0, 0, 0]
  return 0.2126 * toLinear(red) + 0.7152 * toLinear(green) + 0.0722 * toLinear(blue)
}

/** From 1 for equal colours to 21 for black on white. */
export const getContrastRatio = (first: string, second: string): number => {
  const luminances = [getRelativeLuminance(first), getRelativeLuminance(second)]
  return (Math.max(...luminances) + 0.05) / (Math.min(...luminances) + 0.05)
}

/** The one of the two text colours that is easier to read on the background, as it was given. */
export const getContrastingTextColor = (
  background: string,
  darkText = DEFAULT_CONTRAST_DARK_TEXT,
  lightText = DEFAULT_CONTRAST_LIGHT_TEXT,
): string =>
  getContrastRatio(background, lightText) >= getContrastRatio(background, darkText) ? lightText : darkText

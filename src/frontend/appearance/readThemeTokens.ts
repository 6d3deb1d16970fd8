import { normalizeHexColor, rgbToHex } from '@/shared/appearance/color'
import { THEME_TOKENS, type ThemeTokens, toCssVariable } from '@/shared/appearance/themeTokens'
import { DEFAULT_PALETTE } from './palettes'

/** The system's contrast settings use colour names and mixtures, which only a canvas can resolve. */
const paintToHex = (color: string): string => {
  const context = new OffscreenCanvas(1, 1).getContext('2d')
  if (!context) return color
  context.fillStyle = color
  context.fillRect(0, 0, 1, 1)
  const [red = 0, green = 0, blue = 0] = context.getImageData(0, 0, 1, 1).data
  return rgbToHex(red, green, blue)
}

/** The colours now on the screen, for what is drawn without the style sheet. */
export const readThemeTokens = (): ThemeTokens => {
  const tokens = { ...DEFAULT_PALETTE.light }
  if (typeof document === 'undefined') return tokens
  const style = getComputedStyle(document.documentElement)
  for (const token of THEME_TOKENS) {
    const color = style.getPropertyValue(toCssVariable(token)).trim()
    if (color) tokens[token] = normalizeHexColor(color) ?? paintToHex(color)
  }
  return tokens
}

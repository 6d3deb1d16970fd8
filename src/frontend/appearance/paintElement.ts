import { type ThemeTokens, tokensToCssVariables } from '@/shared/appearance/themeTokens'
import type { ResolvedMode } from './themeMode'

/** Gives an element and all within it the colours of a theme. */
export const paintElement = (element: HTMLElement, tokens: ThemeTokens, mode: ResolvedMode): void => {
  for (const [name, color] of Object.entries(tokensToCssVariables(tokens))) {
    element.style.setProperty(name, color)
  }
  element.style.setProperty('color-scheme', mode)
  element.dataset.theme = mode
}

import { workbench } from '@/frontend/shell/workbench'
import type { BrandKitProfile } from '@/shared/appearance/brandKit'
import type { ThemeTokens } from '@/shared/appearance/themeTokens'
import { generateBrandThemeTokens } from './colors/brandTheme'
import { getPaletteById } from './findPalette'
import { paintElement } from './paintElement'
import { type ResolvedMode, resolveMode, type ThemeMode } from './themeMode'

type BrandColors = Pick<BrandKitProfile, 'id' | 'primaryHex' | 'accentHex'>

/** The colours of both modes: those of the brand if there is one, else those of the palette. */
export const getThemeTokens = (
  paletteId: string,
  brandOverride: BrandColors | null,
): Record<ResolvedMode, ThemeTokens> =>
  brandOverride
    ? generateBrandThemeTokens(brandOverride.primaryHex, brandOverride.accentHex)
    : getPaletteById(paletteId)

/** Some controls fade when their colour changes and others don't: here all change at once. */
const withoutFades = (root: HTMLElement, change: () => void): void => {
  root.dataset.repainting = ''
  change()
  // Reading a size makes the browser take over the new colours while fades are off.
  void root.offsetHeight
  delete root.dataset.repainting
}

/** Painting the same colours again would restyle the whole window twice. */
let painted: ThemeTokens | undefined

/** Shows the theme in the whole window, and tells the window the colour of its controls. */
export const applyThemeToDocument = (
  paletteId: string,
  mode: ThemeMode,
  brandOverride: BrandColors | null = null,
): ResolvedMode => {
  const resolvedMode = resolveMode(mode)
  const tokens = getThemeTokens(paletteId, brandOverride)[resolvedMode]
  if (typeof document !== 'undefined' && tokens !== painted) {
    painted = tokens
    const root = document.documentElement
    withoutFades(root, () => {
      paintElement(root, tokens, resolvedMode)
      root.dataset.palette = brandOverride ? `brand-${brandOverride.id}` : getPaletteById(paletteId).id
      if (brandOverride) root.dataset.brandKit = brandOverride.id
      else delete root.dataset.brandKit
    })
  }
  workbench.app.setTitleBarOverlay(tokens.textPrimary).catch(() => {})
  return resolvedMode
}

/*
 * Turns a small seed of swatches and accents into the full token sets of a light and a dark theme.
 * Both derivations read the seed's swatches in OKLCH, lay out surfaces by lightness, and let
 * standOut find text colours against the surface that is hardest to read on. The accents pass
 * through unchanged and also start the chart series, while status colours come from shared
 * constants. derivePalette wraps both derivations in getters that remember their result.
 */
import { toSeriesTokens } from '@/frontend/appearance/chartSeries'
import { mixHex } from '@/shared/appearance/color'
import type { ThemeTokens } from '@/shared/appearance/themeTokens'
import { hexToOklch, oklchToHex } from './oklch'
import { buildPaletteSeries } from './paletteSeries'
import { PURE_WHITE } from './readableColor'
import { standOut } from './standOut'
import { SHARED_DARK_STATUS, SHARED_LIGHT_STATUS } from './statusColors'

/**
 * Order matters: the derivations read the first entry as ink and the last as tint.
 */
type Swatches = readonly [ink: string, string, string, tint: string]

/** A named pair of themes that the user can pick. */
export interface ThemePalette {
  id: string
  name: string
  swatches: Swatches
  light: ThemeTokens
  dark: ThemeTokens
}

/**
 * The light theme needs no ground of its own because its workspace is always white; the dark one
 * is built around the given workspaceBg.
 */
interface PaletteSeed {
  id: string
  name: string
  swatches: Swatches
  light: Pick<ThemeTokens, 'primaryAccent' | 'warmAccent'>
  dark: Pick<ThemeTokens, 'workspaceBg' | 'primaryAccent' | 'warmAccent'>
}

/**
 * Surfaces and lines lie as far from the workspace as they do in the default theme; their hue is the palette's.
 * Texts are only as strong as they must be to be read on every surface.
 */
const deriveLightTokens = ({ swatches, light }: PaletteSeed): ThemeTokens => {
  const ink = hexToOklch(swatches[0])
  const tint = hexToOklch(swatches[3])
  const surface = (lightness: number, strength: number): string =>
    oklchToHex({ lightness, chroma: tint.chroma * strength, hue: tint.hue })
  // The darkest of the light surfaces. Text that reaches its ratio here has more contrast on the
  // two lighter ones.
  const outerShell = surface(0.942, 1.1)
  // A nearly grey ink has no dependable hue, so texts then borrow the tint's hue at a faint 0.015
  // chroma.
  const textTone = ink.chroma > 0.012 ? ink : { chroma: 0.015, hue: tint.hue }
  // The search starts at lightness 1, which fails on this light shell, so the result is the
  // lightest tone that reaches the ratio.
  const text = (minRatio: number): string =>
    standOut(
      { lightness: 1, chroma: Math.min(textTone.chroma, 0.06), hue: textTone.hue },
      outerShell,
      minRatio,
    )
  return {
    outerShell,
    workspaceBg: PURE_WHITE,
    workspaceSubtle: surface(0.981, 0.4),
    primaryAccent: light.primaryAccent,
    primaryAccentFg: PURE_WHITE,
    warmAccent: light.warmAccent,
    warmAccentSoft: mixHex(PURE_WHITE, light.warmAccent, 0.12),
    borderHairline: surface(0.869, 1.8),
    borderSubtle: surface(0.923, 1.3),
    textPrimary: standOut(ink, PURE_WHITE, 12),
    textSecondary: text(6),
    textMuted: text(4.6),
    selectedNavPill: PURE_WHITE,
    ...SHARED_LIGHT_STATUS,
    ...toSeriesTokens(buildPaletteSeries(light.primaryAccent, light.warmAccent, PURE_WHITE, 'light')),
  }
}

const deriveDarkTokens = ({ swatches, dark }: PaletteSeed): ThemeTokens => {
  const { workspaceBg, primaryAccent, warmAccent } = dark
  const tint = hexToOklch(swatches[3])
  const ground = hexToOklch(workspaceBg)
  // The floor keeps a trace of colour in surfaces around a nearly grey ground: a chroma of 0.004
  // counts as 0.012, which gives the shell 0.0096.
  const chroma = Math.max(ground.chroma, 0.012)
  // Steps are relative to the workspace: at lightness 0.2 the shell lies at 0.155 and the selected
  // pill at 0.275.
  const surface = (step: number, strength: number): string =>
    oklchToHex({ lightness: ground.lightness + step, chroma: chroma * strength, hue: ground.hue })
  const outerShell = surface(-0.045, 0.8)
  const workspaceSubtle = surface(0.04, 1.15)
  const selectedNavPill = surface(0.075, 1.3)
  // Measured against the pill, the lightest filled surface, so the darker ones give more contrast.
  const text = (minRatio: number): string =>
    standOut({ lightness: 0.5, chroma: tint.chroma * 1.3, hue: tint.hue }, selectedNavPill, minRatio)
  return {
    outerShell,
    workspaceBg,
    workspaceSubtle,
    primaryAccent,
    primaryAccentFg: outerShell,
    warmAccent,
    warmAccentSoft: mixHex(workspaceBg, warmAccent, 0.16),
    borderHairline: surface(0.12, 1.3),
    borderSubtle: surface(0.07, 1.2),
    textPrimary: oklchToHex({ lightness: 0.975, chroma: tint.chroma * 0.5, hue: tint.hue }),
    textSecondary: text(6.5),
    textMuted: text(4.5),
    selectedNavPill,
    ...SHARED_DARK_STATUS,
    ...toSeriesTokens(buildPaletteSeries(primaryAccent, warmAccent, workspaceBg, 'dark')),
  }
}

/** Its colours are worked out when they are first read: a start needs those of one palette only. */
export const derivePalette = (seed: PaletteSeed): ThemePalette => {
  let light: ThemeTokens | undefined
  let dark: ThemeTokens | undefined
  return {
    ...seed,
    // Stands after the spread so that it replaces the seed's partial light tokens. Later reads
    // return the same object.
    get light() {
      light ??= deriveLightTokens(seed)
      return light
    },
    get dark() {
      dark ??= deriveDarkTokens(seed)
      return dark
    },
  }
}

/*
 * Derives complete light and dark themes from a brand's primary and accent. Both texts are
 * normalised first, then give a faint tint that is mixed into fixed base colours for surfaces,
 * lines and text. Accents and chart colours come from the brand colours themselves, fitted to each
 * mode's workspace. Status colours are shared by all brands. The contrast report runs the same
 * generation, so its figures belong to the theme that is really produced.
 */
import { buildChartSeries, toSeriesTokens } from '@/frontend/appearance/chartSeries'
import { hexToHsl, hslToHex } from '@/frontend/appearance/colorArithmetic'
import { DEFAULT_BRAND_ACCENT_HEX, DEFAULT_BRAND_PRIMARY_HEX } from '@/shared/appearance/brandKit'
import { mixHex, normalizeHexColor } from '@/shared/appearance/color'
import { getContrastRatio } from '@/shared/appearance/contrast'
import type { ThemeTokens } from '@/shared/appearance/themeTokens'
import { clamp } from '@/shared/clamp'
import {
  deriveDarkPrimaryAccent,
  deriveLightPrimaryAccent,
  deriveWarmAccent,
  LIGHT_WORKSPACE_BG,
} from './brandAccents'
import {
  DARK_INK_TARGET,
  ensureMinContrast,
  LIGHT_INK_TARGET,
  PURE_WHITE,
  resolveAccessibleFg,
} from './readableColor'
import { SHARED_DARK_STATUS, SHARED_LIGHT_STATUS } from './statusColors'

interface GeneratedBrandTheme {
  light: ThemeTokens
  dark: ThemeTokens
  /**
   * In order: dark workspace, light primary accent, light warm accent, light outer shell.
   */
  swatches: [string, string, string, string]
}

interface BrandContrastReport {
  /** The brand's primary was hard to read on white and was darkened. */
  autoTuned: boolean
  /**
   * Both ratios compare an accent with the text on it, not with the workspace.
   */
  lightAccentRatio: number
  darkAccentRatio: number
}

/**
 * Everything after this step can count on a readable colour in one spelling.
 */
const toPrimary = (raw: string): string => normalizeHexColor(raw) ?? DEFAULT_BRAND_PRIMARY_HEX
const toAccent = (raw: string): string => normalizeHexColor(raw) ?? DEFAULT_BRAND_ACCENT_HEX

/** What the surfaces of each mode are tinted with. */
const deriveTints = (primary: string, accent: string): { light: string; dark: string } => {
  const primaryHsl = hexToHsl(primary)
  const accentHsl = hexToHsl(accent)
  const isPrimaryTinted = primaryHsl.s >= 0.08
  // The primary's hue, else the accent's, else a slate hue. This limit is lower than the one for
  // chart colours, so a primary of saturation 0.1 tints the surfaces but leads no chart.
  const hue = isPrimaryTinted ? primaryHsl.h : accentHsl.s >= 0.08 ? accentHsl.h : 215
  // Keeps strong brands from flooding the surfaces: #173F70 has a saturation of about 0.66 and is
  // cut to 0.42, then to 0.36 for the dark tint.
  const saturation = isPrimaryTinted ? clamp(primaryHsl.s, 0.12, 0.42) : 0.14
  return {
    light: hslToHex(hue, saturation, 0.45),
    dark: hslToHex(hue, clamp(saturation, 0.1, 0.36), 0.22),
  }
}

const generateLightTokens = (primary: string, accent: string, tint: string): ThemeTokens => {
  // Settled before the rest, since secondary and muted text are measured against it.
  const workspaceSubtle = mixHex('#F8FAFC', tint, 0.05)
  const primaryAccent = deriveLightPrimaryAccent(primary)
  const warmAccent = deriveWarmAccent(accent, false, LIGHT_WORKSPACE_BG)
  // Mixing in the tint can cost contrast, so the ratio is enforced on the mixed colour, against
  // the surface the text is tuned for.
  const text = (color: string, share: number, background: string, minRatio: number): string =>
    ensureMinContrast(mixHex(color, tint, share), background, DARK_INK_TARGET, minRatio)
  return {
    outerShell: mixHex('#EDF1F6', tint, 0.12),
    workspaceBg: LIGHT_WORKSPACE_BG,
    workspaceSubtle,
    primaryAccent,
    primaryAccentFg: resolveAccessibleFg(primaryAccent),
    warmAccent,
    warmAccentSoft: mixHex(PURE_WHITE, warmAccent, 0.12),
    borderHairline: mixHex('#CBD5E1', tint, 0.18),
    borderSubtle: mixHex('#E2E8F0', tint, 0.11),
    textPrimary: text('#111827', 0.12, LIGHT_WORKSPACE_BG, 12),
    textSecondary: text('#475569', 0.14, workspaceSubtle, 5.5),
    textMuted: text('#64748B', 0.12, workspaceSubtle, 4.6),
    selectedNavPill: PURE_WHITE,
    ...SHARED_LIGHT_STATUS,
    ...toSeriesTokens(buildChartSeries(primary, accent, false, LIGHT_WORKSPACE_BG)),
  }
}

const generateDarkTokens = (primary: string, accent: string, tint: string): ThemeTokens => {
  // Tinted, unlike the white light workspace, so it differs by brand. The accents, the primary
  // text and the chart colours need the finished value, not the base colour.
  const workspaceBg = mixHex('#12161E', tint, 0.22)
  const workspaceSubtle = mixHex('#1A202B', tint, 0.24)
  const primaryAccent = deriveDarkPrimaryAccent(primary, workspaceBg)
  const warmAccent = deriveWarmAccent(accent, true, workspaceBg)
  return {
    outerShell: mixHex('#0B0E14', tint, 0.24),
    workspaceBg,
    workspaceSubtle,
    primaryAccent,
    primaryAccentFg: resolveAccessibleFg(primaryAccent),
    warmAccent,
    warmAccentSoft: mixHex(workspaceBg, warmAccent, 0.2),
    borderHairline: mixHex('#2E3748', tint, 0.28),
    borderSubtle: mixHex('#222A38', tint, 0.25),
    textPrimary: ensureMinContrast(mixHex('#F3F6FA', tint, 0.05), workspaceBg, PURE_WHITE, 12),
    textSecondary: ensureMinContrast(mixHex('#B4C1D2', tint, 0.08), workspaceSubtle, LIGHT_INK_TARGET, 6.5),
    textMuted: ensureMinContrast(mixHex('#8A99AE', tint, 0.08), workspaceSubtle, LIGHT_INK_TARGET, 4.6),
    selectedNavPill: mixHex('#232C3B', tint, 0.28),
    ...SHARED_DARK_STATUS,
    ...toSeriesTokens(buildChartSeries(primary, accent, true, workspaceBg)),
  }
}

/** A whole theme from a brand's two colours. A text that is no hex colour counts as the default one. */
export const generateBrandThemeTokens = (primaryHex: string, accentHex: string): GeneratedBrandTheme => {
  // Normalised once here, so both modes, the tints and the charts start from the same two colours.
  const primary = toPrimary(primaryHex)
  const accent = toAccent(accentHex)
  const tints = deriveTints(primary, accent)
  const light = generateLightTokens(primary, accent, tints.light)
  const dark = generateDarkTokens(primary, accent, tints.dark)
  // Three of the four come from the light theme; only the first is dark.
  return {
    light,
    dark,
    swatches: [dark.workspaceBg, light.primaryAccent, light.warmAccent, light.outerShell],
  }
}

export const evaluateBrandContrast = (primaryHex: string, accentHex: string): BrandContrastReport => {
  const { light, dark } = generateBrandThemeTokens(primaryHex, accentHex)
  // The primary is normalised before the comparison. Otherwise "#173f70" would count as tuned
  // merely for its lower-case letters.
  return {
    autoTuned: light.primaryAccent !== toPrimary(primaryHex),
    lightAccentRatio: getContrastRatio(light.primaryAccent, light.primaryAccentFg),
    darkAccentRatio: getContrastRatio(dark.primaryAccent, dark.primaryAccentFg),
  }
}

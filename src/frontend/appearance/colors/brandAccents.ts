/*
 * Fits a brand's primary and accent to light and dark workspaces. Hue is kept where the colour has
 * one, saturation and lightness are held within limits, and greys are handled apart because their
 * hue means nothing. Contrast is corrected last, except for the light warm accent, which is only
 * clamped.
 */
import { hexToHsl, hslToHex } from '@/frontend/appearance/colorArithmetic'
import { getContrastRatio, getRelativeLuminance } from '@/shared/appearance/contrast'
import { clamp } from '@/shared/clamp'
import {
  DARK_INK_TARGET,
  ensureMinContrast,
  findNearestPassing,
  LIGHT_INK_TARGET,
  PURE_WHITE,
  resolveAccessibleFg,
} from './readableColor'

export const LIGHT_WORKSPACE_BG = PURE_WHITE

const PALE_SLATE = '#CBD5E1'

/** The brand's primary itself where white shows it well, else the lightest tone of its hue that white does. */
export const deriveLightPrimaryAccent = (primaryHex: string): string => {
  const passes = (color: string): boolean => getContrastRatio(color, LIGHT_WORKSPACE_BG) >= 4.6
  // Returned untouched, so a caller can tell by comparison whether the colour was changed.
  if (passes(primaryHex)) return primaryHex
  const { h, s, l } = hexToHsl(primaryHex)
  const saturation = clamp(s, 0.35, 0.9)
  const accent =
    s < 0.12
      ? primaryHex
      : findNearestPassing(Math.min(l, 0.55), 0.08, (lightness) => hslToHex(h, saturation, lightness), passes)
  // Does the work for greys, which skip the search: white becomes #73757B.
  return ensureMinContrast(accent, LIGHT_WORKSPACE_BG, DARK_INK_TARGET, 4.6)
}

const toDarkAccent = (primaryHex: string): string => {
  const { h, s, l } = hexToHsl(primaryHex)
  if (s >= 0.1) return hslToHex(h, clamp(s, 0.45, 0.85), clamp(l, 0.62, 0.78))
  // A pale grey such as white stays; #808080 falls below the limit and becomes slate.
  return getRelativeLuminance(primaryHex) > 0.5 ? primaryHex : PALE_SLATE
}

export const deriveDarkPrimaryAccent = (primaryHex: string, darkWorkspaceBg: string): string => {
  const accent = ensureMinContrast(toDarkAccent(primaryHex), darkWorkspaceBg, LIGHT_INK_TARGET, 4.8)
  // An accent that stands out from the workspace may still carry its own text poorly, so that is
  // checked too.
  return getContrastRatio(accent, resolveAccessibleFg(accent)) >= 4.6
    ? accent
    : ensureMinContrast(accent, DARK_INK_TARGET, LIGHT_INK_TARGET, 4.8)
}

export const deriveWarmAccent = (accentHex: string, dark: boolean, darkWorkspaceBg: string): string => {
  const { h, s, l } = hexToHsl(accentHex)
  const isGrey = s < 0.1
  if (!dark) return isGrey ? '#64748B' : hslToHex(h, clamp(s, 0.45, 0.9), clamp(l, 0.34, 0.54))
  const accent = isGrey ? PALE_SLATE : hslToHex(h, clamp(s, 0.48, 0.88), clamp(l, 0.56, 0.74))
  return ensureMinContrast(accent, darkWorkspaceBg, LIGHT_INK_TARGET, 4.5)
}

import { BACKGROUND_INTENSITIES, BACKGROUND_TINTS } from '@/shared/appearance/background'
import { BACKGROUND_SCRIM_PERCENT, BACKGROUND_TINT_PRESETS } from '@/shared/appearance/backgroundLayers'
import { parseColorRgb, rgbToHex } from '@/shared/appearance/color'
import { clamp } from '@/shared/clamp'
import type {
  ExportBackground,
  ExportBrandStamp,
  ExportThemeColors,
  InsightExportRequest,
} from '@/shared/exports/insightExport'
import { isSafeColor, sanitizeLogoDataUrl, sanitizeRasterDataUrl } from '@/shared/exports/safeValues'
import { trimmed } from '@/shared/storedValues'
import { joinNotes, type ReportContent, resolveContent } from './reportContent'

/** A request after its checks: what pages and slides are drawn from. Its texts are still to be escaped. */
export interface Report {
  /** Empty where the request has none, like the subtitle. */
  title: string
  subtitle: string
  /** The end of the subtitle. Without these notes, the figures can't be understood. */
  notes: string
  date: string
  theme: ExportThemeColors
  background: ResolvedExportBackground | undefined
  stamp: ResolvedExportBrandStamp | undefined
  content: ReportContent | undefined
}

export interface ResolvedExportBackground {
  dataUrl: string
  blur: boolean
  isDark: boolean
  /** Of the photo, in per cent. */
  opacity: number
  /** Of the veil in the page's colour, from 0 to 1. */
  scrimOpacity: number
  tint: { color: string; opacity: number } | undefined
}

export type ResolvedExportBrandStamp = Omit<ExportBrandStamp, 'primaryHex' | 'accentHex'>

export const DEFAULT_EXPORT_THEME: ExportThemeColors = {
  background: '#FFFFFF',
  surface: '#F8FAFC',
  primaryAccent: '#173B63',
  primaryAccentFg: '#FFFFFF',
  warmAccent: '#F28B66',
  textPrimary: '#0F172A',
  textSecondary: '#475569',
  border: '#CBD5E1',
}

/** "#RRGGBB", or nothing for what can't be read as a colour. */
export const safeCssHex = (color: unknown): string | undefined => {
  const rgb = parseColorRgb(color)
  return rgb ? rgbToHex(...rgb) : undefined
}

export const mapTheme = (pick: (role: keyof ExportThemeColors) => string): ExportThemeColors => ({
  background: pick('background'),
  surface: pick('surface'),
  primaryAccent: pick('primaryAccent'),
  primaryAccentFg: pick('primaryAccentFg'),
  warmAccent: pick('warmAccent'),
  textPrimary: pick('textPrimary'),
  textSecondary: pick('textSecondary'),
  border: pick('border'),
})

const resolveTheme = (colors: Partial<ExportThemeColors> | undefined): ExportThemeColors =>
  mapTheme((role) => {
    const color = colors?.[role]
    return isSafeColor(color) ? color.trim() : DEFAULT_EXPORT_THEME[role]
  })

const resolveExportBrandStamp = (
  stamp: ExportBrandStamp | undefined,
): ResolvedExportBrandStamp | undefined => {
  const name = trimmed(stamp?.name)
  if (!stamp || !name) return undefined
  return {
    name,
    logoDataUrl: sanitizeLogoDataUrl(stamp.logoDataUrl),
    footerNote: trimmed(stamp.footerNote) || undefined,
    hideTessarelWatermark: Boolean(stamp.hideTessarelWatermark),
  }
}

const resolveExportBackground = (
  background: ExportBackground | undefined,
): ResolvedExportBackground | undefined => {
  const dataUrl = sanitizeRasterDataUrl(background?.dataUrl)
  if (!background || !dataUrl) return undefined
  const { opacity = Number.NaN, blur, isDark } = background
  const mode = isDark ? 'dark' : 'light'
  const intensity = BACKGROUND_INTENSITIES.find((known) => known === background.intensity) ?? 'balanced'
  const tintId = BACKGROUND_TINTS.find((known) => known === background.tint)
  const tint = tintId && BACKGROUND_TINT_PRESETS[tintId]
  return {
    dataUrl,
    blur: Boolean(blur),
    isDark: Boolean(isDark),
    opacity: Number.isFinite(opacity) ? clamp(Math.round(opacity), 10, 100) : 100,
    scrimOpacity: BACKGROUND_SCRIM_PERCENT[mode][intensity] / 100,
    tint: tint && { color: tint.color, opacity: tint.alpha[mode] },
  }
}

/** What doesn't pass its check is left out. Throws only for a picture that is damaged. */
export const resolveReport = (request: InsightExportRequest, now = new Date()): Report => ({
  title: trimmed(request.title),
  subtitle: joinNotes([trimmed(request.subtitle), ...request.notes]),
  notes: joinNotes(request.notes),
  date: now.toLocaleDateString(undefined, { year: 'numeric', month: 'short', day: 'numeric' }),
  theme: resolveTheme(request.themeColors),
  background: resolveExportBackground(request.background),
  stamp: resolveExportBrandStamp(request.brandStamp),
  content: resolveContent(request),
})

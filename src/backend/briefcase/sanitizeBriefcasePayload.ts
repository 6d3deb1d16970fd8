/*
 * Builds the payload of a report from a request whose fields may hold anything. The payload is put
 * together field by field rather than copied, so a field that isn't named here can't get through.
 * Colors, slicers, brand stamp and background have their own cleaners here, while tiles go to
 * `sanitizeTile`. A broken field is dropped or gets a default; a missing tile is the exception, as
 * `sanitizeTile` throws for it.
 */
import { BACKGROUND_INTENSITIES, BACKGROUND_TINTS } from '@/shared/appearance/background'
import type {
  BriefcaseBackground,
  BriefcaseExportRequest,
  BriefcaseSlicer,
} from '@/shared/exports/briefcaseExport'
import type { BriefcasePayload } from '@/shared/exports/briefcasePayload'
import { isSafeColor, sanitizeLogoDataUrl, sanitizeRasterDataUrl } from '@/shared/exports/safeValues'
import { isRecord } from '@/shared/isRecord'
import { isStored, oneOf, trimmed, withoutAbsent } from '@/shared/storedValues'
import { listOf, optionalFlag, optionalText, sanitizeTile, unlessEmpty, wholeBetween } from './sanitizeTile'
import { isDisallowedKey } from './stripSensitiveKeys'

/**
 * A CSS custom property such as `--a`, or a plain name of letters and digits; `my-key` is neither.
 */
const TOKEN_KEY_RE = /^(?:--[A-Za-z\d-]+|[A-Za-z][A-Za-z\d]*)$/
const MAX_SLICER_VALUES = 500

const sanitizeTokenMap = (tokens: unknown): Record<string, string> =>
  Object.fromEntries(
    Object.entries(isRecord(tokens) ? tokens : {})
      .filter(([key, color]) => !isDisallowedKey(key) && TOKEN_KEY_RE.test(key) && isSafeColor(color))
      .map(([key, color]) => [key, trimmed(color)]),
  )

const sanitizeSlicers = (slicers: unknown): BriefcaseSlicer[] | undefined =>
  unlessEmpty(
    listOf(slicers).flatMap((slicer) => {
      if (!isStored<BriefcaseSlicer>(slicer)) return []
      const field = trimmed(slicer.field)
      // A column named like a secret, such as `User`, would bring its values along, so the whole
      // slicer goes.
      if (!field || isDisallowedKey(field)) return []
      // Conversion comes before the filter, so 0 stays as `0` and only empty text goes. The set
      // keeps the first of each value in order: `b, a, b` gives `b, a`, and the limit below counts
      // distinct values.
      const values = new Set(listOf(slicer.values).map(String).filter(Boolean))
      return {
        field,
        label: trimmed(slicer.label) || field,
        values: [...values].slice(0, MAX_SLICER_VALUES),
        ...(typeof slicer.dateBucket === 'string' && { dateBucket: slicer.dateBucket }),
      }
    }),
  )

const sanitizeBrandStamp = (sent: unknown): BriefcasePayload['brandStamp'] => {
  if (!isRecord(sent)) return undefined
  const stamp = withoutAbsent({
    name: trimmed(sent.name),
    logoDataUrl: sanitizeLogoDataUrl(sent.logoDataUrl),
    footerNote: optionalText(sent.footerNote),
    hideTessarelWatermark: sent.hideTessarelWatermark === true || undefined,
  })
  // An empty name alone is no stamp, but it stays beside a logo or another entry.
  return Object.values(stamp).some(Boolean) ? stamp : undefined
}

const sanitizeBackground = (sent: unknown): BriefcaseBackground | undefined => {
  if (!isRecord(sent)) return undefined
  const dataUrl = sanitizeRasterDataUrl(sent.dataUrl)
  // Without a usable image the other settings have nothing to apply to.
  if (!dataUrl) return undefined
  // An opacity of 5 becomes 10, and an unknown intensity becomes `balanced`; an unknown tint has
  // no default and is left out.
  return withoutAbsent({
    dataUrl,
    intensity: oneOf(BACKGROUND_INTENSITIES, sent.intensity, 'balanced'),
    blur: Boolean(sent.blur),
    opacity: wholeBetween(sent.opacity, 10, 100),
    tint: oneOf([...BACKGROUND_TINTS, 'none' as const], sent.tint, undefined),
  })
}

/** All that a report may hold of a request. A field of the wrong kind takes its default or is left out. */
export const sanitizeBriefcasePayload = (
  request: Partial<Record<keyof BriefcaseExportRequest, unknown>>,
): BriefcasePayload =>
  withoutAbsent({
    title: trimmed(request.title) || 'Executive Briefcase',
    subtitle: optionalText(request.subtitle),
    notes: unlessEmpty(listOf(request.notes).map(trimmed).filter(Boolean)),
    generatedAt:
      trimmed(request.generatedAt) ||
      new Date().toLocaleDateString(undefined, { year: 'numeric', month: 'short', day: 'numeric' }),
    defaultThemeMode: request.defaultThemeMode === 'dark' ? 'dark' : 'light',
    allowThemeToggle: optionalFlag(request.allowThemeToggle),
    includeSlicers: optionalFlag(request.includeSlicers),
    lightTokens: sanitizeTokenMap(request.lightTokens),
    darkTokens: sanitizeTokenMap(request.darkTokens),
    tiles: listOf(request.tiles).map(sanitizeTile),
    slicers: sanitizeSlicers(request.slicers),
    brandStamp: sanitizeBrandStamp(request.brandStamp),
    background: sanitizeBackground(request.background),
  })

import { trimmed } from '@/shared/storedValues'

const SAFE_CSS_COLOR_RE =
  /^(?:#[\da-fA-F]{3,8}|rgba?\([\d.,\s%]+\)|hsla?\([\d.,\s%deg]+\)|var\(--[A-Za-z\d-]+\))$/
const SAFE_RASTER_DATA_URL_RE = /^data:image\/(?:png|jpeg|webp);base64,[a-z\d+/=\r\n]+$/i
const SAFE_LOGO_DATA_URL_RE = /^data:image\/(?:png|jpeg|webp|svg\+xml);base64,[a-z\d+/=\r\n]+$/i
const ACTIVE_SVG_RE = /<script|<foreignobject|javascript:|<!entity/i
/** Finds event handlers, but not in plain text or in a quoted value such as "One = All". */
const HANDLER_RE = /<[a-z](?:[^<>"']|"[^"]*"|'[^']*')*?\son[a-z]+\s*=/i

declare const atob: (base64: string) => string

/** A colour that can stand in a style sheet and be nothing but a colour there. Names such as "red" are refused. */
export const isSafeColor = (value: unknown): value is string => SAFE_CSS_COLOR_RE.test(trimmed(value))

const isSafeSvgMarkup = (markup: string): boolean => !ACTIVE_SVG_RE.test(markup) && !HANDLER_RE.test(markup)

const matchDataUrl = (value: unknown, pattern: RegExp): string | undefined => {
  const url = trimmed(value)
  return pattern.test(url) ? url.replace(/[\r\n]/g, '') : undefined
}

/** A PNG, JPEG or WEBP picture in base64, on one line. */
export const sanitizeRasterDataUrl = (value: unknown): string | undefined =>
  matchDataUrl(value, SAFE_RASTER_DATA_URL_RE)

/** The same, or an SVG drawing that runs nothing. */
export const sanitizeLogoDataUrl = (value: unknown): string | undefined => {
  const url = matchDataUrl(value, SAFE_LOGO_DATA_URL_RE)
  if (!url || !/^data:image\/svg/i.test(url)) return url
  try {
    return isSafeSvgMarkup(atob(url.slice(url.indexOf(',') + 1))) ? url : undefined
  } catch {
    return undefined
  }
}

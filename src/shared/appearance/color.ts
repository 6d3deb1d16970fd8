import { clamp } from '@/shared/clamp'

const HEX_3_RE = /^[0-9a-f]{3}$/i
const HEX_6_RE = /^[0-9a-f]{6}$/i
/** Three whole channels behind "rgb(" or "rgba("; an alpha may follow and is ignored. */
const RGB_FUNC_RE =
  /^rgba?\(\s*(\d{1,3})(?:\s*,\s*|\s+)(\d{1,3})(?:\s*,\s*|\s+)(\d{1,3})(?:\s*[,/]\s*[\d.]+%?)?\s*\)$/i

export const DEFAULT_CONTRAST_DARK_TEXT = '#0F172A'

/** Red, green and blue, whole numbers from 0 to 255. */
export type Rgb = readonly [red: number, green: number, blue: number]

/** "#RRGGBB" in capitals, from three or six digits with or without "#"; undefined for anything else. */
export const normalizeHexColor = (raw: unknown): string | undefined => {
  if (typeof raw !== 'string') return undefined
  const digits = raw.trim().replace(/^#/, '')
  if (HEX_6_RE.test(digits)) return `#${digits.toUpperCase()}`
  if (HEX_3_RE.test(digits)) return `#${digits.replace(/./g, '$&$&').toUpperCase()}`
  return undefined
}

export const parseHexRgb = (raw: unknown): Rgb | null => {
  const hex = normalizeHexColor(raw)
  if (!hex) return null
  const value = Number.parseInt(hex.slice(1), 16)
  return [value >> 16, (value >> 8) & 255, value & 255]
}

/** Reads `rgb(...)` too. */
export const parseColorRgb = (raw: unknown): Rgb | null => {
  if (typeof raw !== 'string') return null
  const match = RGB_FUNC_RE.exec(raw.trim())
  if (!match) return parseHexRgb(raw)
  const rgb: Rgb = [Number(match[1]), Number(match[2]), Number(match[3])]
  return Math.max(...rgb) <= 255 ? rgb : null
}

const byteToHex = (value: number): string =>
  clamp(Math.round(value), 0, 255).toString(16).padStart(2, '0').toUpperCase()

/** Rounds the channels and holds them in range. */
export const rgbToHex = (red: number, green: number, blue: number): string =>
  `#${byteToHex(red)}${byteToHex(green)}${byteToHex(blue)}`

export const colorToHex = (color: unknown, fallback = DEFAULT_CONTRAST_DARK_TEXT): string => {
  const rgb = parseColorRgb(color)
  return rgb ? rgbToHex(...rgb) : (normalizeHexColor(fallback) ?? DEFAULT_CONTRAST_DARK_TEXT)
}

const BLACK: Rgb = [0, 0, 0]
const WHITE: Rgb = [255, 255, 255]

/** From `hexA` at a ratio of 0 to `hexB` at 1. */
export const mixHex = (hexA: string, hexB: string, ratio: number): string => {
  const share = Number.isFinite(ratio) ? clamp(ratio, 0, 1) : 0
  const a = parseHexRgb(hexA) ?? BLACK
  const b = parseHexRgb(hexB) ?? WHITE
  const mix = (from: number, to: number): number => from + (to - from) * share
  return rgbToHex(mix(a[0], b[0]), mix(a[1], b[1]), mix(a[2], b[2]))
}

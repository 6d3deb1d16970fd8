import { BACKGROUND_SCRIM_PERCENT, BACKGROUND_TINT_PRESETS } from '@/shared/appearance/backgroundLayers'
import { parseColorRgb } from '@/shared/appearance/color'
import { THEME_TOKENS, type ThemeToken, toCssVariable } from '@/shared/appearance/themeTokens'
import { clamp } from '@/shared/clamp'
import type { BriefcaseBackground } from '@/shared/exports/briefcaseExport'
import type { BriefcasePayload } from '@/shared/exports/briefcasePayload'
import { isSafeColor, sanitizeRasterDataUrl } from '@/shared/exports/safeValues'
import { classes, html } from './elements'

export type Mode = 'light' | 'dark'

export const otherMode = (mode: Mode): Mode => (mode === 'dark' ? 'light' : 'dark')

/** The colours of the mode that is shown. */
export interface PageTheme {
  color: (token: ThemeToken) => string
  /** Turns a theme colour into this mode's shade of it, lest navy stand on black. Keeps other colours. */
  adapt: (color: string) => string
}

const MARK_TOKENS = [
  ...THEME_TOKENS.filter((token) => token.startsWith('chartSeries')),
  'primaryAccent' as const,
]

const readVariables = ({ lightTokens, darkTokens }: BriefcasePayload, mode: Mode): Map<string, string> =>
  new Map(
    Object.entries(mode === 'dark' ? darkTokens : lightTokens).flatMap(([key, color]) => {
      const token = THEME_TOKENS.find((token) => token === key)
      const variable = token ? toCssVariable(token) : key
      return variable.startsWith('--') && isSafeColor(color) ? [[variable, color.trim()]] : []
    }),
  )

const createAdapter = (from: Map<string, string>, to: Map<string, string>): PageTheme['adapt'] => {
  const pairs = MARK_TOKENS.map(toCssVariable).map((variable) => ({
    from: parseColorRgb(from.get(variable))?.join(),
    to: parseColorRgb(to.get(variable))?.join(),
  }))
  return (color) => {
    const channels = parseColorRgb(color)?.join()
    if (!channels || pairs.some(({ to }) => to === channels)) return color
    const shade = pairs.find(({ from }) => from === channels)?.to
    const [, alpha = 1] = /^rgba\(.*,\s*([\d.]+)\)$/.exec(color) ?? []
    return shade ? `rgba(${shade},${alpha})` : color
  }
}

export const applyThemeTokens = (payload: BriefcasePayload, mode: Mode): PageTheme => {
  const { style } = document.documentElement
  const variables = readVariables(payload, mode)
  for (const [variable, color] of variables) style.setProperty(variable, color)
  style.colorScheme = mode
  const computed = getComputedStyle(document.documentElement)
  return {
    color: (token) => computed.getPropertyValue(toCssVariable(token)).trim(),
    adapt: createAdapter(readVariables(payload, otherMode(mode)), variables),
  }
}

/** The photo, its tint and the scrim that keeps text readable. */
export const renderBackground = (background: BriefcaseBackground | undefined, mode: Mode): HTMLElement[] => {
  const src = sanitizeRasterDataUrl(background?.dataUrl)
  if (!background || !src) return []
  const { blur, opacity = 100, tint = 'none', intensity } = background
  const preset = tint === 'none' ? undefined : BACKGROUND_TINT_PRESETS[tint]
  const photo = html('img', {
    class: classes('bf-bg-photo', blur && 'bf-bg-photo--blur'),
    src,
    alt: '',
    decoding: 'sync',
    style: `opacity: ${clamp(opacity / 100, 0.1, 1)}`,
  })
  return [
    html('div.bf-bg-layer', photo),
    html('div', {
      class: 'bf-bg-tint',
      style: preset && `background: ${preset.color}; opacity: ${preset.alpha[mode]}`,
    }),
    html('div.bf-bg-scrim', { style: `opacity: ${BACKGROUND_SCRIM_PERCENT[mode][intensity]}%` }),
  ]
}

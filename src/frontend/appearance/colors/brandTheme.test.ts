/*
 * Checks whole generated themes by measured contrast, then pins a few exact colours. The brands
 * include near-twins, greys, and pure black and white, which push the derivation into its
 * fallbacks. The light and dark themes go through the same assertions with different minimum
 * ratios.
 */
import { expect, test } from 'vitest'
import { hexToHsl, hueDistance } from '@/frontend/appearance/colorArithmetic'
import { getContrastRatio } from '@/shared/appearance/contrast'
import { THEME_TOKENS } from '@/shared/appearance/themeTokens'
import { evaluateBrandContrast, generateBrandThemeTokens } from './brandTheme'

/**
 * The yellows and the blues are too close to serve as two chart colours; the greys have next to no
 * hue.
 */
const BRANDS = [
  ['#173F70', '#F5A623'],
  ['#FFFF00', '#FFEE00'],
  ['#00FF88', '#FF00AA'],
  ['#FFFFFF', '#000000'],
  ['#808080', '#7F8081'],
  ['#000000', '#FFFFFF'],
  ['#0000FF', '#0011FF'],
  ['#7C3AED', '#EC4899'],
] as const

test.each(BRANDS)('a theme of %s and %s can be read in both modes', (primary, accent) => {
  const theme = generateBrandThemeTokens(primary, accent)
  // A ratio of 1 holds for any pair of colours, so the warm accent has no real minimum in light
  // mode.
  for (const [mode, warmRatio, seriesRatio] of [
    ['light', 1, 3.2],
    ['dark', 4.5, 4.2],
  ] as const) {
    const tokens = theme[mode]
    const onWorkspace = (color: string) => getContrastRatio(color, tokens.workspaceBg)
    expect(onWorkspace(tokens.textPrimary)).toBeGreaterThanOrEqual(12)
    expect(onWorkspace(tokens.primaryAccent)).toBeGreaterThanOrEqual(4.6)
    expect(onWorkspace(tokens.warmAccent)).toBeGreaterThanOrEqual(warmRatio)
    expect(getContrastRatio(tokens.primaryAccentFg, tokens.primaryAccent)).toBeGreaterThanOrEqual(4.5)
    // Measured on the subtle surface, the one these texts are tuned against.
    expect(getContrastRatio(tokens.textSecondary, tokens.workspaceSubtle)).toBeGreaterThanOrEqual(5.5)
    expect(getContrastRatio(tokens.textMuted, tokens.workspaceSubtle)).toBeGreaterThanOrEqual(4.6)
    for (const token of THEME_TOKENS) expect(tokens[token]).toMatch(/^#[0-9A-F]{6}$/)
    // Relies on the eight chart tokens being the last in `THEME_TOKENS`.
    const series = THEME_TOKENS.slice(-8).map((token) => tokens[token])
    expect(new Set(series).size).toBe(8)
    // The eighth colour is the grey, which has to be distinct but not to reach the ratio.
    for (const color of series.slice(0, 7)) expect(onWorkspace(color)).toBeGreaterThanOrEqual(seriesRatio)
  }
})

test('colours that cannot be read are the default ones; short and lower-case ones are written out', () => {
  // "red" is a colour name and "#12345" has five digits, so neither can be read as hex.
  expect(generateBrandThemeTokens('red', '#12345')).toEqual(generateBrandThemeTokens('#173F70', '#F5A623'))
  expect(generateBrandThemeTokens('abc', '#fa0')).toEqual(generateBrandThemeTokens('#AABBCC', '#FFAA00'))
})

test.each([
  ['#173F70', '#173F70', '#FFFFFF', false],
  ['#fff', '#73757B', '#FFFFFF', true],
])('the primary %s is %s on light ground', (primary, accent, text, autoTuned) => {
  const { light } = generateBrandThemeTokens(primary, '#F5A623')
  expect(light).toMatchObject({ primaryAccent: accent, primaryAccentFg: text })
  // The default primary already passes and stays as it is; white on white has to be darkened,
  // which is what the flag reports.
  expect(evaluateBrandContrast(primary, '#F5A623').autoTuned).toBe(autoTuned)
})

test('greys become slate: they have no hue to keep', () => {
  const { light, dark } = generateBrandThemeTokens('#808080', '#777777')
  expect(light).toMatchObject({ warmAccent: '#64748B', chartSeries1: '#1E293B' })
  expect(dark).toMatchObject({ primaryAccent: '#CBD5E1', warmAccent: '#CBD5E1', chartSeries1: '#E2E8F0' })
  // With two greys the second chart colour takes the slate hue 215. Rounding to whole bytes shifts
  // hues slightly, hence the tolerance.
  expect(hueDistance(hexToHsl(light.chartSeries2).h, 215)).toBeLessThan(2)
})

test('an accent too close to the primary gives way to a hue on the other side', () => {
  const { light } = generateBrandThemeTokens('#0000FF', '#0011FF')
  // 240 + 150 is 390, which `hueDistance` wraps to 30.
  expect(hueDistance(hexToHsl(light.chartSeries2).h, 240 + 150)).toBeLessThan(2)
})

/*
 * Checks the palettes for legibility, for the order of their surfaces and for chart colours that
 * can be told apart, then checks how ids resolve. Reading light and dark here runs the lazy
 * derivation of each palette, so a change to a lightness step or ratio there shows up as a failure
 * here. The default palette joins only the series test and has its own check for status colours.
 */
import { expect, test } from 'vitest'
import { getContrastRatio, getRelativeLuminance } from '@/shared/appearance/contrast'
import { THEME_TOKENS, type ThemeTokens } from '@/shared/appearance/themeTokens'
import { switchedOffColor } from '@/shared/insights/engine/chart/switchedOffColor'
import { hexToOklch } from './colors/oklch'
import { getPaletteById, resolvePaletteId } from './findPalette'
import { AURELIN_PALETTES, DEFAULT_PALETTE, PALETTES } from './palettes'

const derived = [...PALETTES, ...AURELIN_PALETTES]

/**
 * Expects luminances to fall strictly from first to last. Sorting alone would let equal neighbours
 * through, so the set also demands that no two are the same.
 */
const expectDarkening = (...colors: string[]) => {
  const luminances = colors.map(getRelativeLuminance)
  expect(luminances).toEqual([...luminances].sort((a, b) => b - a))
  expect(new Set(luminances).size).toBe(colors.length)
}

/**
 * Straight-line distance in OKLab. Hue is an angle, so it is turned into coordinates first;
 * otherwise 359 and 1 degrees would seem far apart. Two colours of equal lightness and chroma 0.15
 * with hues 30 degrees apart differ by about 0.078.
 */
const getDifference = (a: string, b: string): number => {
  const [first, second] = [a, b].map((color) => {
    const { lightness, chroma, hue } = hexToOklch(color)
    const angle = (hue * Math.PI) / 180
    return [lightness, chroma * Math.cos(angle), chroma * Math.sin(angle)]
  }) as [number[], number[]]
  return Math.hypot(...first.map((part, at) => part - (second[at] ?? 0)))
}

const expectReadable = (tokens: ThemeTokens) => {
  // Texts must hold on every one of these grounds, not just on the one they were derived against.
  for (const ground of [tokens.outerShell, tokens.workspaceBg, tokens.workspaceSubtle]) {
    expect(getContrastRatio(tokens.textPrimary, ground)).toBeGreaterThan(10)
    expect(getContrastRatio(tokens.textSecondary, ground)).toBeGreaterThan(5.9)
    expect(getContrastRatio(tokens.textMuted, ground)).toBeGreaterThan(4.5)
  }
  // Relies on the eight chart series being the last entries of THEME_TOKENS.
  const series = THEME_TOKENS.slice(-8).map((token) => tokens[token])
  expect(new Set(series).size).toBe(8)
  for (const color of series) {
    expect(getContrastRatio(color, tokens.workspaceBg)).toBeGreaterThanOrEqual(3)
  }
}

test.each(derived)('$name is readable, and its surfaces lie in order', ({ light, dark }) => {
  expectReadable(light)
  expectDarkening(light.workspaceBg, light.workspaceSubtle, light.outerShell)
  expectDarkening(light.borderSubtle, light.borderHairline)
  expectDarkening(light.textMuted, light.textSecondary, light.textPrimary)

  expectReadable(dark)
  // The order differs from light: here the subtle surface is lighter than the workspace, and the
  // shell is still the darkest.
  expectDarkening(dark.workspaceSubtle, dark.workspaceBg, dark.outerShell)
  expectDarkening(dark.borderHairline, dark.borderSubtle)
  expectDarkening(dark.textPrimary, dark.textSecondary, dark.textMuted)
  expect(getContrastRatio(dark.primaryAccentFg, dark.primaryAccent)).toBeGreaterThan(4.5)
  expect(dark.chartSeries1).toBe(dark.primaryAccent)
})

test.each([DEFAULT_PALETTE, ...derived])('all series of $name differ, on or off', ({ light, dark }) => {
  for (const tokens of [light, dark]) {
    const off = switchedOffColor(tokens)
    expect(getContrastRatio(off, tokens.workspaceBg)).toBeGreaterThanOrEqual(3)
    // The switched-off colour joins as a ninth, since it must not be mistaken for a live series.
    const series = [...THEME_TOKENS.slice(-8).map((token) => tokens[token]), off]
    // Compares each pair once and collects those closer than 0.065, so a failure names the colours
    // that clash.
    const alike = series.flatMap((color, at) =>
      series.slice(at + 1).flatMap((other) => (getDifference(color, other) < 0.065 ? [[color, other]] : [])),
    )
    expect(alike).toEqual([])
  }
})

// Ids match exactly, so capitals or a trailing space lead to the default. 'toString' would find an
// inherited member if the lookup used a plain object.
test.each([
  [undefined, 'default'],
  ['', 'default'],
  ['obsidian-gold', 'obsidian-gold'],
  ['planetarium', 'indigo-spark'],
  ['jade-plum', 'robins-egg'],
  ['Void-Violet', 'default'],
  ['void-violet ', 'default'],
  ['toString', 'default'],
  [7, 'default'],
])('the palette id %j is that of %s', (raw, id) => {
  expect(resolvePaletteId(raw)).toBe(id)
  expect(getPaletteById(raw).id).toBe(id)
})

test('the default palette has status colours of its own', () => {
  expect(DEFAULT_PALETTE.dark.statusSkyFg).toBe('#A6D1FC')
  for (const { light, dark } of derived) {
    expect([light.statusSkyFg, dark.statusSkyFg]).toEqual(['#1F4E79', '#7DD3FC'])
  }
})

/*
 * Pins down how colours are derived, assigned to names, mixed and stored. Expected values are
 * either exact colours, where the arithmetic matters, or fields of the theme, where only the
 * choice matters. Several inputs are names such as 'constructor' and `__proto__`, or ids that no
 * longer exist, since both can come from data or stored settings.
 */
import { expect, test } from 'vitest'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { ChartColorConfig } from '@/shared/insights/colorConfig'
import { resolveCalendarRamp } from './calendarColors'
import { resolveMapColors } from './mapColors'
import { mixColors, mixColorsHex } from './mixColors'
import { pruneColorConfig, pruneMapColorConfig } from './pruneColors'
import {
  buildMonochromePalette,
  keepColors,
  resolveChartPalette,
  resolveItemColor,
} from './resolveChartColors'

/**
 * Dark, so the fixed palettes below answer with their dark lists.
 */
const theme = toChartTheme(DEFAULT_PALETTE.dark, 'dark')

// The light row starts with the base colour itself. On dark, black is lifted to #383838 first, as
// it would hardly show there.
test.each([
  ['#1F4E79', false, '#1F4E79 #476E91 #708EA9 #93AABF #1B4268 #183758 #B3C3D1 #CED8E2'],
  ['#000000', true, '#383838 #575757 #757575 #949494 #B3B3B3 #CCCCCC #E0E0E0 #1F1F1F'],
])('the tones of %s, dark: %s', (base, isDark, tones) => {
  expect(buildMonochromePalette(base, isDark).join(' ')).toBe(tones)
})

// Position 9 wraps around eight colours to 1. A chosen colour beats the palette, and 'abc' is
// written out as #AABBCC. The date rows show that '05/03/2024' is matched to 5 March only when
// another key, '13/03/2024', proves that the day comes first; alone it could be 3 May, and the
// choice is ignored.
test.each<[string, number, ChartColorConfig | undefined, string]>([
  ['East', 9, undefined, theme.series[1]],
  ['East', 1, { paletteId: 'ocean_cool' }, '#38BDF8'],
  ['East', 1, { paletteId: 'ocean_cool', seriesColors: { East: 'abc' } }, '#AABBCC'],
  ['Other', 8, undefined, mixColors(theme.textMuted, theme.workspaceBg, 0.5)],
  ['constructor', 0, { seriesColors: { East: 'abc' } }, theme.series[0]],
  ['2024-03-05', 0, { seriesColors: { '05/03/2024': 'abc', '13/03/2024': 'def' } }, '#AABBCC'],
  ['2024-03-05', 0, { seriesColors: { '05/03/2024': 'abc' } }, theme.series[0]],
])('%s at %d with %j', (label, index, config, color) => {
  expect(resolveItemColor(label, index, theme, config)).toBe(color)
})

test('filters leave names their colours, as long as no two look alike', () => {
  // Ten names share eight colours, so 'I' at position 8 would look like 'A'. Shown together, 'A'
  // keeps its colour and 'I' takes the next one that is free, that of the hidden 'B'. 'New' isn't
  // among all names and gets the one after. Colours chosen by the user may still be alike.
  const all = ['A', 'B', 'C', 'D', 'E', 'F', 'G', 'H', 'I', 'J']
  const [a, b, c] = theme.series
  const kept = (shown: string[], config?: ChartColorConfig) =>
    keepColors(shown, all, theme, config)?.seriesColors
  expect(kept(['C', 'B'])).toEqual({ B: b, C: c })
  expect(kept(['I', 'A', 'New'])).toEqual({ A: a, I: b, New: c })
  expect(kept(['A', 'B'], { seriesColors: { B: a } })).toEqual({ A: a, B: a })
  expect(keepColors(['B'], undefined, theme)).toBeUndefined()
})

test('a palette that is gone is the theme’s', () => {
  // Parsed from JSON, because the type of `paletteId` wouldn't allow this id in a literal.
  const stored: ChartColorConfig = JSON.parse('{ "paletteId": "gone" }')
  expect(resolveChartPalette(theme, stored)).toEqual(theme.series)
})

/**
 * A white surface is set so that the mixed colours below don't depend on the palette.
 */
const light = { ...toChartTheme(DEFAULT_PALETTE.light, 'light'), workspaceBg: '#FFFFFF' }

test('colours mix; what is no colour gives way at the half', () => {
  expect(mixColors('#000', 'rgb(255 255 255)', 0.5)).toBe('rgb(128, 128, 128)')
  // A ratio above 1 counts as 1.
  expect(mixColorsHex('#000', '#fff', 7)).toBe('#FFFFFF')
  expect([0.4, 0.5].map((ratio) => mixColors('none', '#abc', ratio))).toEqual(['none', '#abc'])
})

test('a custom ramp leads from the surface to its accent, which no other ramp heeds', () => {
  // Without its '#', which is accepted as well.
  const choroplethCustomColor = '1f4e79'
  expect(
    resolveMapColors(light, { choroplethRampId: 'custom', choroplethCustomColor }).choroplethStops,
  ).toEqual(['rgb(192, 205, 217)', 'rgb(116, 145, 172)', '#1F4E79'])
  expect(resolveMapColors(light, { choroplethCustomColor }).choroplethStops.at(-1)).toBe(light.primaryAccent)
})

test('a calendar ramp that is gone is emerald, and the theme’s ends in its accent', () => {
  expect(resolveCalendarRamp('gone', theme).levels).toEqual(['#064E3B', '#047857', '#10B981', '#34D399'])
  expect(resolveCalendarRamp('theme', theme).levels.at(-1)).toBe(theme.primaryAccent.toUpperCase())
})

test('only valid colours that differ from the defaults are stored', () => {
  expect(
    pruneColorConfig({ paletteId: 'theme', colorByCategory: false, seriesColors: { a: 'red' } }),
  ).toBeUndefined()
  // In brackets, `__proto__` is a key of its own; written plainly it would address the prototype.
  // Comparing JSON text shows that the key survives as well.
  const seriesColors = { ['__proto__']: 'abc', constructor: '#123' }
  expect(JSON.stringify(pruneColorConfig({ primaryColor: 'url(x)', seriesColors }))).toBe(
    '{"seriesColors":{"__proto__":"#AABBCC","constructor":"#112233"}}',
  )
  // 'abc' is a valid colour but goes, as the ramp isn't 'custom'; 'thermal' goes as the default.
  expect(
    pruneMapColorConfig({
      choroplethRampId: 'ocean_blues',
      choroplethCustomColor: 'abc',
      heatmapRampId: 'thermal',
    }),
  ).toEqual({ choroplethRampId: 'ocean_blues' })
})

import { expect, test } from 'vitest'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { ChartColorConfig } from '@/shared/insights/colorConfig'
import { buildMonochromePalette, resolveChartPalette, resolveItemColor } from './resolveChartColors'

const theme = toChartTheme(DEFAULT_PALETTE.dark, 'dark')

test.each([
  ['#1F4E79', false, '#1F4E79 #476E91 #708EA9 #93AABF #1B4268 #183758 #B3C3D1 #CED8E2'],
  ['#000000', true, '#383838 #575757 #757575 #949494 #B3B3B3 #CCCCCC #E0E0E0 #1F1F1F'],
])('the tones of %s, dark: %s', (base, isDark, tones) => {
  expect(buildMonochromePalette(base, isDark).join(' ')).toBe(tones)
})

test.each<[string, number, ChartColorConfig | undefined, string]>([
  ['East', 9, undefined, theme.series[1]],
  ['East', 1, { paletteId: 'ocean_cool' }, '#38BDF8'],
  ['East', 1, { paletteId: 'ocean_cool', seriesColors: { East: 'abc' } }, '#AABBCC'],
  ['constructor', 0, { seriesColors: { East: 'abc' } }, theme.series[0]],
])('%s at %d with %j', (label, index, config, color) => {
  expect(resolveItemColor(label, index, theme, config)).toBe(color)
})

test('a palette that is gone is the theme’s', () => {
  const stored: ChartColorConfig = JSON.parse('{ "paletteId": "gone" }')
  expect(resolveChartPalette(theme, stored)).toEqual(theme.series)
})

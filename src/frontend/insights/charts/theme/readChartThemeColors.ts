import { readThemeTokens } from '@/frontend/appearance/readThemeTokens'
import type { ResolvedMode } from '@/frontend/appearance/themeMode'
import { type ChartTheme, toChartTheme } from './chartTheme'

/** The colours now on the screen. Views take `useChartTheme`, which follows them. */
export const readChartThemeColors = (resolvedMode: ResolvedMode = 'light'): ChartTheme =>
  toChartTheme(readThemeTokens(), resolvedMode)

/*
 * Defines the colour record that charts draw with and derives it from the theme's tokens, adding
 * shorter names for the status colours, the series colours as one list and the resolved mode.
 */
import type { ChartSeriesColors } from '@/frontend/appearance/chartSeries'
import type { ResolvedMode } from '@/frontend/appearance/themeMode'
import type { ThemeTokens } from '@/shared/appearance/themeTokens'

/** The colours of the theme, as charts, maps and cards use them. */
export interface ChartTheme
  extends Pick<
    ThemeTokens,
    | 'primaryAccent'
    | 'primaryAccentFg'
    | 'warmAccent'
    | 'warmAccentSoft'
    | 'workspaceBg'
    | 'workspaceSubtle'
    | 'outerShell'
    | 'textPrimary'
    | 'textSecondary'
    | 'textMuted'
    | 'borderSubtle'
    | 'borderHairline'
  > {
  mintBg: string
  mintFg: string
  skyBg: string
  skyFg: string
  amberBg: string
  amberFg: string
  roseBg: string
  roseFg: string
  series: ChartSeriesColors
  resolvedMode: ResolvedMode
}

/**
 * The spread copies all tokens, so the result also holds keys that ChartTheme doesn't list. Names
 * set after it win over tokens of the same name. The series keep the order of their tokens:
 * `chartSeries1` lands at index 0, `chartSeries8` at index 7.
 */
export const toChartTheme = (tokens: ThemeTokens, resolvedMode: ResolvedMode): ChartTheme => ({
  ...tokens,
  mintBg: tokens.statusMintBg,
  mintFg: tokens.statusMintFg,
  skyBg: tokens.statusSkyBg,
  skyFg: tokens.statusSkyFg,
  amberBg: tokens.statusAmberBg,
  amberFg: tokens.statusAmberFg,
  roseBg: tokens.statusRoseBg,
  roseFg: tokens.statusRoseFg,
  series: [
    tokens.chartSeries1,
    tokens.chartSeries2,
    tokens.chartSeries3,
    tokens.chartSeries4,
    tokens.chartSeries5,
    tokens.chartSeries6,
    tokens.chartSeries7,
    tokens.chartSeries8,
  ],
  resolvedMode,
})

export const isDarkTheme = ({ resolvedMode }: ChartTheme): boolean => resolvedMode === 'dark'

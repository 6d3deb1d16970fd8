/** Every colour that the window is painted with, in the order in which exports list them. */
export const THEME_TOKENS = [
  'outerShell',
  'workspaceBg',
  'workspaceSubtle',
  'primaryAccent',
  'primaryAccentFg',
  'warmAccent',
  'warmAccentSoft',
  'borderHairline',
  'borderSubtle',
  'textPrimary',
  'textSecondary',
  'textMuted',
  'selectedNavPill',
  'statusMintBg',
  'statusMintFg',
  'statusSkyBg',
  'statusSkyFg',
  'statusAmberBg',
  'statusAmberFg',
  'statusRoseBg',
  'statusRoseFg',
  'chartSeries1',
  'chartSeries2',
  'chartSeries3',
  'chartSeries4',
  'chartSeries5',
  'chartSeries6',
  'chartSeries7',
  'chartSeries8',
] as const

export type ThemeToken = (typeof THEME_TOKENS)[number]

/** The colours of one theme mode, each "#RRGGBB" in capitals. */
export type ThemeTokens = Record<ThemeToken, string>

/** `workspaceBg` is `--workspace-bg` in the style sheet, `chartSeries1` is `--chart-series-1`. */
export const toCssVariable = (token: ThemeToken): string =>
  `--${token.replace(/[A-Z\d]/g, (start) => `-${start.toLowerCase()}`)}`

export const tokensToCssVariables = (tokens: ThemeTokens): Record<string, string> =>
  Object.fromEntries(THEME_TOKENS.map((token) => [toCssVariable(token), tokens[token]]))

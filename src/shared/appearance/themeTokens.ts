/** The colours of one theme mode, each "#RRGGBB" in capitals. */
export interface ThemeTokens {
  outerShell: string
  workspaceBg: string
  workspaceSubtle: string
  primaryAccent: string
  primaryAccentFg: string
  warmAccent: string
  warmAccentSoft: string
  borderHairline: string
  borderSubtle: string
  textPrimary: string
  textSecondary: string
  textMuted: string
  selectedNavPill: string
  statusMintBg: string
  statusMintFg: string
  statusSkyBg: string
  statusSkyFg: string
  statusAmberBg: string
  statusAmberFg: string
  statusRoseBg: string
  statusRoseFg: string
  chartSeries1: string
  chartSeries2: string
  chartSeries3: string
  chartSeries4: string
  chartSeries5: string
  chartSeries6: string
  chartSeries7: string
  chartSeries8: string
}

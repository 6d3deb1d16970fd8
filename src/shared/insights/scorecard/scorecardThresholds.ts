export const VALID_PRESETS = ['standard', 'strict', 'growth', 'custom'] as const

export type ScorecardThresholdPreset = (typeof VALID_PRESETS)[number]

/** The lowest attainment, as a ratio of the target, that counts as each status. */
export interface ScorecardThresholds {
  exceededRatio: number
  onTrackRatio: number
  atRiskRatio: number
  /** How far outside a target band is still at risk, as a multiple of the band's width. */
  bandWarnMarginRatio: number
}

export const SCORECARD_THRESHOLD_PRESETS: Readonly<
  Record<Exclude<ScorecardThresholdPreset, 'custom'>, ScorecardThresholds>
> = {
  standard: { exceededRatio: 1.05, onTrackRatio: 0.95, atRiskRatio: 0.8, bandWarnMarginRatio: 0.5 },
  strict: { exceededRatio: 1.02, onTrackRatio: 0.98, atRiskRatio: 0.9, bandWarnMarginRatio: 0.25 },
  growth: { exceededRatio: 1.1, onTrackRatio: 0.9, atRiskRatio: 0.75, bandWarnMarginRatio: 0.75 },
}

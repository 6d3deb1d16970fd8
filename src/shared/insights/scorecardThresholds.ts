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

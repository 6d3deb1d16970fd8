/** The periods that have one before them. */
export const COMPARISON_PRESETS = ['mtd', 'qtd', 'ytd', 'rolling_30d', 'rolling_90d', 'yoy'] as const

export type ComparisonPreset = (typeof COMPARISON_PRESETS)[number]

export type ScorecardPeriodPreset = 'all_time' | ComparisonPreset

/** The day on which a period ends. */
export type ScorecardAnchorMode = 'latest_data' | 'today'

export interface ScorecardDateWindow {
  dateField: string
  preset: ScorecardPeriodPreset
  /** Absent: `latest_data`. */
  anchorMode?: ScorecardAnchorMode
}

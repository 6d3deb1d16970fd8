export type ScorecardPeriodPreset = 'all_time' | 'mtd' | 'qtd' | 'ytd' | 'rolling_30d' | 'rolling_90d' | 'yoy'

/** The day on which a period ends. */
export type ScorecardAnchorMode = 'latest_data' | 'today'

export interface ScorecardDateWindow {
  dateField: string
  preset: ScorecardPeriodPreset
  /** Absent: `latest_data`. */
  anchorMode?: ScorecardAnchorMode
}

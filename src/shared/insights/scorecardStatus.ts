/**
 * The standings of a scorecard figure: four grades, a missing target and an error.
 */
export type ScorecardStatus = 'exceeded' | 'on_track' | 'at_risk' | 'off_track' | 'no_target' | 'error'

/** In the order in which they are listed. */
export const SCORECARD_STATUSES = [
  'exceeded',
  'on_track',
  'at_risk',
  'off_track',
  'no_target',
  'error',
] as const
export const VALID_STATUS_FILTERS = ['all', ...SCORECARD_STATUSES] as const

export type ScorecardStatus = (typeof SCORECARD_STATUSES)[number]
export type ScorecardStatusFilter = (typeof VALID_STATUS_FILTERS)[number]

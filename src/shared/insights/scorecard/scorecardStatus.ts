export const VALID_STATUS_FILTERS = [
  'all',
  'exceeded',
  'on_track',
  'at_risk',
  'off_track',
  'no_target',
  'error',
] as const

export type ScorecardStatusFilter = (typeof VALID_STATUS_FILTERS)[number]

export type ScorecardStatus = Exclude<ScorecardStatusFilter, 'all'>

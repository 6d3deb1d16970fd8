import type { ScorecardStatus } from '@/shared/insights/scorecard/scorecardStatus'
import type { Filters } from './filters'
import type { Mode } from './pageTheme'

/** All that a reader can change. It lives as long as the page. */
export interface BriefcasePageState {
  mode: Mode
  filters: Filters
  /** By tile id. */
  scorecardStatusFilter: ReadonlyMap<string, ScorecardStatus | 'all'>
}

export interface Page extends BriefcasePageState {
  /** Paper can't be scrolled, so it shows all. */
  isPrinted: boolean
  /** Draws the page anew before it returns. */
  change: (changes: Partial<BriefcasePageState>) => void
}

import type { CalendarConfig } from './calendarConfig'
import type { DecompConfig } from './decompConfig'
import type { InsightEncoding } from './insightEncoding'
import type { InsightFilter } from './insightFilter'
import type { InsightSource } from './insightSource'
import type { MapConfig } from './mapConfig'
import type { ScorecardConfig } from './scorecard/scorecardConfig'

/**
 * What an insight is drawn from. It may carry the settings of other visuals than its own, so that
 * switching back to one finds them again.
 */
export interface InsightDefinition {
  source: InsightSource
  encoding: InsightEncoding
  filters: InsightFilter[]
  mapConfig?: MapConfig
  decompConfig?: DecompConfig
  calendarConfig?: CalendarConfig
  scorecardConfig?: ScorecardConfig
}

import type { BackgroundConfig } from '@/shared/appearance/background'
import type { CalendarConfig } from './calendarConfig'
import type { DashboardConfig } from './dashboardConfig'
import type { DashboardTile } from './dashboardTile'
import type { DecompConfig } from './decompConfig'
import type { FieldOverride } from './fieldOverride'
import type { InsightEncoding } from './insightEncoding'
import type { InsightFilter } from './insightFilter'
import type { InsightSource } from './insightSource'
import type { MapConfig } from './mapConfig'
import type { ScorecardConfig } from './scorecardConfig'
import type { VisualType } from './visualType'

/**
 * A saved insight or dashboard. It may carry the settings of other visuals than its own, so that
 * switching back to one finds them again.
 */
export interface InsightRecord {
  id: string
  schemaVersion: 1
  /** A connection profile's id, or `federation:` and a sandbox's id. */
  connectionId: string
  name: string
  description?: string
  visualType: VisualType
  source: InsightSource
  encoding: InsightEncoding
  filters: InsightFilter[]
  mapConfig?: MapConfig
  decompConfig?: DecompConfig
  calendarConfig?: CalendarConfig
  scorecardConfig?: ScorecardConfig
  dashboardConfig?: DashboardConfig
  background?: BackgroundConfig
  /** Dashboards only. */
  tiles?: DashboardTile[]
  /** By column name. */
  fieldOverrides?: Record<string, FieldOverride>
  createdAt: string
  updatedAt: string
}

/** What a save receives; `schemaVersion`, `createdAt` and `updatedAt` are ignored. */
export type InsightRecordInput = Omit<InsightRecord, 'id' | 'schemaVersion' | 'createdAt' | 'updatedAt'> &
  Partial<InsightRecord>

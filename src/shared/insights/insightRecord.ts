import type { BackgroundConfig } from '@/shared/appearance/background'
import type { DashboardConfig } from './dashboardConfig'
import type { DashboardTile } from './dashboardTile'
import type { FieldOverride } from './fieldOverride'
import type { InsightDefinition } from './insightDefinition'
import type { VisualType } from './visualType'

/** A saved insight or dashboard. */
export interface InsightRecord extends InsightDefinition {
  id: string
  schemaVersion: 1
  /** Of a profile or a federation session. */
  connectionId: string
  name: string
  description?: string
  visualType: VisualType
  background?: BackgroundConfig
  /** By column name. */
  fieldOverrides?: Record<string, FieldOverride>
  /** Dashboards only, like `tiles`. */
  dashboardConfig?: DashboardConfig
  tiles?: DashboardTile[]
  createdAt: string
  updatedAt: string
}

/** What a save receives. */
export type InsightRecordInput = Omit<InsightRecord, 'id' | 'schemaVersion' | 'createdAt' | 'updatedAt'> & {
  /** Absent: a new insight. */
  id?: string
}

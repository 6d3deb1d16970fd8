import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSession, WorkingInsight } from './insightSession'

export interface InsightsState extends WorkingInsight {
  /** Names the tab that shows the working insight. */
  activeSessionKey: string | null
  /** The insights in the background, by session key. */
  sessions: Record<string, InsightSession>
  /** The last session that took another key, or that ended because its insight was deleted. Its tab follows. */
  lastMove: SessionMove | null
  /** Of the active connection, the latest change first. */
  savedInsights: InsightRecord[]
  savedInsightsConnectionId: string | null
  /** New maps show online street tiles. */
  streetBasemapEnabled: boolean
}

export interface SessionMove {
  from: string
  to: string | null
}

import { create } from 'zustand'
import type { ResultSet } from '@/shared/data/queryResult'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import type { InsightVisualType } from '@/shared/insights/visualType'
import type { SavedQuery } from '@/shared/queries/savedQuery'

/** What a tab's insight holds while another one is in front. */
export interface InsightSession {
  draft: InsightRecord
  dirty: boolean
  activeInsightId: string | null
}

export interface InsightsState {
  activeSessionKey: string | null
  draft: InsightRecord | null
  dirty: boolean
  /** The saved insight that the draft belongs to. */
  activeInsightId: string | null
  /** By session key, without the one in front. */
  sessions: Record<string, InsightSession>
  /** Of the active connection. */
  savedInsights: InsightRecord[]
}

export interface InsightsActions {
  bindCurrentToSession: (sessionKey: string) => void
  activateSession: (sessionKey: string) => void
  removeSession: (sessionKey: string) => void
  /** Never fails: without an answer the list is empty. */
  loadSavedInsights: (connectionId: string | null) => Promise<void>
  resetForDisconnect: () => void
  saveDraft: (name?: string) => Promise<InsightRecord | null>
  openSavedInsight: (insight: InsightRecord, dialect: SqlDialect) => Promise<void>
  openFromResultSet: (
    connectionId: string,
    source: InsightSource,
    resultSet: ResultSet,
    executionTimeMs?: number,
    name?: string,
  ) => void
  openFromTable: (
    connectionId: string,
    table: CatalogTable,
    dialect: SqlDialect,
    sessionKey?: string,
  ) => Promise<void>
  openFromSavedQuery: (
    connectionId: string,
    query: SavedQuery,
    dialect: SqlDialect,
    sessionKey?: string,
  ) => Promise<void>
  createNewBlankInsight: (connectionId: string, visualType?: InsightVisualType) => void
  createNewDashboard: (
    connectionId: string,
    initialInsights?: InsightRecord[],
    dialect?: SqlDialect,
  ) => Promise<void>
  /** Runs the source of the insight in front again. */
  refreshActiveDataset: (dialect: SqlDialect) => Promise<void>
  /** Null, as below, when there is no such insight. */
  renameInsight: (insightId: string, name: string) => Promise<InsightRecord | null>
  duplicateInsight: (insightId: string) => Promise<InsightRecord | null>
  deleteInsight: (insightId: string) => Promise<void>
}

const notBuilt = () => {
  throw new Error('Insights are not built yet.')
}

export const useInsightsStore = create<InsightsState & InsightsActions>((set) => ({
  activeSessionKey: null,
  draft: null,
  dirty: false,
  activeInsightId: null,
  sessions: {},
  savedInsights: [],
  bindCurrentToSession: notBuilt,
  activateSession: notBuilt,
  removeSession: notBuilt,
  loadSavedInsights: async () => set({ savedInsights: [] }),
  resetForDisconnect: () =>
    set({
      activeSessionKey: null,
      draft: null,
      dirty: false,
      activeInsightId: null,
      sessions: {},
      savedInsights: [],
    }),
  saveDraft: notBuilt,
  openSavedInsight: notBuilt,
  openFromResultSet: notBuilt,
  openFromTable: notBuilt,
  openFromSavedQuery: notBuilt,
  createNewBlankInsight: notBuilt,
  createNewDashboard: async () => notBuilt(),
  refreshActiveDataset: async () => notBuilt(),
  renameInsight: async () => notBuilt(),
  duplicateInsight: async () => notBuilt(),
  deleteInsight: async () => notBuilt(),
}))

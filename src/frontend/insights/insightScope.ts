/*
 * Works out what the working insight may draw on: tables, dialect, saved queries and saved
 * insights. The insight's connection id decides between the active connection and a sandbox. One
 * entry point reads the three stores once, for code outside of rendering, and the hook subscribes
 * to them; both pass the same slices to `scopeOf`, so they agree.
 */
import { useMemo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { type FederationState, useFederationStore } from '@/frontend/federation/federationStore'
import { sqlScopeOf } from '@/frontend/state/workbench/sql/sqlScope'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { useInsightsStore } from './insightsStore'

/**
 * Builds a new object on each call, which is why the hook compares it shallowly.
 */
const readActive = ({ activeConnectionId, catalog, savedQueries }: WorkbenchState) => ({
  connectionId: activeConnectionId,
  catalog,
  savedQueries,
})

const readSandbox = ({ catalog, sandboxSavedQueries, sandboxSavedInsights }: FederationState) => ({
  catalog,
  savedQueries: sandboxSavedQueries,
  savedInsights: sandboxSavedInsights,
})

const scopeOf = (
  connectionId: string | undefined,
  active: ReturnType<typeof readActive>,
  activeInsights: InsightRecord[],
  sandbox: ReturnType<typeof readSandbox>,
) => {
  const { catalog, dialect, isFederation } = sqlScopeOf({ connectionId }, active.catalog, sandbox.catalog)
  // Views follow the tables in one list, which is empty while there is no catalog.
  const tables = catalog ? [...catalog.tables, ...catalog.views] : []
  if (!isFederation) return { ...active, savedInsights: activeInsights, tables, dialect }
  // Without this sandbox's catalog, the listed queries and insights are those of another sandbox.
  const saved = catalog ? sandbox : { savedQueries: [], savedInsights: [] }
  // The catalog found for this insight comes after the spread, so it replaces the one that the
  // sandbox slice carries.
  return { ...saved, connectionId, catalog, tables, dialect }
}

/** The data that the working insight can use: the active connection, or the sandbox that it was made in. */
export const findInsightScope = () => {
  const { draft, savedInsights } = useInsightsStore.getState()
  const active = readActive(useWorkbenchStore.getState())
  return scopeOf(draft?.connectionId, active, savedInsights, readSandbox(useFederationStore.getState()))
}

export const useInsightScope = () => {
  // Only the id is selected, so other edits to the draft don't render the component again.
  const connectionId = useInsightsStore(({ draft }) => draft?.connectionId)
  const savedInsights = useInsightsStore((state) => state.savedInsights)
  const active = useWorkbenchStore(useShallow(readActive))
  const sandbox = useFederationStore(useShallow(readSandbox))
  return useMemo(
    () => scopeOf(connectionId, active, savedInsights, sandbox),
    [connectionId, active, savedInsights, sandbox],
  )
}

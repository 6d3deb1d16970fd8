import { useMemo } from 'react'
import { useFederationStore } from '@/frontend/federation/federationStore'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { sqlScopeOf } from '@/frontend/state/workbench/sql/sqlScope'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** What the working insight can read: the active connection, or the sandbox that it was made in. */
export const useInsightScope = () => {
  const connectionId = useInsightsStore(({ draft }) => draft?.connectionId)
  const activeCatalog = useWorkbenchStore((state) => state.catalog)
  const sandboxCatalog = useFederationStore((state) => state.catalog)
  const { catalog, dialect, isFederation } = sqlScopeOf({ connectionId }, activeCatalog, sandboxCatalog)
  const tables = useMemo(() => (catalog ? [...catalog.tables, ...catalog.views] : []), [catalog])
  return { tables, dialect, isFederation }
}

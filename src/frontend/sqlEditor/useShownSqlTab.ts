import { useFederationStore } from '@/frontend/federation/federationStore'
import { shownSqlTab } from '@/frontend/state/workbench/sql/shownSqlTab'
import { type SqlScope, sqlScopeOf } from '@/frontend/state/workbench/sql/sqlScope'
import type { SqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** For what the view draws. It takes no part in the text, so that typing draws nothing anew. */
export const useShownSqlTab = <Value>(select: (tab: SqlTab) => Value): Value =>
  useWorkbenchStore((state) => select(shownSqlTab(state)))

export const useShownSqlScope = (): SqlScope => {
  const connectionId = useShownSqlTab((tab) => tab.connectionId)
  const activeCatalog = useWorkbenchStore((state) => state.catalog)
  const federationCatalog = useFederationStore((state) => state.catalog)
  return sqlScopeOf({ connectionId }, activeCatalog, federationCatalog)
}

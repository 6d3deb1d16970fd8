import { useFederationStore } from '@/frontend/federation/federationStore'
import { type SqlScope, sqlScopeOf } from '@/frontend/state/workbench/sql/sqlScope'
import { type SqlTab, shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** Reads the shown tab for a view. Don't select its text, or every key would redraw the view. */
export const useShownSqlTab = <Value>(select: (tab: SqlTab) => Value): Value =>
  useWorkbenchStore((state) => select(shownSqlTab(state)))

export const useShownSqlScope = (): SqlScope => {
  const connectionId = useShownSqlTab((tab) => tab.connectionId)
  const activeCatalog = useWorkbenchStore((state) => state.catalog)
  const federationCatalog = useFederationStore((state) => state.catalog)
  return sqlScopeOf({ connectionId }, activeCatalog, federationCatalog)
}

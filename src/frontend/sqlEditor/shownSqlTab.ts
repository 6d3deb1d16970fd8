/*
 * Finds the SQL tab in view, and the catalog and dialect that its text is written for. The source
 * can be had by a hook that follows the stores or by a plain call that reads them once. Both go
 * through the same function, so the two can't disagree.
 */
import { useFederationStore } from '@/frontend/federation/federationStore'
import type { SqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'

type SqlTabs = Pick<ReturnType<typeof useWorkbenchStore.getState>, 'sqlTabs' | 'activeSqlTabId'>

export const shownSqlTab = ({ sqlTabs, activeSqlTabId }: SqlTabs): SqlTab => {
  // An id that matches no tab leads to the first one. Just an empty list throws.
  const tab = sqlTabs.find(({ id }) => id === activeSqlTabId) ?? sqlTabs[0]
  if (!tab) throw new Error('There is always one SQL tab.')
  return tab
}

/** For what the view draws. It takes no part in the text, so that typing draws nothing anew. */
export const useShownSqlTab = <Value>(select: (tab: SqlTab) => Value): Value =>
  useWorkbenchStore((state) => select(shownSqlTab(state)))

/** What a tab's text is written for. */
export interface SqlTabSource {
  isFederation: boolean
  catalog: SchemaCatalog | null
  dialect: SqlDialect
}

const sourceOf = (
  tab: Pick<SqlTab, 'connectionId' | 'dialect'>,
  activeCatalog: SchemaCatalog | null,
  federationCatalog: SchemaCatalog | null,
): SqlTabSource => {
  const isFederation = isFederationConnectionId(tab.connectionId)
  // The dialect of a federated tab is fixed, whatever the tab itself says.
  if (isFederation) return { isFederation, catalog: federationCatalog, dialect: 'duckdb' }
  // The tab's own dialect comes first, then that of the active catalog: no dialect on the tab and
  // a "tsql" catalog give "tsql". With neither, it is "sqlite".
  return { isFederation, catalog: activeCatalog, dialect: tab.dialect ?? activeCatalog?.dialect ?? 'sqlite' }
}

export const findSqlTabSource = (tab: SqlTab): SqlTabSource =>
  sourceOf(tab, useWorkbenchStore.getState().catalog, useFederationStore.getState().catalog)

export const useSqlTabSource = (): SqlTabSource => {
  // Connection and dialect are selected one by one, as an object built in the selector would be a
  // new one at each reading and count as a change.
  const connectionId = useShownSqlTab((tab) => tab.connectionId)
  const dialect = useShownSqlTab((tab) => tab.dialect)
  const activeCatalog = useWorkbenchStore((state) => state.catalog)
  const federationCatalog = useFederationStore((state) => state.catalog)
  return sourceOf({ connectionId, dialect }, activeCatalog, federationCatalog)
}

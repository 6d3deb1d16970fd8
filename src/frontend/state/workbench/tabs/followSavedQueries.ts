/*
 * Brings newer versions of saved queries to the SQL editor and the wizard. Queries come from two
 * places, the workbench and the federation store, and a new list from either one runs through the
 * same two steps. The editor is updated at once; the wizard may first have to draw the SQL as a
 * graph, so it checks afterwards whether its result is still wanted. Edits of the user's are left
 * alone in both.
 */
import type { StoreApi } from 'zustand'
import { useFederationStore } from '@/frontend/federation/federationStore'
import type { WorkbenchStore } from '@/frontend/state/workbench/actionGroup'
import { savedTextOf } from '@/frontend/state/workbench/savedQueries/openSavedQuery'
import { type SqlTab, showsSqlTab, unlinked } from '@/frontend/state/workbench/sql/sqlTab'
import { drawSql } from '@/frontend/state/workbench/wizard/openSqlInWizard'
import { watchWizardQuery } from '@/frontend/state/workbench/wizard/wizardQuery'
import { isDrawableGraph } from '@/shared/designer/isDrawableGraph'
import { federationIdOf } from '@/shared/federation/federationConnectionId'
import { isSameData } from '@/shared/isSameData'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { labelTabs } from './labelTabs'

type Workbench = Pick<StoreApi<WorkbenchStore>, 'getState' | 'setState' | 'subscribe'>

const followInEditor = (queries: SavedQuery[], { getState, setState }: Workbench) => {
  const { sqlTabs, workspaceTabs } = getState()
  const followed = sqlTabs.map((tab): SqlTab => {
    // The id alone isn't enough here: the connection has to match as well. Texts without a match
    // stay as they are.
    const query = queries.find(
      ({ id, connectionId }) => id === tab.savedQueryId && connectionId === tab.savedQueryConnectionId,
    )
    if (!query) return tab
    // Saving an older text with changes would write over the newer one.
    if (tab.dirty && ![undefined, query.sql].includes(tab.cleanSql)) return unlinked(tab)
    // A text with changes gets here only if the saved SQL is still the one it began from, or if
    // that is unknown. If 'SELECT 1' is merely renamed while the tab holds 'SELECT 2', the tab
    // takes the new title and keeps 'SELECT 2'.
    const saved = tab.dirty ? { title: query.name, cleanSql: query.sql } : savedTextOf(query)
    const shown = { ...tab, ...saved }
    // Handing back the same object is what lets the comparison below find the changed texts.
    return isSameData(shown, tab) ? tab : shown
  })
  const changed = followed.filter((tab, index) => tab !== sqlTabs[index])
  if (changed.length === 0) return
  const relabelled = changed.reduce(
    (tabs, { id, title }) => labelTabs(tabs, (tab) => showsSqlTab(tab, id), { title }),
    workspaceTabs,
  )
  setState({ sqlTabs: followed, workspaceTabs: relabelled })
}

const followInWizard = async (queries: SavedQuery[], { getState, setState }: Workbench) => {
  const { wizardSavedQueryId, wizardSql, wizardIr, wizardDirty } = getState()
  const query = queries.find(({ id }) => id === wizardSavedQueryId)
  if (!query || wizardDirty) return
  const graph = isDrawableGraph(query.queryGraphIr) ? query.queryGraphIr : undefined
  const isSameText = query.sql.trim() === wizardSql.trim()
  // With equal text and no drawable graph there is nothing to gain from drawing the SQL again.
  if (isSameText && (!graph || isSameData(graph, wizardIr))) return
  // Must start before the wait, to notice if the wizard turns to another query meanwhile.
  const isSameQuery = watchWizardQuery(getState)
  const ir =
    graph ?? (await drawSql(query.sql, wizardIr.dialect, federationIdOf(query.connectionId), getState))
  // Drawing can take a while. If the user has edited the graph or opened something else by then,
  // the result is dropped.
  if (!isSameQuery() || getState().wizardDirty) return
  // The inline result goes only when the text differs; a new graph for the same text leaves it
  // standing.
  setState({
    wizardTitle: query.name,
    wizardIr: ir,
    wizardSql: query.sql,
    ...(!isSameText && { wizardInlineResult: null }),
  })
}

/** Whatever shows a saved query, and has no changes of its own, shows it as it is saved now. */
export const followSavedQueries = (workbench: Workbench) => {
  const follow = (queries: SavedQuery[]) => {
    followInEditor(queries, workbench)
    void followInWizard(queries, workbench)
  }
  workbench.subscribe(({ savedQueries }, previous) => {
    if (savedQueries !== previous.savedQueries) follow(savedQueries)
  })
  // Sandbox queries are kept in a store of their own, hence the second subscription.
  useFederationStore.subscribe(({ sandboxSavedQueries }, previous) => {
    if (sandboxSavedQueries !== previous.sandboxSavedQueries) follow(sandboxSavedQueries)
  })
}

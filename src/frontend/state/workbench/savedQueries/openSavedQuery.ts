/*
 * Opens a saved query in the visual wizard or in the SQL editor and runs it if asked. The action
 * picks the mode and decides whether the query may run; the function for that mode then brings up
 * the query with a link to its saved id, where it has one to keep. Both look for an SQL tab that
 * already holds the query: the editor shows it again, and the wizard takes it as its source.
 */
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { showToast } from '@/frontend/shell/toasts'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { newSqlTab, type SqlTab, workspaceTabFor } from '@/frontend/state/workbench/sql/sqlTab'
import { replaceWorkspaceTabInPlace } from '@/frontend/state/workbench/tabs/tabList'
import {
  confirmReplacingQuery,
  holdsUnsavedQuery,
} from '@/frontend/state/workbench/wizard/replaceWizardQuery'
import { isWizardTab, startWizardQuery } from '@/frontend/state/workbench/wizard/wizardQuery'
import type { SavedQueryActions } from '@/frontend/state/workbench/workbenchActions'
import { isDrawableGraph } from '@/shared/designer/isDrawableGraph'
import { federationIdOf, isFederationConnectionId } from '@/shared/federation/federationConnectionId'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'
import type { SavedQuery } from '@/shared/queries/savedQuery'

/** What a SQL tab shows of a saved query. */
export const savedTextOf = ({ name, sql, queryGraphIr }: SavedQuery) => {
  // The SQL is kept as originWizardSql only along with a graph. Saving the tab later compares the
  // two texts to see whether the graph still fits.
  const graph = isDrawableGraph(queryGraphIr) ? queryGraphIr : undefined
  return { title: name, sql, originWizardIr: graph, originWizardSql: graph && sql } satisfies Partial<SqlTab>
}

export const createOpenSavedQuery = (
  set: SetWorkbench,
  get: GetWorkbench,
): SavedQueryActions['openSavedQuery'] => {
  // A federated query brings its own connection, so it is at home whatever connection is active.
  const isAtHome = ({ connectionId }: SavedQuery) =>
    isFederationConnectionId(connectionId) || connectionId === get().activeConnectionId

  const openInWizard = async (query: SavedQuery, runs: boolean) => {
    const { id, name, sql, queryGraphIr } = query
    const connectionId = federationIdOf(query.connectionId)
    // The wizard replaces the tab, and closing it drops the text. So a tab with unsaved text isn't used.
    const source = get().sqlTabs.find((tab) => tab.savedQueryId === id && !tab.dirty)
    // A query of another connection opens without its saved id, so saving it from the wizard makes
    // a new query instead of changing the stored one.
    const links = { savedQueryId: isAtHome(query) ? id : undefined, sourceSqlTabId: source?.id, connectionId }
    if (isDrawableGraph(queryGraphIr)) {
      // If the user declines, the wizard keeps its unsaved query and nothing is opened.
      if (holdsUnsavedQuery(get()) && !(await confirmReplacingQuery(get))) return
      startWizardQuery({ title: name, ir: queryGraphIr, sql, dirty: false, ...links }, set, get)
    } else {
      // Kept for comparison: the call below returns nothing that tells whether the wizard has
      // taken the text.
      const { wizardQueryNumber } = get()
      await get().openSqlInWizard(sql, connectionId === undefined ? undefined : 'duckdb', {
        title: name,
        ...links,
      })
      // The same number means that no new query was started, and another saved id that the wizard
      // doesn't hold this one under its id. The steps below are then left out.
      if (get().wizardQueryNumber === wizardQueryNumber || get().wizardSavedQueryId !== id) return
    }
    // An old result would stand under the wrong query, so it is cleared when no run is about to
    // follow.
    set({ wizardInlineResultsMaximized: runs, ...(!runs && { wizardInlineResult: null }) })
    if (runs) await get().runWizardInline()
  }

  // Only a federated query gets a connectionId. Otherwise the tab has none of its own and goes by
  // the active connection.
  const makeSqlTab = (query: SavedQuery): SqlTab =>
    newSqlTab(query.name, query.sql, {
      savedQueryId: query.id,
      savedQueryConnectionId: query.connectionId,
      ...savedTextOf(query),
      connectionId: federationIdOf(query.connectionId),
    })

  const openInEditor = async (query: SavedQuery, runs: boolean) => {
    const { sqlTabs, workspaceTabs, tabMru, wizardSavedQueryId, wizardSourceSqlTabId, wizardDirty } = get()
    // A tab that is already open is just brought to the front, with any unsaved text in it.
    const open = sqlTabs.find((tab) => tab.savedQueryId === query.id)
    const sqlTab = open ?? makeSqlTab(query)
    // Unsaved changes in the wizard keep their tab.
    const isInWizard = wizardSavedQueryId === query.id && !wizardDirty
    const wizardTab = isInWizard ? workspaceTabs.find(isWizardTab) : undefined
    // If the wizard shows this very query without changes, the SQL tab takes over its place in the
    // row. The wizard's source link goes with it, since its tab is gone; in other cases both stay.
    set({
      ...replaceWorkspaceTabInPlace(workspaceTabs, tabMru, wizardTab?.id, workspaceTabFor(sqlTab)),
      sqlTabs: open ? sqlTabs : [...sqlTabs, sqlTab],
      activeSqlTabId: sqlTab.id,
      wizardSourceSqlTabId: wizardTab ? null : wizardSourceSqlTabId,
      activeView: 'sql',
    })
    // The saved text is passed along, so it is what runs even if the open tab has been edited.
    if (runs) await get().runSqlInTab(sqlTab.id, query.sql)
  }

  return async (query, runAfterOpen = false, forcedMode) => {
    if (!isFederationConnectionId(query.connectionId)) {
      useLibraryStore.getState().recordItemAccess(query.connectionId, 'savedQueries', query.id)
    }
    const mode = forcedMode ?? (isWizardSavedQuery(query) ? 'wizard' : 'sql')
    // A role without this capability gets the editor, even when the caller forces the wizard.
    const inWizard = mode === 'wizard' && useRoleStore.getState().capabilities.showBrackwell
    // A menu can outlive the connection it was opened on.
    const runs = runAfterOpen && isAtHome(query)
    if (runAfterOpen && !runs) showToast(`Not run: "${query.name}" is of another connection.`, 'error')
    await (inWizard ? openInWizard(query, runs) : openInEditor(query, runs))
  }
}

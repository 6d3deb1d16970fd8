/*
 * Moves the wizard's query into a SQL tab that takes the wizard's place in the strip. It waits for
 * the wizard's text to settle, then overwrites the tab the text came from or a clean one linked to
 * the same saved query, and makes a new tab when neither is free. The graph goes along, so the
 * text can return to the wizard without a parse.
 */
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { findSavedQuery } from '@/frontend/state/workbench/savedQueries/findSavedQuery'
import { newSqlTab, type SqlTab, showsSqlTab, workspaceTabFor } from '@/frontend/state/workbench/sql/sqlTab'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import { replaceWorkspaceTabInPlace } from '@/frontend/state/workbench/tabs/tabList'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { isWizardTab, settleWizardSql, watchWizardQuery } from './wizardQuery'

/** The SQL tab that the wizard's text may overwrite: never one with changes of its own. */
const findTarget = ({ sqlTabs, workspaceTabs, wizardSourceSqlTabId, wizardSavedQueryId }: WorkbenchState) => {
  // A dirty tab is free while the strip doesn't show it, which is how a source tab stands once the
  // wizard has taken its place.
  const isFree = (tab: SqlTab) => !tab.dirty || !workspaceTabs.some((shown) => showsSqlTab(shown, tab.id))
  const source = sqlTabs.find((tab) => tab.id === wizardSourceSqlTabId && isFree(tab))
  const linked = sqlTabs.find((tab) => tab.savedQueryId === wizardSavedQueryId && !tab.dirty)
  // The linked tab counts only when the wizard has a saved query, so two missing ids never make a
  // match.
  return source ?? (wizardSavedQueryId ? linked : undefined)
}

export const openWizardSqlInEditor = async (set: SetWorkbench, get: GetWorkbench): Promise<void> => {
  const isSameQuery = watchWizardQuery(get)
  const openLate = expectOpening()
  await settleWizardSql(get)
  // This one snapshot serves everything below: the target is later found in the same list by
  // identity.
  const state = get()
  const { wizardIr, wizardConnectionId, wizardSavedQueryId, wizardInlineResult } = state
  const sql = state.wizardSql.trim()
  if (!sql || !isSameQuery()) return

  const title = state.wizardTitle || 'Query'
  const target = findTarget(state)
  // An existing target keeps its id and whatever else isn't named here. The inline result goes
  // only into a new tab.
  const sqlTab: SqlTab = {
    ...(target ??
      newSqlTab(title, sql, { result: wizardInlineResult, error: wizardInlineResult?.error ?? null })),
    title,
    sql,
    dirty: state.wizardDirty,
    cleanSql: findSavedQuery(state, wizardSavedQueryId)?.sql,
    ...(wizardSavedQueryId && {
      savedQueryId: wizardSavedQueryId,
      savedQueryConnectionId: wizardConnectionId ?? state.activeConnectionId ?? undefined,
    }),
    ...(wizardIr.tables.length > 0 && { originWizardIr: wizardIr, originWizardSql: sql }),
    connectionId: wizardConnectionId ?? undefined,
  }
  const wizardTab = state.workspaceTabs.find(isWizardTab)
  openLate(() =>
    set({
      ...replaceWorkspaceTabInPlace(
        state.workspaceTabs,
        state.tabMru,
        wizardTab?.id,
        workspaceTabFor(sqlTab),
      ),
      sqlTabs: target
        ? state.sqlTabs.map((tab) => (tab === target ? sqlTab : tab))
        : [...state.sqlTabs, sqlTab],
      activeSqlTabId: sqlTab.id,
      wizardSourceSqlTabId: null,
      activeView: 'sql',
    }),
  )
}

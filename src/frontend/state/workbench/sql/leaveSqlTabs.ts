import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { SqlTab } from './sqlTab'
import { holdsUnsavedText, showsSqlTab, workspaceTabFor } from './sqlTabList'

/** Unchanged since, a text is still that of the connection before. */
const leave = (tab: SqlTab, connectionId: string | null): SqlTab =>
  connectionId === null || tab.connectionId !== undefined || tab.leftBehind?.sql === tab.sql
    ? tab
    : { ...tab, leftBehind: { connectionId, sql: tab.sql } }

/**
 * SQL texts outlive their connection. Those with unsaved work keep a tab to find them by, and so does a run, which
 * goes on where it began. What the others brought goes with the connection.
 */
export const leaveSqlTabs = ({ sqlTabs, workspaceTabs, activeConnectionId }: WorkbenchState) => {
  const keepsTab = (tab: SqlTab) => tab.running || holdsUnsavedText(tab)
  const kept = sqlTabs.filter(keepsTab)
  const shown = workspaceTabs.filter((tab) => kept.some(({ id }) => showsSqlTab(tab, id)))
  const hidden = kept.filter(({ id }) => !shown.some((tab) => showsSqlTab(tab, id)))
  return {
    tabs: [...shown, ...hidden.map(workspaceTabFor)],
    sqlTabs: sqlTabs.map((tab) =>
      leave(keepsTab(tab) ? tab : { ...tab, result: null, error: null }, activeConnectionId),
    ),
  }
}

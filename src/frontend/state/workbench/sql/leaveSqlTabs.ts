import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { holdsUnsavedText, INITIAL_SQL_TAB, type SqlTab, showsSqlTab, workspaceTabFor } from './sqlTab'

/** Remembers the connection that is being left, unless the text is still that of an earlier one. */
const leave = (tab: SqlTab, connectionId: string | null): SqlTab =>
  connectionId === null ||
  tab.connectionId !== undefined ||
  [INITIAL_SQL_TAB.sql, '', tab.leftBehind?.sql].includes(tab.sql)
    ? tab
    : { ...tab, leftBehind: { connectionId, sql: tab.sql } }

/**
 * SQL texts outlive their connection. Texts with unsaved work keep a tab, and so do texts that are still
 * running on the old connection. The others lose their results.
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

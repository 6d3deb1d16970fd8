import { workbench } from '@/frontend/shell/workbench'
import { chooseRowLimit } from '@/shared/sql/rowLimits/chooseRowLimit'
import type { ActionGroup } from './actionGroup'
import { newSqlTab } from './newSqlTab'
import { createOpenNewObjectDdlTab } from './openNewObjectDdlTab'
import { createRunSqlInTab } from './runSqlInTab'
import { labelTabs, patchSqlTab, showsSqlTab, withoutSqlTab, workspaceTabFor } from './sqlTabList'
import { openOrFocusWorkspaceTab } from './tabList'
import type { SqlActions } from './workbenchActions'

export const createSqlActions: ActionGroup<SqlActions> = (set, get) => {
  const findSqlTab = (sqlTabId: string) => get().sqlTabs.find(({ id }) => id === sqlTabId)
  const findWorkspaceTab = (sqlTabId: string) => get().workspaceTabs.find((tab) => showsSqlTab(tab, sqlTabId))

  return {
    createSqlTab: (title, initialSql = '', options = {}) => {
      const { sqlTabs, workspaceTabs, tabMru, activeConnectionId } = get()
      const savedQueryConnectionId = options.connectionId ?? activeConnectionId ?? undefined
      const sqlTab = newSqlTab(title, initialSql, {
        ...options,
        ...(options.savedQueryId && { savedQueryConnectionId }),
      })
      set({
        sqlTabs: [...sqlTabs, sqlTab],
        activeSqlTabId: sqlTab.id,
        ...openOrFocusWorkspaceTab(workspaceTabs, tabMru, workspaceTabFor(sqlTab)),
        activeView: 'sql',
      })
      return sqlTab.id
    },

    openNewObjectDdlTab: createOpenNewObjectDdlTab(get),

    closeSqlTab: (sqlTabId) => {
      const workspaceTab = findWorkspaceTab(sqlTabId)
      if (workspaceTab) get().closeWorkspaceTab(workspaceTab.id)
      else set(withoutSqlTab(get(), sqlTabId))
    },

    setActiveSqlTab: (sqlTabId) => {
      const workspaceTab = findWorkspaceTab(sqlTabId)
      if (workspaceTab) get().activateWorkspaceTab(workspaceTab.id)
      else set({ activeSqlTabId: sqlTabId, activeView: 'sql' })
    },

    updateSqlTabContent: (sqlTabId, sql) => {
      patchSqlTab(set, sqlTabId, { sql, dirty: true })
      set(({ workspaceTabs }) => ({
        workspaceTabs: labelTabs(workspaceTabs, (tab) => showsSqlTab(tab, sqlTabId), { dirty: true }),
      }))
    },

    setActiveResultSetIndex: (sqlTabId, activeResultSetIndex) =>
      patchSqlTab(set, sqlTabId, { activeResultSetIndex }),
    setSqlTabResultsMaximized: (sqlTabId, resultsMaximized) =>
      patchSqlTab(set, sqlTabId, { resultsMaximized }),
    setSqlTabResultsGridState: (sqlTabId, resultsGridState) =>
      patchSqlTab(set, sqlTabId, { resultsGridState }),

    setSqlTabMaxRows: async (sqlTabId, maxRows) => {
      const sqlTab = findSqlTab(sqlTabId)
      if (!sqlTab) return
      const ranSelection = sqlTab.lastExecutedWasSelection ? sqlTab.lastExecutedSql : undefined
      const dialect = sqlTab.dialect ?? get().catalog?.dialect
      const { text, modified, run } = chooseRowLimit(sqlTab.sql, ranSelection, maxRows, dialect)
      patchSqlTab(set, sqlTabId, { maxRows })
      if (modified) get().updateSqlTabContent(sqlTabId, text)
      if (run.sql.trim()) {
        await get().runSqlInTab(sqlTabId, run.sql, false, { wasSelection: run.isSelection })
      }
    },

    runSqlInTab: createRunSqlInTab(set, get),

    cancelSqlInTab: async (sqlTabId) => {
      const { lastQueryId, lastQueryConnectionId } = findSqlTab(sqlTabId) ?? {}
      if (!lastQueryId || !lastQueryConnectionId) return
      await workbench.query.cancel(lastQueryConnectionId, lastQueryId).catch(() => {})
      if (findSqlTab(sqlTabId)?.lastQueryId === lastQueryId) patchSqlTab(set, sqlTabId, { running: false })
    },

    dismissDestructivePrompt: () => set({ destructivePrompt: null }),
    dismissParameterPrompt: () => set({ parameterPrompt: null }),
  }
}

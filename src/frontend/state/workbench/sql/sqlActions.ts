import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import { labelTabs } from '@/frontend/state/workbench/tabs/labelTabs'
import { openOrFocusWorkspaceTab } from '@/frontend/state/workbench/tabs/tabList'
import type { SqlActions } from '@/frontend/state/workbench/workbenchActions'
import { applySqlRowLimit } from '@/shared/sql/rowLimits/applySqlRowLimit'
import { chooseRowLimit } from '@/shared/sql/rowLimits/chooseRowLimit'
import { changeGridSql } from './gridSql'
import { newSqlTab } from './newSqlTab'
import { createOpenNewObjectDdlTab } from './openNewObjectDdlTab'
import { createRunSqlInTab } from './runSqlInTab'
import { QUERY_CANCELLED } from './sqlTab'
import { findSqlTab, patchSqlTab, showsSqlTab, withoutSqlTab, workspaceTabFor } from './sqlTabList'

export const createSqlActions: ActionGroup<SqlActions> = (set, get) => {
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

    // One change of the store: everything in the window that reads it looks up at each key that is typed.
    updateSqlTabContent: (sqlTabId, sql, gridSql) =>
      set(({ sqlTabs, workspaceTabs }) => ({
        sqlTabs: sqlTabs.map((tab) =>
          tab.id === sqlTabId ? { ...tab, sql, dirty: true, ...(gridSql && { gridSql }) } : tab,
        ),
        workspaceTabs: labelTabs(workspaceTabs, (tab) => showsSqlTab(tab, sqlTabId), { dirty: true }),
      })),

    setActiveResultSetIndex: (sqlTabId, activeResultSetIndex) =>
      patchSqlTab(set, sqlTabId, { activeResultSetIndex }),
    setSqlTabResultsMaximized: (sqlTabId, resultsMaximized) =>
      patchSqlTab(set, sqlTabId, { resultsMaximized }),
    setSqlTabResultsGridState: (sqlTabId, resultsGridState) =>
      patchSqlTab(set, sqlTabId, { resultsGridState }),

    setSqlTabMaxRows: async (sqlTabId, maxRows) => {
      const sqlTab = findSqlTab(get(), sqlTabId)
      if (!sqlTab) return
      const ranSelection = sqlTab.lastExecutedWasSelection ? sqlTab.lastExecutedSql : undefined
      const dialect = sqlTab.dialect ?? get().catalog?.dialect
      const { text, modified, run } = chooseRowLimit(sqlTab.sql, ranSelection, maxRows, dialect)
      patchSqlTab(set, sqlTabId, { maxRows })
      if (modified) {
        const setLimit = (sql: string) => applySqlRowLimit(sql, maxRows, dialect).sql
        get().updateSqlTabContent(sqlTabId, text, changeGridSql(sqlTab, setLimit))
      }
      if (run.sql.trim()) {
        await get().runSqlInTab(sqlTabId, run.sql, false, { wasSelection: run.isSelection })
      }
    },

    runSqlInTab: createRunSqlInTab(set, get),

    cancelSqlInTab: async (sqlTabId) => {
      const { lastQueryId, lastQueryConnectionId } = findSqlTab(get(), sqlTabId) ?? {}
      if (!lastQueryId || !lastQueryConnectionId) return
      const { cancelled } = await workbench.query
        .cancel(lastQueryConnectionId, lastQueryId)
        .catch(() => ({ cancelled: false }))
      const sqlTab = findSqlTab(get(), sqlTabId)
      if (sqlTab?.lastQueryId !== lastQueryId) return
      // The end of the run may have come first: as a failure, or with all its rows.
      if (cancelled && (sqlTab.running || sqlTab.error !== null)) {
        patchSqlTab(set, sqlTabId, { running: false, error: QUERY_CANCELLED })
      } else if (sqlTab.running) {
        patchSqlTab(set, sqlTabId, { running: false })
        showToast('The database can’t stop this query. Its result is shown when it ends.')
      }
    },

    dismissDestructivePrompt: () => set({ destructivePrompt: null }),
    dismissParameterPrompt: () => set({ parameterPrompt: null }),
  }
}

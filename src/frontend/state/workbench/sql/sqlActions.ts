import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { ActionGroup, GetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { labelTabs } from '@/frontend/state/workbench/tabs/labelTabs'
import { openOrFocusWorkspaceTab } from '@/frontend/state/workbench/tabs/tabList'
import type { SqlActions } from '@/frontend/state/workbench/workbenchActions'
import { isReadOnlySource } from '@/shared/connections/isReadOnlySource'
import { QUERY_CANCELLED } from '@/shared/data/queryResult'
import { applySqlRowLimit } from '@/shared/sql/rowLimits/applySqlRowLimit'
import { chooseRowLimit } from '@/shared/sql/rowLimits/chooseRowLimit'
import { buildCreateObjectTemplate } from '@/shared/sql/templates/buildCreateObjectTemplate'
import { supportsCreatableObjectKind } from '@/shared/sql/templates/creatableObjects'
import { changeGridSql } from './gridSql'
import { createRunSqlInTab } from './runSqlInTab'
import { findSqlScope } from './sqlScope'
import { findSqlTab, newSqlTab, patchSqlTab, showsSqlTab, withTypedText, workspaceTabFor } from './sqlTab'

/** A CREATE statement to edit, for the schema at hand. */
const createOpenNewObjectDdlTab =
  (get: GetWorkbench): SqlActions['openNewObjectDdlTab'] =>
  (kind, options = {}) => {
    const { catalog } = get()
    const dialect = catalog?.dialect ?? 'sqlite'
    const profile = findActiveProfile(get())
    const isReadOnly = profile && isReadOnlySource(profile)
    const support = supportsCreatableObjectKind(dialect, kind, isReadOnly)
    if (!support.supported) {
      showToast(support.reason)
      return null
    }
    const firstTable = catalog?.tables[0]
    const target =
      kind === 'trigger' && !options.targetTableName
        ? { targetTableName: firstTable?.name, targetTableSchema: firstTable?.schema }
        : {}
    const schema = options.schema ?? firstTable?.schema ?? catalog?.views[0]?.schema
    const { tabTitle, sql } = buildCreateObjectTemplate(kind, { ...options, ...target, dialect, schema })
    return get().createSqlTab(tabTitle, sql)
  }

export const createSqlActions: ActionGroup<SqlActions> = (set, get) => {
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

    // A single `set`, because every subscriber of the store runs at each key that is typed.
    updateSqlTabContent: (sqlTabId, sql, gridSql) =>
      set((state) => {
        const tab = findSqlTab(state, sqlTabId)
        if (!tab) return state
        const typed = { ...withTypedText(tab, sql), ...(gridSql && { gridSql }) }
        const { dirty } = typed
        return {
          sqlTabs: state.sqlTabs.map((other) => (other === tab ? typed : other)),
          workspaceTabs: labelTabs(state.workspaceTabs, (shown) => showsSqlTab(shown, sqlTabId), { dirty }),
        }
      }),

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
      const { dialect } = findSqlScope(sqlTab, get())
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
      if (!cancelled) {
        showToast(
          sqlTab.running
            ? 'This query can’t be stopped any more. Its result is shown when it arrives.'
            : 'Cancel came too late: the statement was already done.',
        )
      } else if (sqlTab.running) {
        // The run's own reply, which may tell more, is on its way.
        patchSqlTab(set, sqlTabId, { running: false, result: null, error: QUERY_CANCELLED })
      }
    },

    dismissDestructivePrompt: () => set({ destructivePrompt: null }),
    dismissParameterPrompt: () => set({ parameterPrompt: null }),
  }
}

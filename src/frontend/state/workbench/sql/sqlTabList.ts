import type { SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { nextWorkspaceTabId } from '@/frontend/state/workbench/tabs/tabIds'
import type { SqlWorkspaceTab, WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { SqlTab } from './sqlTab'

export const findSqlTab = (
  { sqlTabs }: Pick<WorkbenchState, 'sqlTabs'>,
  sqlTabId: string | undefined,
): SqlTab | undefined => sqlTabs.find(({ id }) => id === sqlTabId)

export const showsSqlTab = (tab: WorkspaceTab, sqlTabId: string): boolean =>
  tab.kind === 'sql' && tab.sqlTabId === sqlTabId

/** A new entry of the strip. */
export const workspaceTabFor = ({ id, title, dirty }: SqlTab): SqlWorkspaceTab => ({
  id: nextWorkspaceTabId('sql'),
  kind: 'sql',
  title,
  sqlTabId: id,
  dirty,
})

export const holdsUnsavedText = ({ dirty, sql }: SqlTab): boolean => dirty && sql.trim() !== ''

/** The tab with its next text. Once it is again as it was saved or opened, there is nothing to save. */
export const withTypedText = (tab: SqlTab, sql: string): SqlTab => {
  const cleanSql = tab.dirty ? tab.cleanSql : tab.sql
  return { ...tab, sql, cleanSql, dirty: sql !== cleanSql }
}

/** The saved query's id, but only on its own connection: saving elsewhere would move the query there. */
export const savedQueryIdFor = (tab: SqlTab, connectionId: string | null): string | undefined =>
  tab.savedQueryConnectionId === connectionId ? tab.savedQueryId : undefined

/** One SQL text always stays. */
export const withoutSqlTab = (
  { sqlTabs, activeSqlTabId }: Pick<WorkbenchState, 'sqlTabs' | 'activeSqlTabId'>,
  sqlTabId: string,
) => {
  const rest = sqlTabs.filter(({ id }) => id !== sqlTabId)
  const last = rest.at(-1)
  if (!last) return { sqlTabs, activeSqlTabId }
  return { sqlTabs: rest, activeSqlTabId: activeSqlTabId === sqlTabId ? last.id : activeSqlTabId }
}

export const patchSqlTab = (set: SetWorkbench, sqlTabId: string, patch: Partial<SqlTab>): void =>
  set(({ sqlTabs }) => ({
    sqlTabs: sqlTabs.map((tab) => (tab.id === sqlTabId ? { ...tab, ...patch } : tab)),
  }))

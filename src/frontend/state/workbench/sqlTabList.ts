import type { SetWorkbench } from './actionGroup'
import type { SqlTab } from './sqlTab'
import { nextWorkspaceTabId } from './tabIds'
import type { SqlWorkspaceTab, WorkspaceTab } from './workspaceTab'

export const showsSqlTab = (tab: WorkspaceTab, sqlTabId: string): boolean =>
  tab.kind === 'sql' && tab.sqlTabId === sqlTabId

/** A new entry of the strip. */
export const workspaceTabFor = ({ id, title, dirty }: SqlTab): SqlWorkspaceTab => ({
  id: nextWorkspaceTabId('sql'),
  kind: 'sql',
  title,
  sqlTabId: id,
  dirty: Boolean(dirty),
})

/** The link of a text that outlived its connection would move the saved query to the next one. */
export const savedQueryIdFor = (tab: SqlTab, connectionId: string | null): string | undefined =>
  tab.savedQueryConnectionId === connectionId ? tab.savedQueryId : undefined

export const patchSqlTab = (set: SetWorkbench, sqlTabId: string, patch: Partial<SqlTab>): void =>
  set(({ sqlTabs }) => ({
    sqlTabs: sqlTabs.map((tab) => (tab.id === sqlTabId ? { ...tab, ...patch } : tab)),
  }))

/** The strip stays the same list while nothing in it changes, so that typing doesn't draw it anew. */
export const labelTabs = (
  tabs: WorkspaceTab[],
  isMeant: (tab: WorkspaceTab) => boolean,
  label: { title?: string; dirty?: boolean },
): WorkspaceTab[] => {
  const differs = ({ title, dirty = false }: WorkspaceTab) =>
    (label.title ?? title) !== title || (label.dirty ?? dirty) !== dirty
  return tabs.some((tab) => isMeant(tab) && differs(tab))
    ? tabs.map((tab) => (isMeant(tab) ? { ...tab, ...label } : tab))
    : tabs
}

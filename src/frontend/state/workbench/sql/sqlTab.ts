import type { SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import {
  nextSqlTabNumber,
  nextWorkspaceTabId,
  type SqlWorkspaceTab,
  type WorkspaceTab,
} from '@/frontend/state/workbench/tabs/workspaceTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { QueryResult, ResultSet } from '@/shared/data/queryResult'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import type { FederationConnectionId } from '@/shared/federation/federationConnectionId'
import type { GridSql } from './gridSql'
import type { ResultsGridViewState } from './resultsGridViewState'

/** A SQL text with its last result. A workspace tab shows it, or none for the moment. */
export interface SqlTab {
  id: string
  title: string
  sql: string
  result: QueryResult | null
  activeResultSetIndex: number
  running: boolean
  error: string | null
  /** The place in the text where that run stopped, if it is known. */
  failedAt?: number
  dirty: boolean
  /** The text before the unsaved changes: going back to it leaves nothing to save. */
  cleanSql?: string
  savedQueryId?: string
  /** The connection of that saved query: it is never saved over from another one. */
  savedQueryConnectionId?: string
  /** The visual query the text was generated from, and that text. */
  originWizardIr?: QueryGraphIr
  originWizardSql?: string
  /** The sandbox that the text runs in. Every other text runs on the active connection. */
  connectionId?: FederationConnectionId
  /** 0 means all rows; absent, the default limit. */
  maxRows?: number
  lastQueryId?: string
  /** Where that query was sent, and where it can be cancelled. */
  lastQueryConnectionId?: string
  lastExecutedSql?: string
  lastExecutedWasSelection?: boolean
  /** The parameter values in that statement, such as "area = West". */
  lastExecutedWith?: string
  resultsMaximized?: boolean
  resultsGridState?: ResultsGridViewState
  gridSql?: GridSql
  /** The text as it stood when its connection was left. Running a change elsewhere is asked about once. */
  leftBehind?: { connectionId: string; sql: string }
}

export const INITIAL_SQL_TAB: SqlTab = {
  id: 'tab-1',
  title: 'Query_1',
  sql: '-- Connect to a database or open ZozorUD to run SQL\nSELECT 1 AS Ready;',
  result: null,
  activeResultSetIndex: 0,
  running: false,
  error: null,
  dirty: false,
}

/** A text that has not run yet. */
export const newSqlTab = (title: string | undefined, sql: string, more: Partial<SqlTab> = {}): SqlTab => {
  const number = nextSqlTabNumber()
  return { ...INITIAL_SQL_TAB, id: `tab-${number}`, title: title ?? `Query_${number}`, sql, ...more }
}

/** The text that the SQL view shows, or would show. */
export const shownSqlTab = ({
  sqlTabs,
  activeSqlTabId,
}: Pick<WorkbenchState, 'sqlTabs' | 'activeSqlTabId'>): SqlTab => {
  const tab = sqlTabs.find(({ id }) => id === activeSqlTabId) ?? sqlTabs[0]
  if (!tab) throw new Error('There is always one SQL tab.')
  return tab
}

export const shownResultSet = ({
  result,
  activeResultSetIndex,
}: Pick<SqlTab, 'result' | 'activeResultSetIndex'>): ResultSet | undefined =>
  result?.resultSets[activeResultSetIndex] ?? result?.resultSets[0]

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
  return { ...tab, sql, cleanSql, dirty: sql !== cleanSql, failedAt: undefined }
}

/** The saved query's id, but only on its own connection: saving elsewhere would move the query there. */
export const savedQueryIdFor = (tab: SqlTab, connectionId: string | null): string | undefined =>
  tab.savedQueryConnectionId === connectionId ? tab.savedQueryId : undefined

/** The text of its own that remains when its saved query is gone, or holds another text. */
export const unlinked = (tab: SqlTab): SqlTab => ({
  ...tab,
  savedQueryId: undefined,
  savedQueryConnectionId: undefined,
  cleanSql: undefined,
})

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

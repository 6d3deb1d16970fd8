import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { shownSqlTab, showsSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { WorkContext } from '@/shared/ai/schemaContext'
import type { SqlDialect } from '@/shared/data/sqlDialect'

/** What a question is about. Flat, so that a view can compare it member by member. */
export interface WorkAtHand {
  /** The active query; empty when there is none. */
  sql: string
  title: string
  /** Only set when the query is sent along. */
  error: string | undefined
  isIncluded: boolean
  /** The database to describe: the sandbox of an included query, else the active connection. */
  connectionId: string | null
  databaseName: string | undefined
  /** Undefined without a database. */
  dialect: SqlDialect | undefined
}

const findActiveQuery = (state: WorkbenchState) => {
  const { activeView, wizardSql, wizardTitle, wizardConnectionId, workspaceTabs } = state
  if (activeView === 'wizard' && wizardSql.trim())
    return { sql: wizardSql.trim(), title: wizardTitle || 'Visual Query', connectionId: wizardConnectionId }
  const tab = shownSqlTab(state)
  const { sql, title, error, result, connectionId } = tab
  // The last SQL text is kept even when no tab shows it.
  const isSeen = tab.dirty || workspaceTabs.some((shown) => showsSqlTab(shown, tab.id))
  return { sql: isSeen ? sql.trim() : '', title, error: error || result?.error || undefined, connectionId }
}

export const findWorkAtHand = (state: WorkbenchState, includeActiveQuery: boolean): WorkAtHand => {
  const query = findActiveQuery(state)
  const isIncluded = includeActiveQuery && query.sql !== ''
  const sandboxId = isIncluded ? query.connectionId : null
  const { isFederation, catalog, dialect } = findSqlScope({ connectionId: sandboxId }, state)
  return {
    sql: query.sql,
    title: query.title,
    error: isIncluded ? query.error : undefined,
    isIncluded,
    connectionId: sandboxId ?? state.activeConnectionId,
    databaseName: catalog?.databaseName,
    dialect: isFederation || catalog ? dialect : undefined,
  }
}

export const toWorkContext = (
  work: WorkAtHand,
  { selectedTable, workspaceTabs }: WorkbenchState,
): WorkContext => {
  const selected = new Set(selectedTable ? [selectedTable.fullName, selectedTable.name] : [])
  for (const tab of workspaceTabs)
    if (tab.kind === 'table') selected.add(tab.tableFullName).add(tab.tableFullName.replace(/^.*\./, ''))
  return {
    ...(work.isIncluded && {
      currentSql: work.sql,
      currentSqlTitle: work.title,
      currentSqlError: work.error,
    }),
    ...(selected.size > 0 && { selectedTables: [...selected] }),
  }
}

/*
 * Runs the SQL of an editor tab and writes the outcome back into that tab. The action first
 * settles the target and the text, then may stop to ask for parameters or a confirmation, and at
 * last hands the run to execute. Runs of the same tab can overlap, so the query id kept in the tab
 * decides whose answer counts.
 */
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { extractErrorMessage } from '@/shared/errorMessage'
import { resolveSqlToExecute } from '@/shared/sql/editorText/resolveSqlToExecute'
import { rowLimitToSend } from '@/shared/sql/rowLimits/rowLimitToSend'
import type { GetWorkbench, SetWorkbench } from './actionGroup'
import { asksForConfirmation, asksForParameters, type SqlRun } from './askBeforeRun'
import { executeQuery, newQueryId } from './executeQuery'
import { findQueryTarget } from './queryTarget'
import type { SqlTab } from './sqlTab'
import { patchSqlTab, savedQueryIdFor } from './sqlTabList'
import type { SqlActions } from './workbenchActions'

/**
 * Looks anywhere in the text, so a DROP TABLE behind another statement is found too. CREATE OR
 * REPLACE VIEW matches, CREATE INDEX doesn't.
 */
const CHANGES_SCHEMA =
  /\b(CREATE|ALTER|DROP)\s+(OR\s+(ALTER|REPLACE)\s+)?(TABLE|VIEW|PROC|PROCEDURE|FUNCTION|TRIGGER)\b/i

const execute = async (
  { sqlTabId, sql, isSelection, target }: SqlRun,
  maxRows: number | undefined,
  set: SetWorkbench,
  get: GetWorkbench,
): Promise<void> => {
  const { connectionId, dialect } = target
  const queryId = newQueryId('q')
  // The id has to be in the tab before the query is sent, because finish compares against it.
  patchSqlTab(set, sqlTabId, {
    running: true,
    error: null,
    lastQueryId: queryId,
    lastQueryConnectionId: connectionId,
    lastExecutedSql: sql,
    lastExecutedWasSelection: isSelection,
  })
  /** A later run of the tab has the say over what it shows. */
  const finish = (outcome: Partial<SqlTab>) => {
    // If q1 answers after q2 has started, its outcome is dropped and the tab goes on running until
    // q2 answers. The outcome of a tab closed meanwhile is dropped as well.
    const isLatest = get().sqlTabs.some((tab) => tab.id === sqlTabId && tab.lastQueryId === queryId)
    if (isLatest) patchSqlTab(set, sqlTabId, { running: false, ...outcome })
  }
  try {
    const limit = rowLimitToSend(sql, maxRows, dialect)
    const result = await executeQuery({ connectionId, sql, maxRows: limit, queryId })
    finish({ result, activeResultSetIndex: 0, error: result.error ?? null })
    // A query can fail without throwing: the answer then carries the error. The tab has it by now,
    // but the recent queries and the catalog stay as they are.
    if (result.error !== undefined) return
    set(({ recentQueriesVersion }) => ({ recentQueriesVersion: recentQueriesVersion + 1 }))
    // The user may have changed the connection during the query, and the catalog to refresh is
    // that of the active one. The run doesn't wait for the refresh.
    if (CHANGES_SCHEMA.test(sql) && get().activeConnectionId === connectionId) void get().refreshCatalog(true)
  } catch (error) {
    finish({ error: extractErrorMessage(error) || 'Query execution failed' })
  }
}

export const createRunSqlInTab =
  (set: SetWorkbench, get: GetWorkbench): SqlActions['runSqlInTab'] =>
  async (sqlTabId, sqlOverride, confirmed = false, options = {}) => {
    const sqlTab = get().sqlTabs.find(({ id }) => id === sqlTabId)
    const target = sqlTab && findQueryTarget(sqlTab, get)
    if (!target) return
    const { sql, isSelection } = resolveSqlToExecute(sqlTab.sql, sqlOverride)
    if (!sql) return
    const savedQueryId = savedQueryIdFor(sqlTab, target.connectionId)
    // This comes before the questions below, so a run that the user then calls off counts as a use
    // too.
    if (savedQueryId && !target.isFederation) {
      useLibraryStore.getState().recordItemAccess(target.connectionId, 'savedQueries', savedQueryId)
    }
    const run = { sqlTabId, sql, isSelection: options.wasSelection ?? isSelection, target }
    // A question that holds up the run ends this call. skipParameterPrompt passes over the
    // parameters but leaves the confirmation, while confirmed passes over both.
    if (!confirmed) {
      if (!options.skipParameterPrompt && asksForParameters(run, set, get)) return
      if (await asksForConfirmation(run, set, get)) return
    }
    // The text and the row limit were read before the questions, so what is typed while one is
    // open doesn't change this run.
    await execute(run, sqlTab.maxRows, set, get)
  }

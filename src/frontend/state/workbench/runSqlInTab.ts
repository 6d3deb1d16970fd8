import { useLibraryStore } from '@/frontend/library/libraryStore'
import { workbench } from '@/frontend/shell/workbench'
import type { SqlSafetyAnalysis } from '@/shared/data/sqlSafetyAnalysis'
import { extractErrorMessage } from '@/shared/errorMessage'
import { resolveSqlToExecute } from '@/shared/sql/editorText/resolveSqlToExecute'
import { extractSqlParameters } from '@/shared/sql/parameters/extractSqlParameters'
import type { SqlParameterBinding } from '@/shared/sql/parameters/sqlParameter'
import { substituteSqlParameters } from '@/shared/sql/parameters/substituteSqlParameters'
import { rowLimitToSend } from '@/shared/sql/rowLimits/rowLimitToSend'
import type { GetWorkbench, SetWorkbench } from './actionGroup'
import { executeQuery, newQueryId } from './executeQuery'
import { findQueryTarget, type QueryTarget } from './queryTarget'
import type { SqlTab } from './sqlTab'
import { patchSqlTab, savedQueryIdFor } from './sqlTabList'
import type { SqlActions } from './workbenchActions'

interface Run {
  sqlTabId: string
  sql: string
  isSelection: boolean
  target: QueryTarget
}

const CHANGES_SCHEMA =
  /\b(CREATE|ALTER|DROP)\s+(OR\s+(ALTER|REPLACE)\s+)?(TABLE|VIEW|PROC|PROCEDURE|FUNCTION|TRIGGER)\b/i

/** Whatever was waited for, a statement goes only where the user saw it going. */
const stillRunsThere = ({ sqlTabId, target }: Run, get: GetWorkbench): boolean => {
  const { sqlTabs, activeConnectionId } = get()
  const sqlTab = sqlTabs.find(({ id }) => id === sqlTabId)
  if (!sqlTab) return false
  if ((sqlTab.connectionId ?? activeConnectionId) === target.connectionId) return true
  get().showToast(`Not run: ${target.connectionName} is no longer the active connection.`, 'error')
  return false
}

const rememberedValueKey = (connectionId: string, parameterKey: string): string =>
  `${connectionId}::${parameterKey.toLowerCase()}`

const asksForParameters = (run: Run, set: SetWorkbench, get: GetWorkbench): boolean => {
  const { sqlTabId, sql, isSelection, target } = run
  const { connectionId, connectionName, environment, dialect } = target
  const { parameters } = extractSqlParameters(sql, dialect)
  if (parameters.length === 0) return false

  const initialBinding = (key: string, type: SqlParameterBinding['type']): SqlParameterBinding => ({
    ...(get().recentSqlParameterValues[rememberedValueKey(connectionId, key)] ?? { type, value: '' }),
  })
  const onSubmit = (bindings: Record<string, SqlParameterBinding>) => {
    const submitted = Object.entries(bindings).map(([key, binding]) => [
      rememberedValueKey(connectionId, key),
      binding,
    ])
    set(({ recentSqlParameterValues }) => ({
      parameterPrompt: null,
      recentSqlParameterValues: { ...recentSqlParameterValues, ...Object.fromEntries(submitted) },
    }))
    const bound = substituteSqlParameters(sql, bindings, dialect)
    // A blank text would run the whole tab.
    if (!bound.trim() || !stillRunsThere(run, get)) return
    void get().runSqlInTab(sqlTabId, bound, false, { skipParameterPrompt: true, wasSelection: isSelection })
  }
  set({
    parameterPrompt: {
      tabId: sqlTabId,
      sql,
      dialect,
      connectionId,
      connectionName,
      environment,
      parameters,
      initialBindings: Object.fromEntries(
        parameters.map(({ key, suggestedType }) => [key, initialBinding(key, suggestedType)]),
      ),
      onSubmit,
    },
  })
  return true
}

/** A statement that can't be checked is asked about like a destructive one. */
const asksForConfirmation = async (run: Run, set: SetWorkbench, get: GetWorkbench): Promise<boolean> => {
  const { sqlTabId, sql, isSelection, target } = run
  const analysis: SqlSafetyAnalysis | null = await workbench.query
    .analyzeSafety(sql, target.dialect)
    .catch(() => null)
  if (!stillRunsThere(run, get)) return true
  if (analysis && !analysis.requiresConfirmation) return false
  const { connectionId, connectionName, environment } = target
  const onConfirm = async () => {
    set({ destructivePrompt: null })
    if (!stillRunsThere(run, get)) return
    await get().runSqlInTab(sqlTabId, sql, true, { skipParameterPrompt: true, wasSelection: isSelection })
  }
  set({ destructivePrompt: { sql, analysis, connectionId, connectionName, environment, onConfirm } })
  return true
}

const execute = async (
  { sqlTabId, sql, isSelection, target }: Run,
  maxRows: number | undefined,
  set: SetWorkbench,
  get: GetWorkbench,
): Promise<void> => {
  const { connectionId, dialect } = target
  const queryId = newQueryId('q')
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
    const isLatest = get().sqlTabs.some((tab) => tab.id === sqlTabId && tab.lastQueryId === queryId)
    if (isLatest) patchSqlTab(set, sqlTabId, { running: false, ...outcome })
  }
  try {
    const limit = rowLimitToSend(sql, maxRows, dialect)
    const result = await executeQuery({ connectionId, sql, maxRows: limit, queryId })
    finish({ result, activeResultSetIndex: 0, error: result.error ?? null })
    if (result.error !== undefined) return
    set(({ recentQueriesVersion }) => ({ recentQueriesVersion: recentQueriesVersion + 1 }))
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
    if (savedQueryId && !target.isFederation) {
      useLibraryStore.getState().recordItemAccess(target.connectionId, 'savedQueries', savedQueryId)
    }
    const run = { sqlTabId, sql, isSelection: options.wasSelection ?? isSelection, target }
    if (!confirmed) {
      if (!options.skipParameterPrompt && asksForParameters(run, set, get)) return
      if (await asksForConfirmation(run, set, get)) return
    }
    await execute(run, sqlTab.maxRows, set, get)
  }

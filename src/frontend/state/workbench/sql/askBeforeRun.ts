import { useRoleStore } from '@/frontend/roles/roleStore'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import type { SqlSafetyAnalysis } from '@/shared/data/sqlSafetyAnalysis'
import { promptForParameters } from './promptForParameters'
import type { QueryTarget } from './queryTarget'
import { findRoleDoubt, mayChangeData } from './roleLimits'
import { findSqlTab, patchSqlTab } from './sqlTab'

/** A statement on its way from a SQL tab to its connection. */
export interface SqlRun {
  sqlTabId: string
  sql: string
  isSelection: boolean
  target: QueryTarget
  /** The values that its parameters were given. */
  given?: string
}

/** Checked again after every wait: a statement runs only on the connection that the user saw. */
const stillRunsThere = ({ sqlTabId, target }: SqlRun, get: GetWorkbench): boolean => {
  const sqlTab = findSqlTab(get(), sqlTabId)
  if (!sqlTab) return false
  if ((sqlTab.connectionId ?? get().activeConnectionId) === target.connectionId) return true
  showToast(`Not run: ${target.connectionName} is no longer the active connection.`, 'error')
  return false
}

export const asksForParameters = (run: SqlRun, set: SetWorkbench, get: GetWorkbench): boolean => {
  const { sqlTabId, sql, isSelection, target } = run
  const runFilled = (filled: string, given: string) => {
    // A blank text would run the whole tab.
    if (!filled.trim() || !stillRunsThere(run, get)) return
    const options = { skipParameterPrompt: true, wasSelection: isSelection, given }
    void get().runSqlInTab(sqlTabId, filled, false, options)
  }
  const { connectionId, connectionName, environment, dialect } = target
  const question = { tabId: sqlTabId, sql, connectionId, connectionName, environment, dialect }
  return promptForParameters(question, runFilled, set, get)
}

/** The name of the connection that a text was written on, if that isn't the target. A changed letter changes nothing. */
const findEarlierConnection = ({ sqlTabId, target }: SqlRun, get: GetWorkbench) => {
  const leftBehind = findSqlTab(get(), sqlTabId)?.leftBehind
  if (!leftBehind || leftBehind.connectionId === target.connectionId) return
  return get().connections.find(({ id }) => id === leftBehind.connectionId)?.name ?? 'another connection'
}

/** Why even a harmless change is asked about here. */
const findNote = async (run: SqlRun, get: GetWorkbench): Promise<string | undefined> => {
  const { sql, target } = run
  const earlier = findEarlierConnection(run, get)
  if (earlier === undefined) return findRoleDoubt(sql, target)
  if (!(await mayChangeData(sql, target))) return undefined
  return `This text was written on ${earlier}, and it may change data. Run it on ${target.connectionName}?`
}

/** What the statement may damage, and why that matters here. Null when it can't be checked. */
const analyze = async (
  run: SqlRun,
  get: GetWorkbench,
): Promise<{ analysis: SqlSafetyAnalysis; note?: string } | null> => {
  try {
    const analysis = await workbench.query.analyzeSafety(run.sql, run.target.dialect, run.target.connectionId)
    return { analysis, note: await findNote(run, get) }
  } catch {
    return null
  }
}

/** A statement that can't be checked is asked about like a destructive one. */
export const asksForConfirmation = async (
  run: SqlRun,
  set: SetWorkbench,
  get: GetWorkbench,
): Promise<boolean> => {
  const { sqlTabId, sql, isSelection, target, given } = run
  // Without the SQL editor a role can't run changes, so there is nothing to confirm.
  if (!useRoleStore.getState().capabilities.showSqlEditor) return false
  const found = await analyze(run, get)
  if (!stillRunsThere(run, get)) return true
  const { analysis = null, note } = found ?? {}
  if (analysis && !analysis.requiresConfirmation && !note) return false
  const { connectionId, connectionName, environment } = target
  const onConfirm = async () => {
    set({ destructivePrompt: null })
    if (!stillRunsThere(run, get)) return
    patchSqlTab(set, sqlTabId, { leftBehind: undefined })
    const options = { skipParameterPrompt: true, wasSelection: isSelection, given }
    await get().runSqlInTab(sqlTabId, sql, true, options)
  }
  set({ destructivePrompt: { sql, analysis, note, connectionId, connectionName, environment, onConfirm } })
  return true
}

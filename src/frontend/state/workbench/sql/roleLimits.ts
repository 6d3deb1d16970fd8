import { selectActiveRoleMeta, useRoleStore } from '@/frontend/roles/roleStore'
import { workbench } from '@/frontend/shell/workbench'
import type { QueryTarget } from './queryTarget'

type CheckedTarget = Pick<QueryTarget, 'connectionId' | 'dialect'>

/** Why the role may not run a statement; null when it may. Without the SQL editor a role may only read. */
export const findRoleRefusal = async (
  sql: string,
  { dialect, connectionId }: CheckedTarget,
): Promise<string | null> => {
  const { capabilities, ...state } = useRoleStore.getState()
  if (capabilities.showSqlEditor) return null
  const { ok } = await workbench.insights.validateReadOnlySql(sql, dialect, connectionId)
  return ok
    ? null
    : `The SQL editor is switched off in the role ${selectActiveRoleMeta(state).label}. Without it, only queries that read can run.`
}

/** Statements that aren't queries but change no data by themselves. */
const ONLY_FOR_SESSION =
  /^(?:(?:BEGIN|START|COMMIT|ROLLBACK)(?: TRAN(?:SACTION)?)?|(?:USE|DESC|DESCRIBE) [^\s;]+)\s*;?$/i

export const mayChangeData = async (
  sql: string,
  { dialect, connectionId }: CheckedTarget,
): Promise<boolean> =>
  !ONLY_FOR_SESSION.test(sql) &&
  !(await workbench.insights.validateReadOnlySql(sql, dialect, connectionId)).ok

/** Why a change is asked about in a role that offers no way to change rows or tables but SQL. */
export const findRoleDoubt = async (sql: string, target: QueryTarget): Promise<string | undefined> => {
  const { capabilities, ...state } = useRoleStore.getState()
  const { showSqlEditor, allowInlineCellEditing, allowSchemaDdlTools } = capabilities
  // Without the editor a change isn't asked about, but refused.
  if (!showSqlEditor || allowInlineCellEditing || allowSchemaDdlTools) return undefined
  if (!(await mayChangeData(sql, target))) return undefined
  const { label } = selectActiveRoleMeta(state)
  return `In the role ${label}, tables are only read, and this statement may change them. Run it on ${target.connectionName}?`
}

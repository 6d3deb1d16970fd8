import { selectActiveRoleMeta, useRoleStore } from '@/frontend/roles/roleStore'
import { workbench } from '@/frontend/shell/workbench'
import type { SqlDialect } from '@/shared/data/sqlDialect'

/** Why a statement doesn't run: without the SQL editor only reading does. Null when it may. */
export const findRoleRefusal = async (sql: string, dialect: SqlDialect): Promise<string | null> => {
  if (useRoleStore.getState().capabilities.showSqlEditor) return null
  const check = await workbench.insights.validateReadOnlySql(sql, dialect)
  return check.ok ? null : check.reason || 'Only read-only SELECT queries can run in this role'
}

/** The name of a role that offers no way to change data or tables but SQL: whoever chose it means to read. */
export const findReadingRole = (): string | null => {
  const { allowInlineCellEditing, allowSchemaDdlTools } = useRoleStore.getState().capabilities
  const changes = allowInlineCellEditing || allowSchemaDdlTools
  return changes ? null : selectActiveRoleMeta(useRoleStore.getState()).label
}

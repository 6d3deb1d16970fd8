import { showToast } from '@/frontend/shell/toasts'
import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import type { SqlActions } from '@/frontend/state/workbench/workbenchActions'
import { isReadOnlySource } from '@/shared/connections/isReadOnlySource'
import { buildCreateObjectTemplate } from '@/shared/sql/templates/buildCreateObjectTemplate'
import { supportsCreatableObjectKind } from '@/shared/sql/templates/creatableObjects'

/** A CREATE statement to edit, for the schema at hand. */
export const createOpenNewObjectDdlTab =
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

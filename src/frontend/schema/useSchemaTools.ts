/*
 * Boils the role's permission, the source and the kind of table down to one answer. The order of
 * the checks counts: a missing permission or table wins over a lock, and a lock wins over a
 * missing connection.
 */
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { isReadOnlySource } from '@/shared/connections/isReadOnlySource'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { isSchemaDdlSupportedDialect } from '@/shared/sql/ddl/ddlTarget'

/** Whether this table's structure can be changed here. `locked`: the role could, but the object can't be. */
export const useSchemaTools = (table: CatalogTable | null): 'usable' | 'locked' | 'absent' => {
  const isAllowed = useRoleStore((state) => state.capabilities.allowSchemaDdlTools)
  const { connectionId, profile, dialect } = useInspectedSource()
  if (!isAllowed || !table) return 'absent'
  // Without a profile the read-only test is skipped, and the kind and the dialect decide alone.
  const isReadOnlyOrView =
    (profile && isReadOnlySource(profile)) || table.kind === 'view' || !isSchemaDdlSupportedDialect(dialect)
  if (isReadOnlyOrView) return 'locked'
  return connectionId ? 'usable' : 'absent'
}

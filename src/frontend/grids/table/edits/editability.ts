import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { isReadOnlySource } from '@/shared/connections/isReadOnlySource'
import type { CatalogTable } from '@/shared/data/schemaCatalog'

interface Editability {
  /** Cells can be changed and rows deleted, which takes a key to find them by. */
  canEdit: boolean
  canAddRow: boolean
  /** What the switch for editing does, or why it can't. */
  hint: string
}

const locked = (hint: string): Editability => ({ canEdit: false, canAddRow: false, hint })

/** A federation session has no profile: its tables are copies. */
export const judgeEditability = (
  table: CatalogTable | null,
  profile: Pick<ConnectionProfile, 'type' | 'readOnly'> | undefined,
  isAllowedByRole: boolean,
): Editability => {
  if (!table) return locked('No table loaded')
  if (table.kind === 'view') return locked('Views are read-only')
  if (!isAllowedByRole || !profile || isReadOnlySource(profile))
    return locked('This data source is read-only')
  const canEdit = table.columns.some(({ isPrimaryKey }) => isPrimaryKey)
  return {
    canEdit,
    canAddRow: true,
    hint: canEdit
      ? 'Toggle inline cell editing'
      : 'Toggle Editing mode to add new rows (PK required for editing existing cells)',
  }
}

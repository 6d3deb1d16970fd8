/*
 * Builds the menu entry that opens a DDL tab for a new object. The entry is returned even when
 * creation is refused, with the reason in `disabled`, so the user can learn why.
 */
import { Plus } from 'lucide-react'
import { currentSource } from '@/frontend/state/items/currentSource'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuAction } from '@/frontend/ui/overlay/menuEntry'
import type { CreatableObjectKind } from '@/shared/sql/templates/creatableObjectKind'
import { getCreatableObjectLabel, supportsCreatableObjectKind } from '@/shared/sql/templates/creatableObjects'

interface NewObject {
  label?: string
  schema?: string
  targetTableSchema?: string
  targetTableName?: string
}

/**
 * The label is split off here; only the schema and target table travel on to the tab.
 */
export const buildCreateObjectMenuItem = (
  kind: CreatableObjectKind,
  { label = getCreatableObjectLabel(kind), ...target }: NewObject = {},
): MenuAction => {
  const { dialect, isReadOnly, capabilities } = currentSource()
  const support = supportsCreatableObjectKind(dialect, kind, isReadOnly)
  // The data source's reason wins over the role's. If both allow it, this is false.
  const refusal = support.supported
    ? !capabilities.showSqlEditor && 'SQL Editor is disabled in the current workspace role'
    : support.reason
  return {
    icon: Plus,
    label,
    disabled: refusal,
    onSelect: () => useWorkbenchStore.getState().openNewObjectDdlTab(kind, target),
  }
}

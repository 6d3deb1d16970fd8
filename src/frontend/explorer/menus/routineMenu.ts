/*
 * Lists what can be done with a routine from the catalog. Entries that end in an SQL tab appear
 * only if the role shows the editor; copying is offered to all roles, and creating another routine
 * is left to buildCreateObjectMenuItem, which disables itself with a reason. Connection and
 * dialect are fixed when the menu is built.
 */
import { CodeXml, Copy, FileCode, Play, Plus } from 'lucide-react'
import { copyLabelled } from '@/frontend/common/copyLabelled'
import { copyRoutineDefinition, openRoutineDefinition } from '@/frontend/explorer/actions/routineActions'
import { currentSource } from '@/frontend/state/items/currentSource'
import { recordRoutineLibraryAccess } from '@/frontend/state/workbench/recordRoutineLibraryAccess'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { CatalogRoutine } from '@/shared/data/schemaCatalog'
import { buildExecRoutineSql } from '@/shared/sql/objectSql'
import { buildCreateObjectMenuItem } from './createObjectEntry'

export const routineMenu = (routine: CatalogRoutine): MenuEntries => {
  const { connectionId, dialect, capabilities } = currentSource()
  const { showSqlEditor } = capabilities
  const { createSqlTab } = useWorkbenchStore.getState()
  const { kind, schema, name, fullName } = routine
  // Writes the call into a new tab, such as 'exec_Run' for a routine named Run, and does not run
  // it. The use is recorded for the library first.
  const scriptCall = () => {
    recordRoutineLibraryAccess(connectionId, routine)
    createSqlTab(`exec_${name}`, buildExecRoutineSql(routine, dialect))
  }
  // Only procedures get the call entry. The last entry creates the same kind in the same schema,
  // so each routine kind must also be a creatable kind.
  return [
    showSqlEditor && {
      icon: CodeXml,
      label: 'View Definition in SQL Editor',
      onSelect: () => void openRoutineDefinition(routine),
    },
    showSqlEditor && { icon: Plus, label: 'New Query', onSelect: () => createSqlTab() },
    showSqlEditor &&
      kind === 'procedure' && {
        icon: Play,
        label: dialect === 'tsql' ? 'Script EXEC…' : 'Script CALL…',
        onSelect: scriptCall,
      },
    { kind: 'separator' },
    { icon: FileCode, label: 'Copy Definition', onSelect: () => void copyRoutineDefinition(routine) },
    { icon: Copy, label: 'Copy Name', onSelect: () => void copyLabelled(fullName, fullName) },
    { kind: 'separator' },
    buildCreateObjectMenuItem(kind, { schema }),
  ]
}

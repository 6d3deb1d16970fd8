/*
 * Opens a routine's definition in a SQL tab or copies it to the clipboard. Both get their text
 * from the same resolver, which always ends with some text, so neither has to handle a missing
 * definition.
 */
import { copyLabelled } from '@/frontend/common/copyLabelled'
import { workbench } from '@/frontend/shell/workbench'
import { watchConnection } from '@/frontend/state/workbench/connections/watchConnection'
import { recordRoutineLibraryAccess } from '@/frontend/state/workbench/recordRoutineLibraryAccess'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { CatalogRoutine } from '@/shared/data/schemaCatalog'

/** From the catalog, else from the source; without either, a comment that says so. */
const resolveRoutineDefinition = async (routine: CatalogRoutine): Promise<string> => {
  const { definition, schema, name, fullName } = routine
  if (definition) return definition
  const { activeConnectionId } = useWorkbenchStore.getState()
  // No connection, a failed request and an empty reply all come out falsy here and share the
  // comment below. The caught error goes no further.
  const fetched =
    activeConnectionId &&
    (await workbench.schema.getTableDdl(activeConnectionId, schema, name).catch(() => ''))
  return fetched || `-- Definition for ${fullName} was not returned by the server.`
}

export const openRoutineDefinition = async (routine: CatalogRoutine): Promise<void> => {
  // Must come before the wait for the definition: the watch compares the connection at the time of
  // the click with the one in front later.
  const isSameConnection = watchConnection(useWorkbenchStore.getState)
  const openLate = expectOpening()
  const { activeConnectionId, createSqlTab } = useWorkbenchStore.getState()
  recordRoutineLibraryAccess(activeConnectionId, routine)
  const definition = await resolveRoutineDefinition(routine)
  // A tab belongs to the connection in front, which may be another one by now.
  if (isSameConnection()) openLate(() => createSqlTab(routine.name, definition))
}

export const copyRoutineDefinition = async (routine: CatalogRoutine): Promise<void> => {
  // The clipboard belongs to no connection, so unlike the tab this needs no check after the wait.
  await copyLabelled(await resolveRoutineDefinition(routine), `${routine.name} definition`)
}

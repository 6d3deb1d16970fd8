/*
 * Runs an action on the first table of a local file, connecting to the file first if it isn't the
 * active connection. If connecting fails, the action is skipped.
 */
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { CatalogTable } from '@/shared/data/schemaCatalog'

/** On the file's first table, once the file is the open connection. */
export const runLocalFileAction = async (
  { id, name }: ConnectionProfile,
  act: (table: CatalogTable) => unknown,
): Promise<void> => {
  const { activeConnectionId, connectToProfile } = useWorkbenchStore.getState()
  if (id !== activeConnectionId && !(await connectToProfile(id))) return
  // Read afresh, because the state taken above still holds the catalog from before connecting.
  const table = useWorkbenchStore.getState().catalog?.tables[0]
  if (table) act(table)
  else showToast(`No tables found in ${name}`)
}

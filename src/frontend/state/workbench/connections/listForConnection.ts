import { reportFailedList } from '@/frontend/shell/toasts'
import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { watchConnection } from './watchConnection'

/** Lists what is saved for a connection, by default the active one. Null if that fails or comes too late. */
export const listForConnection = async <Item>(
  itemsName: string,
  requestedId: string | undefined,
  list: (connectionId: string) => Promise<Item[]>,
  get: GetWorkbench,
): Promise<Item[] | null> => {
  const isSameConnection = watchConnection(get)
  const connectionId = requestedId ?? get().activeConnectionId
  if (!connectionId) return []
  const items = await list(connectionId).catch(reportFailedList(itemsName, null))
  return isSameConnection() && get().activeConnectionId === connectionId ? items : null
}

import { workbench } from '@/frontend/shell/workbench'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { confirm } from '@/frontend/ui/overlay/confirm'

/** Kept in the page's state, because a closing window can't wait for the back end. */
export const readOpenTransactions = async (set: SetWorkbench): Promise<string[]> => {
  const openTransactions = await workbench.connections.listOpenTransactions().catch(() => [])
  set({ openTransactions })
  return openTransactions
}

/** Returns whether the connection may close, and asks first when that would roll back a transaction. */
export const mayEndTransaction = async (
  connectionId: string,
  set: SetWorkbench,
  get: GetWorkbench,
): Promise<boolean> => {
  if (!(await readOpenTransactions(set)).includes(connectionId)) return true
  const name = get().connections.find(({ id }) => id === connectionId)?.name ?? 'this connection'
  return confirm({
    title: 'Roll back the open transaction?',
    text: `A transaction is open on ${name}. What it has changed isn’t committed yet, and is undone when the connection closes.`,
    confirm: 'Roll Back',
    danger: true,
  })
}

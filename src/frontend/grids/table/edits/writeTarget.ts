import { watchConnection } from '@/frontend/state/workbench/connections/watchConnection'
import { findSession, withSession } from '@/frontend/state/workbench/tableGrid/gridSessions'
import type { TableGridSession } from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { TableRef } from '@/shared/data/tableRef'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { Failure } from '@/shared/outcome'

const { getState: get, setState: set } = useWorkbenchStore

/** An open table as it is when a write begins, and the ways back to it for a reply that comes late. */
export const findWriteTarget = (fullName: string) => {
  const { activeConnectionId: connectionId } = get()
  const session = findSession(get(), fullName)
  if (!connectionId || !session) return undefined
  const { table, result } = session
  const ref: TableRef = { connectionId, schema: table.schema, tableName: table.name }

  const isSameConnection = watchConnection(get)
  /** Nothing once its tab is closed or another connection is open. */
  const current = () => (isSameConnection() ? findSession(get(), fullName) : undefined)
  const change = (changed: Partial<TableGridSession>) => {
    const now = current()
    if (now) set((state) => withSession(state, { ...now, ...changed }))
  }
  const isInFront = () =>
    isSameConnection() && get().activeView === 'grid' && get().gridTable?.fullName === fullName

  return {
    ref,
    session,
    current,
    change,
    isInFront,
    /** Whether it still holds the rows that the write was meant for. */
    isSamePage: () => result !== null && current()?.result?.executedAt === result.executedAt,
    /** Does nothing while edits are staged. A table out of sight loads when it is shown again. */
    reload: async () => {
      const now = current()
      if (!now || now.unsaved.cellEdits.length > 0) return
      if (isInFront()) await get().openTableGrid(now.table, undefined, now.page)
      else change({ result: null })
    },
  }
}

export type WriteTarget = NonNullable<ReturnType<typeof findWriteTarget>>

/** A failed request gives the same kind of reply as one that the database refused. */
export const replyOrFailure = <Reply>(request: Promise<Reply>, fallback = ''): Promise<Reply | Failure> =>
  request.catch((error: unknown) => ({ ok: false, error: extractErrorMessage(error) || fallback }))

import { showToast } from '@/frontend/shell/toasts'
import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { asksToGoLive } from '@/frontend/state/workbench/connections/asksToGoLive'
import type { EnvironmentTag } from '@/shared/connections/connectionProfile'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { findSqlScope, type OwnScope } from './sqlScope'

/** Where a statement runs, settled before the first wait and kept to the end. */
export interface QueryTarget {
  connectionId: string
  isFederation: boolean
  dialect: SqlDialect
  connectionName: string
  environment: EnvironmentTag
}

const GO_LIVE = {
  signIn: 'Sign in to run live queries.',
  locateFile: 'Locate the local data file to run live queries.',
}

export const nameConnection = (
  connectionId: string,
  get: GetWorkbench,
): Pick<QueryTarget, 'connectionName' | 'environment'> => {
  const profile = get().connections.find(({ id }) => id === connectionId)
  const { catalog } = findSqlScope({ connectionId }, get())
  return {
    connectionName: profile?.name ?? catalog?.databaseName ?? 'Active Database',
    environment: profile?.environment ?? 'local',
  }
}

/** Null when nothing can run there now; the user has been told why. */
export const findQueryTarget = (own: OwnScope, get: GetWorkbench): QueryTarget | null => {
  const connectionId = own.connectionId ?? get().activeConnectionId
  if (!connectionId) {
    showToast('Connect to a database first', 'error')
    return null
  }
  const { isFederation, dialect } = findSqlScope({ ...own, connectionId }, get())
  if (!isFederation && asksToGoLive(connectionId, GO_LIVE, get)) return null
  return { connectionId, isFederation, dialect, ...nameConnection(connectionId, get) }
}

import { useFederationStore } from '@/frontend/federation/federationStore'
import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'
import type { EnvironmentTag } from '@/shared/connections/connectionProfile'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'

/** Where a statement runs, settled before the first wait and kept to the end. */
export interface QueryTarget {
  connectionId: string
  isFederation: boolean
  dialect: SqlDialect
  connectionName: string
  environment: EnvironmentTag
}

/** A connection opened from a project has no database behind it until the user signs in or finds the file. */
const asksToGoLive = (connectionId: string, get: GetWorkbench): boolean => {
  const { catalog, connectionMode, connections } = get()
  if (catalog || connectionMode === 'connected') return false
  const profile = connections.find(({ id }) => id === connectionId)
  if (profile && connectionMode === 'needs_auth') {
    get().openSignInConnectionModal(profile)
    get().showToast('Sign in to run live queries.')
  } else if (profile) {
    get().openEditConnectionModal(profile)
    get().showToast('Locate the local data file to run live queries.')
  }
  return true
}

/** Null when nothing can run there now; the user has been told why. */
export const findQueryTarget = (
  own: { connectionId?: string | null; dialect?: SqlDialect },
  get: GetWorkbench,
): QueryTarget | null => {
  const { activeConnectionId, connections } = get()
  const connectionId = own.connectionId ?? activeConnectionId
  if (!connectionId) {
    get().showToast('Connect to a database first', 'error')
    return null
  }
  const isFederation = isFederationConnectionId(connectionId)
  if (!isFederation && asksToGoLive(connectionId, get)) return null
  const profile = connections.find(({ id }) => id === connectionId)
  const catalog = isFederation ? useFederationStore.getState().catalog : get().catalog
  return {
    connectionId,
    isFederation,
    dialect: isFederation ? 'duckdb' : (own.dialect ?? catalog?.dialect ?? 'sqlite'),
    connectionName: profile?.name ?? catalog?.databaseName ?? 'Active Database',
    environment: profile?.environment ?? 'local',
  }
}

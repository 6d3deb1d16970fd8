/*
 * Adds the server pool to the common connection, whose sessions here are `ServerSession`.
 */
import type { ServerConnection } from '@/providers/common/serverProvider'
import type { ServerPool } from './client/serverPool'
import type { ServerSession } from './client/serverSession'

export interface ActiveOracleConnection extends ServerConnection<ServerSession> {
  pool: ServerPool
}

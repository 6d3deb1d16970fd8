/*
 * Declares the requests that manage connection profiles, open and close connections, and list the
 * sessions on them. `save` and `test` take the profile's input, while `duplicate`, `delete`,
 * `connect` and `disconnect` take only the id of a connection.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { SessionState } from '@/shared/connections/sessionState'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { Failure } from '@/shared/outcome'

/**
 * Some outcomes are part of the reply and have to be checked by the caller: `connect` can answer
 * with a `Failure` in place of the catalog, and `duplicate` and `pickLocalFile` can answer null. A
 * handler that throws is something else and fails the call itself.
 */
export const connections = {
  list: request<() => ConnectionProfile[]>(IPC_CHANNELS.CONNECTIONS_LIST, 0),
  save: request<(input: ConnectionProfileInput) => ConnectionProfile>(IPC_CHANNELS.CONNECTIONS_SAVE, 1),
  duplicate: request<(connectionId: string) => ConnectionProfile | null>(
    IPC_CHANNELS.CONNECTIONS_DUPLICATE,
    1,
  ),
  delete: request<(connectionId: string) => { ok: boolean }>(IPC_CHANNELS.CONNECTIONS_DELETE, 1),
  test: request<(input: ConnectionProfileInput) => ConnectionTestResult>(IPC_CHANNELS.CONNECTIONS_TEST, 1),
  connect: request<(connectionId: string) => { ok: true; catalog: SchemaCatalog } | Failure>(
    IPC_CHANNELS.CONNECTIONS_CONNECT,
    1,
  ),
  disconnect: request<(connectionId: string) => { ok: true }>(IPC_CHANNELS.CONNECTIONS_DISCONNECT, 1),
  /** The user's session on each open connection. */
  listSessions: request<() => SessionState[]>(IPC_CHANNELS.CONNECTIONS_LIST_SESSIONS, 0),
  openSampleZozorUd: request<() => { profile: ConnectionProfile; catalog: SchemaCatalog }>(
    IPC_CHANNELS.CONNECTIONS_OPEN_SAMPLE,
    0,
  ),
  pickLocalFile: request<(sourceType: DataSourceType) => string | null>(
    IPC_CHANNELS.CONNECTIONS_PICK_FILE,
    1,
  ),
}

/*
 * Declares the requests that create a federation session, fill it with sources and query it, and
 * those that keep sandboxes for later. `createSession` answers with a summary, and later requests
 * name the session, and a source within it, by id. Each entry pairs a channel with the highest
 * number of arguments that is sent, while its signature gives the types of the arguments and the
 * answer.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type {
  FederationQueryRequest,
  FederationSessionSummary,
  FederationSessionUpdate,
  FederationSourceRequest,
  FederationStagingResult,
} from '@/shared/federation/federationSession'
import type { SandboxOpenResult, SavedSandbox, SavedSandboxInput } from '@/shared/federation/savedSandbox'

/**
 * Both parameters of `createSession` are optional, yet its count is 2: with 1,
 * `preferredSessionId` would be dropped on sending. To give only that id, pass undefined as
 * `name`, since arguments are told apart by position.
 */
export const federation = {
  createSession: request<(name?: string, preferredSessionId?: string) => FederationSessionSummary>(
    IPC_CHANNELS.FEDERATION_CREATE_SESSION,
    2,
  ),
  listSessions: request<() => FederationSessionSummary[]>(IPC_CHANNELS.FEDERATION_LIST_SESSIONS, 0),
  addSource: request<(request: FederationSourceRequest) => FederationStagingResult>(
    IPC_CHANNELS.FEDERATION_ADD_SOURCE,
    1,
  ),
  refreshSource: request<(sessionId: string, sourceId: string) => FederationStagingResult>(
    IPC_CHANNELS.FEDERATION_REFRESH_SOURCE,
    2,
  ),
  removeSource: request<(sessionId: string, sourceId: string) => FederationSessionUpdate>(
    IPC_CHANNELS.FEDERATION_REMOVE_SOURCE,
    2,
  ),
  executeQuery: request<(request: FederationQueryRequest) => QueryResult>(
    IPC_CHANNELS.FEDERATION_EXECUTE_QUERY,
    1,
  ),
  getSchema: request<(sessionId: string) => SchemaCatalog>(IPC_CHANNELS.FEDERATION_GET_SCHEMA, 1),
  closeSession: request<(sessionId: string) => { ok: boolean }>(IPC_CHANNELS.FEDERATION_CLOSE_SESSION, 1),
  listSaved: request<() => SavedSandbox[]>(IPC_CHANNELS.FEDERATION_LIST_SAVED, 0),
  saveSandbox: request<(input: SavedSandboxInput) => SavedSandbox>(IPC_CHANNELS.FEDERATION_SAVE_SANDBOX, 1),
  deleteSaved: request<(id: string) => { ok: boolean }>(IPC_CHANNELS.FEDERATION_DELETE_SAVED, 1),
  openSaved: request<(id: string) => SandboxOpenResult>(IPC_CHANNELS.FEDERATION_OPEN_SAVED, 1),
}

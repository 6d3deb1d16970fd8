/*
 * Connects the bridge's federation requests to the session service and the store of saved
 * sandboxes. A query arrives with a session id and goes on with the connection id made from it.
 * Deleting and opening a saved sandbox involve both the sessions and the store, so the order of
 * their steps matters.
 */
import { deleteSavedWork } from '@/backend/connections/deleteSavedWork'
import type { Services } from '@/backend/services'
import type { RequestTable } from '@/bridge/requestTable'
import { makeFederationConnectionId } from '@/shared/federation/federationConnectionId'
import type { SandboxOpenResult } from '@/shared/federation/savedSandbox'
import { openSavedSandbox } from './openSavedSandbox'

export const registerFederationHandlers = (requests: RequestTable, services: Services): void => {
  const { federationService: federation, savedSandboxStore: store } = services
  /** Opened twice at once, a sandbox would stage every source twice. */
  const openings = new Map<string, Promise<SandboxOpenResult>>()

  requests.handle('federation', {
    createSession: (name, preferredSessionId) => federation.createSession(name, preferredSessionId),
    listSessions: () => federation.listSessions(),
    addSource: (request) => federation.addSource(request),
    refreshSource: (sessionId, sourceId) => federation.refreshSource(sessionId, sourceId),
    removeSource: (sessionId, sourceId) => federation.removeSource(sessionId, sourceId),
    executeQuery: ({ sessionId, ...request }) =>
      federation.executeQuery({ ...request, connectionId: makeFederationConnectionId(sessionId) }),
    getSchema: (sessionId) => federation.describeSession(sessionId).catalog,
    closeSession: (sessionId) => federation.closeSession(sessionId),
    listSaved: () => store.list(),
    saveSandbox: (input) => store.save(input),
    deleteSaved: async (id) => {
      // The work goes first: if this throws, the recipe is still there and the deletion can be
      // asked for again.
      await deleteSavedWork(services, makeFederationConnectionId(id))
      // Tells whether there was a recipe to delete, whatever becomes of an open session.
      const ok = store.delete(id)
      await federation.closeSession(id)
      return { ok }
    },
    openSaved: (id) => {
      // A second request for the same id joins the opening under way. Once that settles, in
      // success or failure, its entry goes and the next request starts anew.
      const opening = openings.get(id) ?? openSavedSandbox(services, id).finally(() => openings.delete(id))
      openings.set(id, opening)
      return opening
    },
  })
}

import type { Services } from '@/backend/services'
import type { RequestTable } from '@/bridge/requestTable'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'

export const registerQueryHandlers = (
  requests: RequestTable,
  { providerRegistry: registry, routeConnection }: Services,
): void =>
  requests.handle('query', {
    execute: (request) => routeConnection(request.connectionId).executeQuery(request),
    read: async (request) => {
      const { connectionId } = request
      const result = await routeConnection(connectionId).readQuery(request)
      if (!isFederationConnectionId(connectionId)) await registry.requireFile(connectionId)
      return result
    },
    cancel: async (connectionId, queryId) => ({
      cancelled: await routeConnection(connectionId).cancelQuery(connectionId, queryId),
    }),
    previewTableEdits: (request) => registry.previewTableEdits(request),
    applyTableEdits: (request) => registry.applyTableEdits(request),
  })
